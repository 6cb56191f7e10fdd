#pragma once
#include "presentation/widgets/ButtonExtension.h"

// The buttons for thrust and kick.
class UIActionButton : public Component {
public:
    Ref<ButtonExtension> SweatPackButton, KickButton;
};
