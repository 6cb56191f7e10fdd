#pragma once
#include "engine/ui/Dropdown.h"
#include "engine/ui/Toggle.h"
#include "foundation/Engine.h"

// A dropdown in which any number of options can be ticked; its list stays open meanwhile. Each change reports 0.
class MultiDropdown : public Dropdown {
public:
    const std::vector<int>& Value() const { return _selectedIndex; }  // in the order of ticking
    void SetValue(std::vector<int> indices);
    void SetValueNoChangedInvoke(std::vector<int> indices);
    std::string ValueString() const;  // "2,0"
    void ClearSelectedIndex() { SetValue({}); }
    void FillSelectedIndex();

    void OnWake() override;
    void OnFrame() override;

private:
    SceneObject* MakeItem(int index) override;
    void RemoveItem(SceneObject* item) override;
    void OnToggleValueChanged(int index, bool isOn);
    bool IsTicked(int index) const { return std::ranges::count(_selectedIndex, index) > 0; }

    std::vector<Ref<Toggle>> _toggles;  // of the open list, one for each option
    std::vector<int> _selectedIndex;
    std::string _currectSelectedText = "0 selected";
};
