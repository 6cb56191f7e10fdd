/*
 * Registers three components without behaviour, one of which carries a pattern list.
 */
#include "devtools/patterns/AuthoringShells.h"

COMPONENT(EquipmentEditorCheck, Component)
COMPONENT(ObjectTemplateDatabaseBuilder, Component)
COMPONENT(PatternListDataGenerator, Component, PatternListData)
