/*
 * Reads an inspected member and writes edits back to it, finding its owner anew for each access.
 * WriteBack sends the notice first and sets the value after it.
 */
#include "devtools/inspector/rows/FieldHierarchyItem.h"

COMPONENT(FieldHierarchyItem, AbstractHierarchyItem)

std::string_view InspectedMember::FieldName() const {
    if (FieldInfo) return FieldInfo->Name;
    return PropertyInfo ? PropertyInfo->Name : "";
}

const void* InspectedMember::Read() {
    if (FieldInfo) return ValueInstance.AddressOf(*FieldInfo);
    const void* owner = ValueInstance.OwnerOf(*PropertyInfo);
    if (!owner) return nullptr;
    // Made once and refilled by later reads, so a row updated each frame does not allocate each
    // time.
    if (!PropertyValue) PropertyValue = Type().Make();
    try {
        PropertyInfo->Get(owner, PropertyValue.get());
    } catch (const std::exception&) {
        return nullptr;  // the game never asks at such a moment, so it is no fault worth logging
    }
    return PropertyValue.get();
}

// An edit of Speed calls SpeedValueChanged; the member's own name counts, not its display name.
void FieldHierarchyItem::CallCallbackTarget(const Binding::Argument& value) {
    if (CallbackTarget) CallByName(CallbackTarget->Node(), fmt::format("{}ValueChanged", Member.FieldName()), value);
}

void FieldHierarchyItem::SetValue(const void* value, void (*copy)(void* to, const void* from)) {
    if (!Member.IsPublic()) return;
    if (Member.IsProperty()) {
        // Looked up again, since the notice has just run game code that may have removed the
        // owner.
        if (void* owner = Member.ValueInstance.OwnerOf(*Member.PropertyInfo)) Member.PropertyInfo->Set(owner, value);
    } else if (void* field = Member.ValueInstance.AddressOf(*Member.FieldInfo)) {
        copy(field, value);
        // Lets the component work from the changed field; a property has its setter for that.
        if (CallbackTarget) CallbackTarget->OnLoaded();
    }
}
