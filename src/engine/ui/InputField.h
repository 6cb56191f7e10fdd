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
    Ref<RichTextLabel> TextLabel, Placeholder;
    Binding OnChanged, OnEndEdit;
    Notice<const std::string&> Changed, EndEdit;

    bool IsFocused() const { return Focused() == this; }
    void Focus();
    void Unfocus();
    static InputField* Focused();  // letters, digits, space and Return reach nobody else

    // ---- what the keyboard does while the field has the focus ----
    void Type(std::string_view text);                       // in place of the selection
    void Compose(std::string_view unfinished);              // what an input method shows meanwhile
    void PressKey(KeyCode key, bool shift, bool control);   // also repeated by holding it
    Rect CaretArea() const;                                 // pixels; input methods open their list there

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnLoaded() override;
    InputField();
    ~InputField() override;

private:
    REFLECTS(InputField);
    std::string _text;
    struct Editing;
    std::unique_ptr<Editing> _editing;
};

}  // namespace engine
