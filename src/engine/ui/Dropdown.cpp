/*
 * Opens a list of options on a click and keeps the index of the chosen one. Show clones a row per
 * option from ItemTemplate; a click on a row sends its index through SetValue, which notifies, and
 * then Hide destroys the rows. While the list is open the dropdown listens to presses anywhere, so
 * what Show sets up has to be undone by Hide.
 */
#include "engine/ui/Dropdown.h"

#include "engine/ui/Toggle.h"

COMPONENT(engine::Dropdown, engine::Selectable, Options, (_value, Key("Value")), (Value, Ignored), SetValue, Caption,
          List, ItemTemplate, OnChanged, Show, Hide)

namespace engine {

void Dropdown::SetValue(int value) {
    // Three options allow 0 to 2, so 7 becomes 2; without options the value is 0. Only a value
    // that still differs after this is reported.
    value = std::clamp(value, 0, std::max(int(Options.size()) - 1, 0));
    if (value == _value) return;
    _value = value;
    ShowCaption();
    OnChanged.Run(value);
    Changed(value);
}

void Dropdown::ShowCaption() {
    if (Caption) Caption->SetText(size_t(_value) < Options.size() ? std::string_view(Options[size_t(_value)]) : "");
}

void Dropdown::OnWake() {
    ShowCaption();
    if (ItemTemplate) ItemTemplate->SetActive(false);
    if (List) List->SetActive(false);
}

// The options may have been written.
void Dropdown::OnFrame() {
    Selectable::OnFrame();
    ShowCaption();
}

// ---- list ------------------------------------------------------------------------------------------------------

void Dropdown::Show() {
    if (_isShown || !List || !ItemTemplate || !IsOn()) return;
    _isShown = true;
    List->SetActive(true);
    for (int i = 0; i < int(Options.size()); ++i) _items.push_back(MakeItem(i));
    Pointers::Pressed().Add(this, &Dropdown::OnAnyPress);
}

void Dropdown::Hide() {
    if (!_isShown) return;
    // Cleared first, so that a second call during the removal returns at once.
    _isShown = false;
    Pointers::Pressed().RemoveAll(this);
    for (const Ref<SceneObject>& item : std::exchange(_items, {}))
        if (item) RemoveItem(item);
    if (List) List->SetActive(false);
}

SceneObject* Dropdown::MakeItem(int index) {
    SceneObject* item = Clone(ItemTemplate.Get(), ItemTemplate->Parent());
    // ItemTemplate was switched off in OnWake, so the search in its clone includes inactive
    // objects.
    if (auto* label = item->GetInChildren<RichTextLabel>(Inactive::Include)) label->SetText(Options[size_t(index)]);
    if (auto* toggle = item->GetInChildren<Toggle>(Inactive::Include)) {
        toggle->SetCheckedSilently(index == _value);
        toggle->Clicked.Add(this, [this, index] {
            SetValue(index);
            Hide();
        });
    }
    item->SetActive(true);
    return item;
}

void Dropdown::RemoveItem(SceneObject* item) { Destroy(item); }

void Dropdown::OnAnyPress(SceneObject* element) {
    // A press on the dropdown itself leaves the list open for the click that follows: closed here,
    // it would be opened again by OnPointerClick.
    if (!element || !(element->IsBelow(List) || element->IsBelow(&Node()))) Hide();
}

// ---- pressing --------------------------------------------------------------------------------------------------

bool Dropdown::Handles(PointerEvent::Kind kind) const {
    return kind == PointerEvent::Kind::Click || Selectable::Handles(kind);
}

void Dropdown::OnPointerClick(const PointerEvent&) {
    if (!IsInteractable()) return;
    if (_isShown)
        Hide();
    else
        Show();
}

void Dropdown::OnDisabled() {
    Hide();
    Selectable::OnDisabled();
}

}  // namespace engine
