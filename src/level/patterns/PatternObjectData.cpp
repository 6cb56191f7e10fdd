/*
 * Gives placed objects an identity, both when new and when cloned, and lists the field and tag
 * names by which they are stored.
 */
#include "level/patterns/PatternObjectData.h"

#include "engine/data/Digest.h"

ENUMERATION(PatternObjectData::Tags, Intro, Easy, Medium, Hard, Expert, PH_Diff1, PH_Diff2, PH_Diff3, NightMountain,
            Vape, Halloween, Gold, Christmas, Beach, CringeCavern, CandyWonderland, Zoo, Moltrane, Tutorial)
RECORD(PatternObjectData, void, Tag, TemplateId, GUID, X, Y, Z, Angle, ScaleX, ScaleY, FlipX, AdditionalData)

std::string NewGuid() {
    std::string identifier = NewIdentifier();
    std::erase(identifier, '-');
    return identifier;
}

PatternObjectData::PatternObjectData(std::string templateId) : TemplateId(std::move(templateId)), GUID(NewGuid()) {}

std::shared_ptr<PatternObjectData> PatternObjectData::Clone(const PatternObjectData& dataToClone) {
    // The copy brings the source's GUID along, and objects are linked by it, so the next line must
    // replace it.
    auto copy = std::make_shared<PatternObjectData>(Json::Copy(dataToClone));
    copy->GUID = NewGuid();
    return copy;
}
