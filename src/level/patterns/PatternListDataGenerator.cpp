/*
 * Registers the component and its one field, and adds no behaviour.
 */
#include "level/patterns/PatternListDataGenerator.h"

COMPONENT(PatternListDataGenerator, Component, PatternListData)
