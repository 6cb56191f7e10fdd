#pragma once
#include "devtools/inspector/rows/FieldHierarchyItem.h"

// The rows for each type of value. OnValidate takes what their controls hold; a text that is no number changes nothing,
// and neither does one that is still as it was shown, which may be rounded.

// What the rows with one input field share.
class TextHierarchyItem : public FieldHierarchyItem {
public:
    Ref<InputField> InputFieldValue;

    void SetIsEditable(bool editable) override { InputFieldValue->Interactable = editable; }

protected:
    void ShowText(std::string_view text);  // unless somebody is typing
    bool IsEdited() const { return InputFieldValue->Text() != _shown; }

private:
    std::string _shown;
};

class IntHierarchyItem : public TextHierarchyItem {
public:
    void UpdateValue(const void* value) override;
    void OnValidate();
};

class FloatHierarchyItem : public TextHierarchyItem {
public:
    void UpdateValue(const void* value) override;
    void OnValidate();
};

class StringHierarchyItem : public TextHierarchyItem {
public:
    void UpdateValue(const void* value) override;
    void OnValidate();
};

// Names the component that a reference leads to.
class BehaviourHierarchyItem : public TextHierarchyItem {
public:
    void SetIsEditable(bool) override {}
    void UpdateValue(const void* value) override;
};

class BoolHierarchyItem : public FieldHierarchyItem {
public:
    Ref<Button> ToggleButton;
    Ref<engine::SceneObject> ImageChecked;

    void SetIsEditable(bool editable) override { ToggleButton->Interactable = editable; }
    void UpdateValue(const void* value) override;
    void OnValidate();
};

// Vectors are shown with one decimal, and an edit of one part writes all of them as they are shown.
class Vector2HierarchyItem : public FieldHierarchyItem {
public:
    Ref<InputField> InputFieldValueX, InputFieldValueY;

    void SetIsEditable(bool editable) override;
    void UpdateValue(const void* value) override;
    void OnValidate();

private:
    std::array<InputField*, 2> Fields() const { return {InputFieldValueX, InputFieldValueY}; }
    bool _filled = false;
    Vector2 _shown{0, 0};
};

class Vector3HierarchyItem : public FieldHierarchyItem {
public:
    Ref<InputField> InputFieldValueX, InputFieldValueY, InputFieldValueZ;

    void SetIsEditable(bool editable) override;
    void UpdateValue(const void* value) override;
    void OnValidate();

private:
    std::array<InputField*, 3> Fields() const { return {InputFieldValueX, InputFieldValueY, InputFieldValueZ}; }
    bool _filled = false;
    Vector3 _shown{0, 0, 0};
};
