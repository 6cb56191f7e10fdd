#pragma once
#include "engine/core/Component.h"
#include "foundation/Engine.h"

// Names that an authoring scene may carry; in the game they do nothing.
class EquipmentEditorCheck : public Component {};
class ObjectTemplateDatabaseBuilder : public Component {};
