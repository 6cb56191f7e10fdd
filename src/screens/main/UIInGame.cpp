/*
 * Registers the controls of the run screen, all as optional references, so a scene may leave some
 * out.
 */
#include "screens/main/UIInGame.h"

#include "screens/main/UIActionButton.h"
#include "simulation/input/ActionButton.h"
#include "simulation/input/InputWheel.h"

COMPONENT(UIInGame, UIWindow, (ActionButtons, OptionalReference), (InGameMessage, OptionalReference),
          (LeftButton, OptionalReference), (RightButton, OptionalReference), (Wheel, OptionalReference))
