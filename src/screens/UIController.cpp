#include "screens/UIController.h"

#include "screens/main/UIInGame.h"

COMPONENT(UIController, Component, (InGameMenu, OptionalReference), (PauseMenu, OptionalReference),
          (GameOverMenu, OptionalReference))
