#pragma once
#include <string>
#include <vector>

#include "engine/core/Binding.h"
#include "engine/core/Notice.h"
#include "engine/ui/RichTextLabel.h"
#include "engine/ui/Selectable.h"

namespace engine {

// One of several options, chosen from a list that opens below.
class Dropdown : public Selectable {
public:
    std::vector<std::string> Options;
    int Value() const { return _value; }
    void SetValue(int value);
    virtual void Show();
    void Hide();
    Ref<RichTextLabel> Caption;
    Ref<SceneObject> List;          // what Show opens
    Ref<SceneObject> ItemTemplate;  // in the list: a row with a toggle and a label
    Binding OnChanged;
    Notice<int> Changed;

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnWake() override;
    void OnFrame() override;
    void OnDisabled() override;

protected:
    virtual SceneObject* MakeItem(int index);
    virtual void RemoveItem(SceneObject* item);

private:
    REFLECTS(Dropdown);
    void OnAnyPress(SceneObject* element);
    void ShowCaption();
    int _value = 0;
    bool _isShown = false;
    std::vector<Ref<SceneObject>> _items;
};

}  // namespace engine
