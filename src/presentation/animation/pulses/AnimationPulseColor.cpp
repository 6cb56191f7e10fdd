/*
 * Blends the target's colour between two others by the progress, and on reset puts back the one
 * read in Init. TargetColor and SetTargetColor have to treat the same target types alike, because
 * one reads what the other restores.
 */
#include "presentation/animation/pulses/AnimationPulseColor.h"

COMPONENT(AnimationPulseColor, AnimationPulse, TargetType, MinColor, MaxColor)

void AnimationPulseColor::ResetToDefaultState() {
    // Before Init the default is merely White and would wipe out the real colour.
    if (HasInitiated) SetTargetColor(_defaultColor);
}

void AnimationPulseColor::UpdateAnimation() {
    // Maps -1 to 1 onto 0 to 1: progress 0 gives the middle, 0.5 gives 0.75.
    const float share = (1 + AnimationProgress()) / 2;
    auto blend = [share](float min, float max) { return min + (max - min) * share; };
    SetTargetColor({blend(MinColor.R, MaxColor.R), blend(MinColor.G, MaxColor.G), blend(MinColor.B, MaxColor.B),
                    blend(MinColor.A, MaxColor.A)});
}

Color AnimationPulseColor::TargetColor() {
    switch (TargetType) {
        case ColorTargetTypes::Image:
        case ColorTargetTypes::Text:
        case ColorTargetTypes::RichTextLabelUI:
            if (auto* graphic = GetTarget<Graphic>()) return graphic->GetColor();
            return White;
        case ColorTargetTypes::SpriteRenderer:
        case ColorTargetTypes::TextMesh:
        case ColorTargetTypes::RichTextLabelWorld:
            if (auto* renderer = GetTarget<Renderer>()) return renderer->Tint;
            return White;
        // Other types report White, and SetTargetColor leaves them alone, so a reset does not
        // touch them either.
        default: return White;
    }
}

void AnimationPulseColor::SetTargetColor(const Color& color) {
    switch (TargetType) {
        case ColorTargetTypes::Image:
        case ColorTargetTypes::Text:
        case ColorTargetTypes::RichTextLabelUI:
            if (auto* graphic = GetTarget<Graphic>()) graphic->SetColor(color);
            break;
        case ColorTargetTypes::SpriteRenderer:
        case ColorTargetTypes::TextMesh:
        case ColorTargetTypes::RichTextLabelWorld:
            if (auto* renderer = GetTarget<Renderer>()) renderer->Tint = color;
            break;
        default: break;
    }
}
