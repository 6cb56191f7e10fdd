#include "presentation/localization/TranslationSystem.h"

#include "engine/core/ContentCheck.h"
#include "engine/data/Resources.h"

static const bool isChecked = [] {
    engine::ContentCheck::Register(
        "text", [](const std::string& key) { return !TranslationSystem::Instance().GetString(key).empty(); });
    return true;
}();

TranslationSystem& TranslationSystem::Instance() {
    static TranslationSystem system;
    return system;
}

// One key=value a line.
TranslationSystem::TranslationSystem() {
    auto file = engine::Resources::Load<engine::TextAsset>("texts/English");
    std::string_view text = file ? std::string_view(file->Text) : "";
    while (!text.empty()) {
        std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(text.size(), line.size() + 1));
        if (size_t equals = line.find('='); equals != line.npos)
            _texts[std::string(line.substr(0, equals))] = line.substr(equals + 1);
    }
}

std::string TranslationSystem::GetString(std::string_view key) const {
    const std::string* text = _texts.Find(std::string(key));
    return text ? *text : "";
}
