/*
 * Shows simple screens by cloning a named scene template and filling in its texts. The static
 * functions all go through Open, which keeps the caller's callback in the panel. Closing only
 * destroys the node; the callback runs from OnDestroyed, so it also runs when something else
 * removes the panel.
 */
#include "services/ServicePanel.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "foundation/Engine.h"
#include "presentation/localization/TranslationSystem.h"

COMPONENT(ServicePanel, Component, (Title, OptionalReference), Body, (Values, OptionalReference), Seconds, Close)

ServicePanel* ServicePanel::Open(std::string_view name, const std::string& text, std::function<void()> onClosed) {
    SceneObject* original = Scenes::Template(name);
    auto* panel = original ? Clone(original)->Get<ServicePanel>() : nullptr;
    if (!panel) {
        // Without a panel nothing will be destroyed later, so whoever waits for the closing is
        // answered at once.
        if (onClosed) onClosed();
        return nullptr;
    }
    panel->SetText(text);
    panel->_onClosed = std::move(onClosed);
    return panel;
}

void ServicePanel::ShowList(const std::string& title, const Lines& lines) {
    std::string names, values;
    // One line goes to both texts for each pair, which keeps a value level with its name.
    for (const auto& [name, value] : lines) names += name + "\n", values += value + "\n";
    ServicePanel* panel = Open("services/list", names);
    if (!panel) return;
    panel->Title->SetText(title);
    panel->Values->SetText(values);
}

ServicePanel* ServicePanel::ShowFilm(std::function<void()> onClosed) {
    return Open("services/film", "", std::move(onClosed));
}

ServicePanel* ServicePanel::ShowOddJobs(std::function<void()> onClosed) {
    const TranslationSystem& texts = TranslationSystem::Instance();
    ServicePanel* page = Open("services/odd_jobs", texts.GetString("OddJobs_Note"), std::move(onClosed));
    if (page) page->Title->SetText(texts.GetString("UIShop_OfferWall"));
    return page;
}

void ServicePanel::Say(const std::string& text) {
    Log::Info("{}", text);
    Open("services/notice", text);
}

ServicePanel* ServicePanel::Warn(const std::string& textKey, const std::string& folder) {
    const TranslationSystem& texts = TranslationSystem::Instance();
    ServicePanel* panel = Open("services/panel", texts.FormatString(textKey, {folder}));
    if (!panel) return nullptr;
    panel->Title->SetText(texts.GetString("Storage_Title"));
    Scenes::SurviveLoads(&panel->Node());
    return panel;
}

void ServicePanel::Close() { Destroy(&Node()); }

void ServicePanel::OnFrame() {
    _shownFor += Time::RealDelta();
    // With Seconds at 0 the panel waits for Close; at 3 it goes in the first frame that brings
    // _shownFor to 3.
    if (Seconds > 0 && _shownFor >= Seconds) Close();
}

// However it goes, also together with its scene.
void ServicePanel::OnDestroyed() {
    // The member is emptied before the call, so the callback cannot run twice.
    if (auto onClosed = std::exchange(_onClosed, nullptr)) onClosed();
}
