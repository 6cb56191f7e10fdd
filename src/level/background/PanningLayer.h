#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Drifts sideways by itself, in waves if it likes.
class PanningLayer : public Component {
public:
    enum class PanType { None, Right, Left };
    struct PanData {
        PanningLayer::PanType PanType{};
        float PanSpeed = 0;  // units per second
        bool WaveMovement = false;
        float WaveFrequency = 0;  // radians per second
        float WaveMagnitude = 0;  // units per second, at most
    };

    PanData Pan;

    void Init(const PanData& panData) { Pan = panData; }

    void OnLateFrame() override;
};
