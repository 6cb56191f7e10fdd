/*
 * Lets several options be ticked, with _selectedIndex as the one record of them. A tick goes
 * through OnToggleValueChanged to SetValue, which stores the list and its caption text and then
 * tells the listeners. OnFrame copies that record back to the caption and the open list's toggles,
 * so changes made by code show up there too.
 */
#include "devtools/kit/MultiDropdown.h"

#include <numeric>

#include <fmt/ranges.h>

COMPONENT(MultiDropdown, Dropdown, ValueString, ClearSelectedIndex, FillSelectedIndex)

void MultiDropdown::SetValue(std::vector<int> indices) {
    SetValueNoChangedInvoke(std::move(indices));
    // Comes after the list is stored, so listeners that call Value get the new selection; the 0
    // carries no choice.
    OnChanged.Run(0);
    Changed(0);
}

void MultiDropdown::SetValueNoChangedInvoke(std::vector<int> indices) {
    _selectedIndex = std::move(indices);
    _currectSelectedText = fmt::format("{} selected", _selectedIndex.size());
}

std::string MultiDropdown::ValueString() const { return fmt::format("{}", fmt::join(_selectedIndex, ",")); }

void MultiDropdown::FillSelectedIndex() {
    std::vector<int> all(Options.size());
    // Three options give 0, 1, 2.
    std::iota(all.begin(), all.end(), 0);
    SetValue(std::move(all));
}

void MultiDropdown::OnWake() {
    Dropdown::OnWake();
    // Follows the base call, so that this text is the one that remains.
    Caption->SetText(_currectSelectedText);
}

void MultiDropdown::OnFrame() {
    Selectable::OnFrame();  // a plain dropdown would write its one option into the caption
    Caption->SetText(_currectSelectedText);
    // Takes position i in _toggles for option i, so items have to be made in the order of their
    // options. Setting them silently avoids another round through OnToggleValueChanged.
    for (size_t i = 0; i < _toggles.size(); ++i) _toggles[i]->SetCheckedSilently(IsTicked(int(i)));
}

SceneObject* MultiDropdown::MakeItem(int index) {
    SceneObject* item = Dropdown::MakeItem(index);
    Toggle& toggle = *item->GetInChildren<Toggle>(Inactive::Include);
    toggle.SetCheckedSilently(IsTicked(index));
    toggle.Clicked.Clear();  // which would choose it and close the list
    toggle.Changed.Add(this, [this, index](bool isOn) { OnToggleValueChanged(index, isOn); });
    _toggles.push_back(&toggle);
    return item;
}

void MultiDropdown::RemoveItem(SceneObject* item) {
    Dropdown::RemoveItem(item);
    std::erase(_toggles, nullptr);
}

void MultiDropdown::OnToggleValueChanged(int index, bool isOn) {
    // A state that is already recorded is dropped, which keeps an index from being listed twice.
    if (isOn == IsTicked(index)) return;
    std::vector<int> ticked = _selectedIndex;
    if (isOn)
        ticked.push_back(index);
    else
        std::erase(ticked, index);
    SetValue(std::move(ticked));
}
