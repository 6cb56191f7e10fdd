/*
 * Registers a component with two named buttons and no behaviour here.
 */
#include "screens/main/UIActionButton.h"

COMPONENT(UIActionButton, Component, SweatPackButton, KickButton)
