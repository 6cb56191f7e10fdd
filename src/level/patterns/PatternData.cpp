/*
 * Holds what a pattern's file says and answers questions about it: its weight and difficulties in
 * a theme, its entry, exits and terrains among the objects. Those three are searched for at the
 * first question and kept, so Objects should be complete by then. Copies come in two kinds, Clone
 * with records and an identity of its own and CopyValues with shared ones.
 */
#include "level/patterns/PatternData.h"

#include <algorithm>

#include "foundation/EnumInfo.h"
#include "level/patterns/ObjectDatabaseController.h"
#include "level/terrain/TerrainObject.h"

ENUMERATION(PatternData::PatternDifficulty, Intro, Easy, Medium, Hard, Expert)
ENUMERATION(PatternData::PatternTagFilter, Short, Medium, Long, Boulders, Sticky, Flying, FallingSpikes, Bumpers,
            Trampolines, BBQ, ProjectileStraight, ProjectileWide, DamagingSurface, WindZone, SlowCloud, Water)
RECORD(PatternData, void, Id, Name, FileName, UseOnce, IsCheckpoint, Length, ThemeWeights, Tags,
       SupportedDifficultyPerTheme, Objects, Created)

namespace {
template <class P>
PatternData::Records Select(const PatternData::Records& objects, P isMeant) {
    PatternData::Records selected;
    // Empty slots are passed over, so the selected records can be used without a null test.
    for (const auto& object : objects)
        if (object && isMeant(*object)) selected.push_back(object);
    return selected;
}
}  // namespace

// A new pattern has weight 1 in each theme, and -1 sets every bit, so it fits every difficulty.
// The last vector takes its size from ThemeWeights, which must therefore stay declared before it.
PatternData::PatternData()
    : Id(NewGuid()),
      ThemeWeights(size_t(EnumInfo<ThemeManager::ThemeType>::Count()), 1),
      SupportedDifficultyPerTheme(ThemeWeights.size(), PatternDifficulty(-1)) {}

std::shared_ptr<PatternData> PatternData::Clone(const PatternData& dataToClone) {
    auto copy = std::make_shared<PatternData>(Json::Copy(dataToClone));
    copy->Id = NewGuid();
    // The file name contains the Id, so it has to be made again after the Id has changed.
    copy->SetName(copy->Name);
    // Zero ticks mean that no date was set. A date that is there stays that of the source.
    if (copy->Created.Ticks == 0) copy->Created = Clock::Local();
    return copy;
}

void PatternData::SetName(const std::string& name) {
    Name = name;
    // "Big Hill" with the Id "ab12" becomes "Big_Hill_ab12", while Name keeps its space.
    FileName = name + "_" + Id;
    std::ranges::replace(FileName, ' ', '_');
}

void PatternData::CopyValues(const PatternData& dataToClone) {
    // The kept lookups are copied too, and they still fit because the records are shared.
    if (this == &dataToClone) return;
    *this = dataToClone;
    // Drops repeated tags and keeps the first of each: Short, Water, Short becomes Short, Water.
    std::vector<PatternTagFilter> tags;
    for (PatternTagFilter tag : Tags)
        if (std::ranges::find(tags, tag) == tags.end()) tags.push_back(tag);
    Tags = tags;
}

int PatternData::WeightIn(ThemeManager::ThemeType theme) const {
    // A theme beyond the list weighs 0, as does a negative one, which turns into a huge index.
    return size_t(theme) < ThemeWeights.size() ? ThemeWeights[size_t(theme)] : 0;
}

PatternData::PatternDifficulty PatternData::DifficultiesIn(ThemeManager::ThemeType theme) const {
    bool isListed = size_t(theme) < SupportedDifficultyPerTheme.size();
    // A theme that is not listed has no difficulty at all.
    return isListed ? SupportedDifficultyPerTheme[size_t(theme)] : PatternDifficulty{};
}

PatternObjectData* PatternData::GetEntryConnection() const {
    // The outer optional says whether the search was made, the pointer in it whether it found
    // something. The first entry in the list wins.
    if (!_entry) {
        auto isEntry = [](const auto& object) { return object && object->TemplateId == "Other_ConnectionEntry"; };
        auto found = std::ranges::find_if(Objects, isEntry);
        _entry = found == Objects.end() ? nullptr : *found;
    }
    return _entry->get();
}

const PatternData::Records& PatternData::GetExitConnections() const {
    if (!_exits)
        _exits = Select(Objects,
                        [](const PatternObjectData& object) { return object.TemplateId == "Other_ConnectionExit"; });
    return *_exits;
}

const PatternData::Records& PatternData::GetTerrains() const {
    if (!_terrains) {
        const ObjectDatabaseController* database = ObjectDatabaseController::Instance();
        _terrains = Select(Objects, [&](const PatternObjectData& object) {
            // Whether a record is terrain shows only in its template, so the first call may have
            // to read templates. The database must exist by then, as an empty answer is kept as
            // well.
            return database && dynamic_cast<TerrainObject*>(database->GetObjectTemplateById(object.TemplateId));
        });
    }
    return *_terrains;
}

std::optional<PatternData::PatternTagFilter> PatternData::GetTagFilter(std::string_view templateId) {
    static constexpr std::pair<std::string_view, PatternTagFilter> filters[] = {
        {"BoulderSelector", PatternTagFilter::Boulders},
        {"StickySurfaceSelector", PatternTagFilter::Sticky},
        {"FlyingEnemySelector", PatternTagFilter::Flying},
        {"FallingSpikeSelector", PatternTagFilter::FallingSpikes},
        {"BumperSelector", PatternTagFilter::Bumpers},
        {"TrampolineSelector", PatternTagFilter::Trampolines},
        {"BbqSelector", PatternTagFilter::BBQ},
        {"SpawnerStraightSelector", PatternTagFilter::ProjectileStraight},
        {"SpawnerWideSelector", PatternTagFilter::ProjectileWide},
        {"DamagingSurfaceSelector", PatternTagFilter::DamagingSurface},
        {"WindPushSelector", PatternTagFilter::WindZone},
        {"SlowCloudSelector", PatternTagFilter::SlowCloud},
        {"WaterPoolSelector", PatternTagFilter::Water},
    };
    // The whole id must match. Short, Medium and Long come from no selector, so they are not in
    // the table.
    for (const auto& [id, filter] : filters)
        if (id == templateId) return filter;
    return {};
}
