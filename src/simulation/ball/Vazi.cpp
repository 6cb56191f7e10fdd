#include "simulation/ball/Vazi.h"

#include <algorithm>

#include "simulation/ball/SoftBody2D.h"

COMPONENT(Vazi, Component, SoftBody)

void Vazi::OnWake() {}
void Vazi::OnPhysicsStep() {}
void Vazi::OnFrame() {}
void Vazi::CustomOnContactBegan(const Contact& contact, const std::string& parameter) {}

void Vazi::ActivateEffect(std::shared_ptr<BaseEffect> effect) {
    if (auto present = GetActiveEffect(effect->EffectType)) present->DurationLeft = std::max(present->DurationLeft, effect->DurationLeft);
    else _effectList.push_back(std::move(effect));
}

bool Vazi::HasEffect(EffectType type) const {
    return std::ranges::any_of(_effectList, [&](const auto& effect) { return effect->EffectType == type && effect->IsActive(); });
}

std::shared_ptr<BaseEffect> Vazi::GetActiveEffect(EffectType type) const {
    auto found = std::ranges::find(_effectList, type, [](const auto& effect) { return effect->EffectType; });
    return found == _effectList.end() ? nullptr : *found;
}
