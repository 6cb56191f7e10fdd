/*
 * Declares the shared base of level objects as a component without fields.
 */
#include "level/objects/ObjectBase.h"

COMPONENT(ObjectBase, Component)
