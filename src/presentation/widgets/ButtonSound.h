#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

enum class ButtonType { Neutral, Close, Cancel, Confirm, Purchase, Upgrade, Play, Equip };

// Lets the button or toggle on its object be heard.
class ButtonSound : public Component {
public:
    ::ButtonType ButtonType = ::ButtonType::Neutral;

    void PlayButtonSound();

    void OnWake() override;
};
