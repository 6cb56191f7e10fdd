#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Binding.h"
#include "engine/core/Notice.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RichTextLabel.h"

namespace engine {

enum class ControlState { Normal, Highlighted, Pressed, Selected, Disabled };

// What all controls share: whether they may be used, and a look that follows their state.
class Selectable : public Component, public PointerHandler {
public:
    bool Interactable = true;
    bool IsInteractable() const;  // with every group above
    enum class Transition { None, Tint, Sprites } Look = Transition::Tint;
    Ref<Graphic> TargetGraphic;   // none: the one on this object
    struct Tints {
        Color Normal = White, Highlighted = White, Pressed{0.78f, 0.78f, 0.78f, 1}, Selected = White,
              Disabled{0.78f, 0.78f, 0.78f, 0.5f};
        float Multiplier = 1;
        float FadeTime = 0.1f;
    } Colors;
    struct Pictures {
        std::shared_ptr<Sprite> Highlighted, Pressed, Selected, Disabled;
    } Sprites;

    ControlState State() const;
    bool IsPressed() const { return _pressed; }  // while the pointer that pressed is held, also elsewhere

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

protected:
    bool _pressed = false;
    int _pointer = 0;
};

// A click is press and release on the same button without a drag between.
class Button : public Selectable {
public:
    Binding OnClick;         // of the file; run first
    Notice<> Clicked;        // run-time listeners
    virtual void Click();

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerClick(const PointerEvent& event) override;
};

class Toggle : public Selectable {
public:
    bool IsChecked() const { return _isChecked; }
    void SetChecked(bool);         // a change runs the listeners at once, also from code
    void SetCheckedSilently(bool);
    Ref<Graphic> CheckMark;        // shown while checked
    Binding OnChanged;
    Notice<bool> Changed;
    Binding OnClick;               // the click alone
    Notice<> Clicked;

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnEnabled() override;

private:
    REFLECTS(Toggle);
    bool _isChecked = false;
};

class Slider : public Selectable {
public:
    enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
    float Value() const { return _value; }
    void SetValue(float);
    float Share() const;  // 0 to 1
    float MinValue = 0, MaxValue = 1;
    bool WholeNumbers = false;
    Direction Along = Direction::LeftToRight;
    Ref<Rectangle> FillRect, HandleRect;
    Binding OnChanged;
    Notice<float> Changed;

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEnabled() override;

private:
    REFLECTS(Slider);
    void UpdateLook();
    float _value = 0;
};

class InputField : public Selectable {
public:
    const std::string& Text() const { return _text; }
    void SetText(std::string);
    int CharacterLimit = 0;  // 0: none
    bool MultiLine = false;
    bool ReadOnly = false;
    Ref<RichTextLabel> TextLabel, Placeholder;
    Binding OnChanged, OnEndEdit;
    Notice<const std::string&> Changed, EndEdit;

    bool IsFocused() const;
    void Focus();
    void Unfocus();
    static InputField* Focused();  // letters, digits, space and Return reach nobody else

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnLateFrame() override;
    InputField();
    ~InputField() override;

private:
    REFLECTS(InputField);
    std::string _text;
    struct Editing;
    std::unique_ptr<Editing> _editing;
};

class Dropdown : public Selectable {
public:
    std::vector<std::string> Options;
    int Value() const { return _value; }
    void SetValue(int);
    void Show();
    void Hide();
    Ref<RichTextLabel> Caption;
    Ref<SceneObject> ItemTemplate;  // below the list that Show opens
    Ref<SceneObject> List;
    Binding OnChanged;
    Notice<int> Changed;

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnDisabled() override;

protected:
    virtual SceneObject* MakeItem(int index);
    virtual void RemoveItem(SceneObject* item);

private:
    REFLECTS(Dropdown);
    int _value = 0;
    std::vector<Ref<SceneObject>> _items;
};

class ScrollView : public Component, public PointerHandler {
public:
    enum class Movement { Free, Elastic, Clamped };
    Ref<Rectangle> Content, Viewport;
    bool Horizontal = true, Vertical = true;
    Movement Moves = Movement::Elastic;
    bool Inertia = true;
    float KeptSpeed = 0.135f;      // share of the speed kept after a second
    float ElasticTime = 0.1f;
    float WheelStep = 30;
    Vector2 Velocity{0, 0};        // canvas units per second
    Binding OnScroll;
    Notice<Vector2> Scrolled;

    bool IsDragging() const { return _dragging; }
    Vector2 Share() const;         // 0 to 1 per axis
    void SetShare(Vector2);
    void StopMovement() { Velocity = {0, 0}; }

    bool Handles(PointerEvent::Kind kind) const override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnScrollWheel(const PointerEvent& event) override;
    void OnDisabled() override;
    virtual void Settle();         // after the tasks, before the late frame

private:
    bool _dragging = false;
    Vector2 _dragStart{0, 0}, _contentStart{0, 0}, _lastPosition{0, 0};
    Vector2 _share{-1, -1};
};

}  // namespace engine
