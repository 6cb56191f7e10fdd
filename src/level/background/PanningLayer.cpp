/*
 * Moves a node along its own right axis at a steady speed, optionally adding a sine to its upward
 * speed.
 */
#include "level/background/PanningLayer.h"

ENUMERATION(PanningLayer::PanType, None, Right, Left)
RECORD(PanningLayer::PanData, void, PanType, PanSpeed, WaveMovement, WaveFrequency, WaveMagnitude)
COMPONENT(PanningLayer, Component, Pan)

void PanningLayer::OnLateFrame() {
    if (Pan.PanType == PanType::None) return;
    Vector2 speed = Node().Right() * (Pan.PanType == PanType::Right ? Pan.PanSpeed : -Pan.PanSpeed);
    // Magnitude 10 at frequency 2 swings about 5 units either way.
    if (Pan.WaveMovement) speed += Node().Up() * float(std::sin(Time::Now() * Pan.WaveFrequency)) * Pan.WaveMagnitude;
    Node().Move(speed * Time::Delta());
}
