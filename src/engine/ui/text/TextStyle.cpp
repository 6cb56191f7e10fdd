/*
 * Loads text styles from JSON files by name and supplies the one used when a block has none. The
 * loader is registered during static initialization, so that Resources::Load can find it later;
 * Default goes through it for "body" and falls back to a style with default fields.
 */
#include "engine/ui/text/TextStyle.h"

#include "engine/core/NodeText.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/ui/text/Font.h"

RECORD(engine::TextStyle, void, Font, Face, Outline, OutlineWidth, Underlay, UnderlayOffset)

namespace engine {

namespace {

const bool isTextStyleRegistered = [] {
    Resources::Register(typeid(TextStyle), {"styles/text", {".json"}, [](const std::string&, std::string_view path) {
                                                // Handles colours through ContentFiles and answers
                                                // false for other kinds of value. The kind has to be
                                                // checked before the cast, since target has no type
                                                // of its own.
                                                const ValueReader namedColors =
                                                    [](const JsonTree& value, const ValueType& type, void* target) {
                                                        if (type.Kind != ValueKind::Color) return false;
                                                        *static_cast<Color*>(target) = ContentFiles::ReadColor(value);
                                                        return true;
                                                    };
                                                auto style = std::make_shared<TextStyle>();
                                                std::string file = fmt::format("styles/text/{}.json", path);
                                                Json::FromTree(Json::Parse(Resources::ReadFile(file), file),
                                                               TypeOf<TextStyle>(), style.get(), nullptr, &namedColors);
                                                return style;
                                            }});
    return true;
}();

}  // namespace

const TextStyle& TextStyle::Default() {
    // The name "body" leads to styles/text/body.json.
    if (auto body = Resources::Load<TextStyle>("body")) return *body;
    static const TextStyle plain;
    return plain;
}

}  // namespace engine
