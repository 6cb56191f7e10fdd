/*
 * Keeps small values by key in one shared Values, read when first asked for and again when the
 * data folder changes. Getters and setters reach it through All, while saving uses Loaded, which
 * reads no files. A change only sets a mark; a step at the end of each frame starts the write once
 * the mark is 0.8 seconds old, and shutdown writes what is left.
 */
#include "engine/data/Preferences.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/data/KeptRecord.h"

namespace engine {

namespace {

const char* const FileName = "preferences.json";
const char* const SettingsName = "settings.json";

struct Values {
    // Also the folder they are written to, so late changes do not land in a newly chosen one.
    std::string Folder;  // where they were read
    OrderedMap<std::string, JsonTree> Kept;
    JsonTree Settings = JsonTree::object();
    bool IsChanged = false;
    double ChangedAt = 0;
};
Values& Loaded() {
    static Values values;
    return values;
}

// People write this file, so a broken one stays where it is.
JsonTree ReadSettings() {
    try {
        return Json::Parse(Files::Read(SettingsName).value_or("{}"), SettingsName);
    } catch (const JsonError& error) {
        Log::Error("{}", error.what());
        return JsonTree::object();
    }
}

Values& All() {
    Values& values = Loaded();
    if (values.Folder == Files::DataFolder()) return values;
    // Must come before the values are replaced, or unsaved changes of the former folder would be
    // lost. Save does not call All, so this cannot recurse.
    Preferences::Save();
    values = {};
    values.Folder = Files::DataFolder();
    values.Kept = ReadKept<decltype(values.Kept)>(FileName);
    values.Settings = ReadSettings();
    return values;
}

void NoteChange(Values& values) {
    // Only the first change sets the time: with changes at 10.0 and 10.5 the write is due at 10.8,
    // so steady changes cannot put it off.
    if (!std::exchange(values.IsChanged, true)) values.ChangedAt = Time::RealNow();
}

void Set(const std::string& key, JsonTree value) {
    Values& values = All();
    JsonTree& kept = values.Kept[key];
    // Setting an equal value causes no write. A new key starts as null, which differs from a
    // number or text.
    if (kept == value) return;
    kept = std::move(value);
    NoteChange(values);
}

void StartSaving() {
    Values& values = Loaded();
    values.IsChanged = false;  // also when it fails: the message comes once, not every frame
    Files::WriteLater(values.Folder + "/" + FileName, Json::Serialize(values.Kept, true));
}

const bool savesWithTheFrames = [] {
    Loop::Join(Loop::Phase::End, 0, [] {
        if (Loaded().IsChanged && Time::RealNow() - Loaded().ChangedAt >= 0.8) StartSaving();
    });
    Loop::Join(Loop::Phase::Shutdown, 0, Preferences::Save);
    return true;
}();

}  // namespace

int Preferences::Integer(const std::string& key) {
    const JsonTree* value = All().Kept.Find(key);
    return value ? int(Json::AsInteger(*value).value_or(0)) : 0;
}
float Preferences::Number(const std::string& key) {
    const JsonTree* value = All().Kept.Find(key);
    return value ? float(Json::AsNumber(*value).value_or(0)) : 0;
}
std::string Preferences::Text(const std::string& key, const std::string& otherwise) {
    const JsonTree* value = All().Kept.Find(key);
    return value ? Json::AsText(*value).value_or(otherwise) : otherwise;
}

void Preferences::SetInteger(const std::string& key, int value) { Set(key, value); }
// ToTree keeps the short form of a float, so 0.1 is stored as 0.1.
void Preferences::SetNumber(const std::string& key, float value) { Set(key, Json::ToTree(value)); }
void Preferences::SetText(const std::string& key, std::string value) { Set(key, std::move(value)); }

void Preferences::Remove(const std::string& key) {
    Values& values = All();
    if (values.Kept.erase(key)) NoteChange(values);
}

void Preferences::Save() {
    // Starts the write if one is due, then waits, also for writes begun earlier.
    if (Loaded().IsChanged) StartSaving();
    Files::Finish();
}

const JsonTree& Preferences::Settings() { return All().Settings; }
std::string Preferences::Setting(const std::string& key, const std::string& otherwise) {
    return Json::Text(All().Settings, key, otherwise);
}

}  // namespace engine
