#pragma once
#include "engine/core/Component.h"
#include "foundation/Engine.h"
#include "level/patterns/PatternListData.h"

// Names that an authoring scene may carry; in the game they do nothing.
class EquipmentEditorCheck : public Component {};
class ObjectTemplateDatabaseBuilder : public Component {};
class PatternListDataGenerator : public Component {
public:
    std::shared_ptr<::PatternListData> PatternListData;  // which it maintains
};
