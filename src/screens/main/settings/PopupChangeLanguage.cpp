/*
 * Offers one button for each entry of a fixed table and switches the language when one is pressed.
 * The buttons are made on the first show and kept, and later shows only move the mark of the
 * current language. A button is tied to its language by index alone, so the table and _buttons
 * must keep the same order and length.
 */
#include "screens/main/settings/PopupChangeLanguage.h"

#include "presentation/localization/TranslationSystem.h"

COMPONENT(PopupChangeLanguage, PopupBase, ButtonLanguageModel, OnChangeLanguageButtonPressed)

namespace {

// The order here is the order of the buttons. An entry needs nothing else, as CreateButtons walks
// the whole table.
const AvailableLanguage AvailableLanguages[] = {
    {LanguageCode::eng, "English"},
    {LanguageCode::fra, "Français"},
    {LanguageCode::spa, "Español (América Latina)"},
    {LanguageCode::spa_eu, "Español (España)"},
    {LanguageCode::ita, "Italiano"},
    {LanguageCode::por, "Português (Brasil)"},
    {LanguageCode::por_eu, "Português (Portugal)"},
    {LanguageCode::deu, "Deutsch"},
    {LanguageCode::dan, "Dansk"},
    {LanguageCode::dut, "Nederlands"},
    {LanguageCode::fin, "Suomi"},
    {LanguageCode::nor, "Norsk"},
    {LanguageCode::pol, "Polski"},
    {LanguageCode::swe, "Svenska"},
    {LanguageCode::tur, "Türkçe"},
    {LanguageCode::rus, "Русский"},
    {LanguageCode::cmn_s, "简体中文"},
    {LanguageCode::cmn_t, "繁體中文"},
    {LanguageCode::jpn, "日本語"},
    {LanguageCode::kor, "한국어"},
};

}  // namespace

void PopupChangeLanguage::OnShow() {
    PopupBase::OnShow();
    // Without this test every show would add another full set of buttons.
    if (_buttons.empty()) CreateButtons();
    const LanguageCode spoken = TranslationSystem::Instance().Language();
    for (size_t i = 0; i < _buttons.size(); ++i)
        _buttons[i]->Find("Current")->SetActive(AvailableLanguages[i].Code == spoken);
}

void PopupChangeLanguage::CreateButtons() {
    for (const AvailableLanguage& language : AvailableLanguages) {
        SceneObject* button = Clone(ButtonLanguageModel.Get(), ButtonLanguageModel->Parent());
        // The model is hidden and so is its copy, until it is switched on here.
        button->SetActive(true);
        button->GetInChildren<RichTextLabel>(Inactive::Include)->SetText(language.DisplayName);
        _buttons.push_back(button);
    }
}

void PopupChangeLanguage::OnChangeLanguageButtonPressed(SceneObject* button) {
    // A button that isn't in the list changes nothing, and the popup closes all the same.
    for (size_t i = 0; i < _buttons.size(); ++i)
        if (_buttons[i] == button) TranslationSystem::Instance().SetLanguage(AvailableLanguages[i].Code);
    Hide();
}
