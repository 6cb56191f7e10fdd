#pragma once
#include <memory>
#include <string>

#include "engine/core/Binding.h"
#include "engine/core/Notice.h"
#include "engine/input/Input.h"
#include "engine/ui/RichTextLabel.h"
#include "engine/ui/Selectable.h"

namespace engine {

// A text that the player writes. Return ends the editing of a single line, a press elsewhere of any.
class InputField : public Selectable {
public:
    const std::string& Text() const { return _text; }
    void SetText(std::string text);
    int CharacterLimit = 0;  // 0: none
    bool MultiLine = false;
    bool ReadOnly = false;
    bool FocusOnEnable = false;  // who opens its window can type at once
    Ref<RichTextLabel> TextLabel;
    Ref<Graphic> Placeholder;  // shown while there is no text
    Binding OnChanged, OnEndEdit;
    Binding OnSubmit;  // by Return; the field keeps the focus, in case the text is refused
    Notice<const std::string&> Changed, EndEdit;

    bool IsFocused() const { return Focused() == this; }
    void Focus();
    void Unfocus();
    static InputField* Focused();
    bool IsSelected() const override { return IsFocused(); }

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnWake() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnLateFrame() override;
    InputField();
    ~InputField() override;

private:
    REFLECTS(InputField);
    void OnAnyPress(SceneObject* element);
    void Take(const Keystroke& stroke);
    void Type(std::string_view text);  // in place of the selection
    void PressKey(KeyCode key, bool shift, bool control);
    void ShowText();
    void ShowMarks();
    void Replace(size_t from, size_t to, std::u16string_view with);
    void Copy() const;
    size_t CharacterAt(Vector2 screenPoint) const;
    size_t OnNextLine(int lines) const;
    Rect CaretPlace(size_t at) const;  // in the label's frame
    Rect CaretOnScreen() const;        // pixels

    std::string _text;
    bool _wantsFocus = false;
    struct Editing;  // while it has the focus
    std::unique_ptr<Editing> _editing;
};

}  // namespace engine
