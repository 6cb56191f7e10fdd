/*
 * Looks up the text of a label and writes it there again whenever the key, the parameters or the
 * language change. A change of language arrives through OnLanguageChanged, a direct write to Text
 * is noticed in OnFrame, and both lead to Refresh. GetTranslation then takes one of two ways: a
 * plain key is translated as a whole, while a text with references has each of them replaced in
 * place.
 */
#include "presentation/localization/TranslatedText.h"

#include "engine/ui/RichTextLabel.h"
#include "engine/ui/text/WorldText.h"
#include "presentation/localization/TextEditing.h"
#include "presentation/localization/TranslationSystem.h"

ENUMERATION(TranslatedText::TextComponents, Null, Text, TextMesh, RichTextUI, RichTextWorld)
COMPONENT(TranslatedText, Component, (Text, TextKey), ToUpper, CutColonAndParams, Refresh, TextComponentType)

namespace {

constexpr std::string_view ReferenceStart = "\\<";
constexpr int MostExpansions = 32;  // a text may name itself

std::string MissingKeyMark(std::string_view key) { return fmt::format("!<{}>", key); }

// Cuts at the first ':', then takes out the placeholders that are still unfilled, as they are when
// the label has no parameters: "{0} Speed: {1}" becomes "{0} Speed" and then "Speed". Trimming
// after each removal takes away the space that the placeholder leaves at an edge. A text without a
// colon is kept whole up to that step.
std::string WithoutColonAndParams(std::string_view translation) {
    std::string text(TrimEnd(translation.substr(0, translation.find(':'))));
    for (std::string_view placeholder : {"{0}", "{1}", "{2}"}) {
        ReplaceAll(text, placeholder, "");
        text = std::string(Trim(text));
    }
    return text;
}

}  // namespace

void TranslatedText::OnEnabled() {
    TranslationSystem::Instance().OnLanguageChanged.Add(this, &TranslatedText::Refresh);
    // Catches up with a language that changed while the component was disabled and not listening.
    Refresh();
}

void TranslatedText::OnDisabled() { TranslationSystem::Instance().OnLanguageChanged.RemoveAll(this); }

void TranslatedText::OnFrame() {
    if (Text != _lastText) Refresh();
}

void TranslatedText::SetTextAndParameters(std::string text, std::vector<std::string> parameters) {
    // Text is set first, so that the one Refresh in SetStringParameters sees the new key together
    // with its parameters.
    Text = std::move(text);
    SetStringParameters(std::move(parameters));
}

void TranslatedText::SetStringParameters(std::vector<std::string> parameters) {
    _stringParameters = std::move(parameters);
    Refresh();
}

void TranslatedText::Refresh() {
    // Remembered even when Text is empty, or else OnFrame would call Refresh in every frame.
    _lastText = Text;
    if (!Text.empty()) SetLabelText(GetTranslation());
}

// ---- the text --------------------------------------------------------------------------------------

std::string TranslatedText::GetTranslation() const {
    if (Text.empty()) return {};
    // Decided before the options are looked at, which is why ToUpper and CutColonAndParams have no
    // effect on a text with references.
    if (Text.find(ReferenceStart) != Text.npos) return ExpandReferences();

    std::string text = Translate(Text);
    // A key that exists with an empty text is marked as well, since both cases come back empty.
    if (text.empty()) return MissingKeyMark(Text);
    if (ToUpper) text = UpperCase(text);
    return CutColonAndParams ? WithoutColonAndParams(text) : text;
}

std::string TranslatedText::Translate(std::string_view key) const {
    const std::vector<FormatArgument> parameters(_stringParameters.begin(), _stringParameters.end());
    return TranslationSystem::Instance().FormatString(key, parameters);
}

// Replaces one reference per round, from "\\<" up to the next '>'. In "3 \\<Common_Meter>" the
// start is 2 and the key begins at 4; the 15 characters of the reference give way to the
// translation and "3 " stays. All references share the same parameters, so {0} has one value
// throughout. What is left after MostExpansions rounds is shown as written.
std::string TranslatedText::ExpandReferences() const {
    std::string text = Text;
    size_t start = text.find(ReferenceStart);
    for (int count = 0; count < MostExpansions && start != text.npos; ++count) {
        const size_t keyStart = start + ReferenceStart.size();
        const size_t end = text.find('>', keyStart);
        // A reference that is not closed ends the search, and the rest of the text stays as it is.
        if (end == text.npos) break;

        const std::string key = text.substr(keyStart, end - keyStart);
        const std::string translation = Translate(key);
        const std::string inserted = translation.empty() ? MissingKeyMark(key) : translation;
        text.replace(start, end + 1 - start, inserted);
        // A translation may have references of its own.
        start = text.find(ReferenceStart, start + (translation.empty() ? inserted.size() : 1));
    }
    return text;
}

// ---- the label -------------------------------------------------------------------------------------

void TranslatedText::SetLabelText(std::string_view value) {
    if (auto* label = Get<TextBlock>()) label->SetText(value);
}

void TranslatedText::SetColor(Color color) {
    if (auto* label = Get<RichTextLabel>())
        label->SetColor(color);
    else if (auto* worldLabel = Get<WorldText>())
        worldLabel->Tint = color;
}

TranslatedText::TextComponents TranslatedText::TextComponentType() const {
    // The screen label is asked for first, as in SetColor, so it decides if the object should have
    // both kinds.
    if (auto* label = Get<RichTextLabel>())
        return label->HasMarkup() ? TextComponents::RichTextUI : TextComponents::Text;
    if (auto* label = Get<WorldText>())
        return label->HasMarkup() ? TextComponents::RichTextWorld : TextComponents::TextMesh;
    return TextComponents::Null;
}
