#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Keeps the label on its object in the player's language. A key that is missing shows as "!<KEY>".
class TranslatedText : public Component {
public:
    enum class TextComponents { Null, Text, TextMesh, RichTextUI, RichTextWorld };

    // A key, or a text with keys in it: "3 \<Common_Meter>". May be written at any time; empty leaves the label alone.
    std::string Text;
    // These two only for a plain key.
    bool ToUpper = false;
    bool CutColonAndParams = false;  // "Speed: {0}" shows as "Speed"

    void SetTextAndParameters(std::string text, std::vector<std::string> parameters);
    void SetStringParameters(std::vector<std::string> parameters);
    void Refresh();
    std::string GetTranslation() const;

    void SetLabelText(std::string_view value);
    void SetColor(Color color);
    TextComponents TextComponentType() const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

private:
    std::string Translate(std::string_view key) const;
    std::string ExpandReferences() const;

    std::string _lastText;
    std::vector<std::string> _stringParameters;
};
