#pragma once
#include "devtools/inspector/rows/AbstractHierarchyItem.h"
#include "devtools/inspector/rows/InspectedValue.h"

// One field or property of something inspected.
struct InspectedMember {
    InspectedValue ValueInstance;  // what has it
    const Field* FieldInfo = nullptr;
    const Property* PropertyInfo = nullptr;  // in place of a field

    bool IsProperty() const { return PropertyInfo; }
    std::string_view FieldName() const;
    const ValueType& Type() const { return PropertyInfo ? *PropertyInfo->Type : *FieldInfo->Type; }
    const FieldMarks& Marks() const { return PropertyInfo ? PropertyInfo->Marks : FieldInfo->Marks; }
    bool IsPublic() const { return PropertyInfo ? PropertyInfo->HasPublicSetter : !FieldInfo->Marks.Private; }
    const void* Read();  // valid until the next call; none when it cannot be read

    std::shared_ptr<void> PropertyValue;  // where Read puts that of a property
};

// The row of a member. As it is, a mere caption over the members of a record; ValueHierarchyItems.h has the others.
class FieldHierarchyItem : public AbstractHierarchyItem {
public:
    InspectedMember Member;
    int Indent = 0;
    Ref<Component> CallbackTarget;  // its object hears of each change

    virtual void SetIsEditable(bool editable) {}
    virtual void UpdateValue(const void* value) {}  // of the member's type

    void OnStart() override { SetItemOffset(Indent); }

protected:
    // First the notice, so that its receiver can still see the old value.
    template <class T>
    void WriteBack(const T& value) {
        if (!Member.ValueInstance.Find()) return;
        CallCallbackTarget(value);
        SetValue(&value, CopyValue<T>);
    }

private:
    void CallCallbackTarget(const Binding::Argument& value);
    void SetValue(const void* value, void (*copy)(void* to, const void* from));
};
