/*
 * Decides which texture animation is drawn on the ball and changes the tint of the ball and its
 * rider. SetSkin ties it to a ball, loads the pictures and notes the tints to go back to; until
 * then the tint methods do nothing and no overlay is kept. Overlays form a stack in which the
 * newest is shown, and when the last one goes, the skin's own animation starts again.
 */
#include "simulation/rider/VaziSkin.h"

#include "presentation/animation/TextureAnimation.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/modifiers/VaziModifierGhostPowerup.h"
#include "simulation/rider/Lunsa.h"

COMPONENT(VaziSkin, Component, VaziTextureAnimation, (GhostPowerupModifier, OptionalReference), CurrentSkin)

VaziSkin::TextureList VaziSkin::GetVaziTextures(const std::string& skin) {
    std::string path = "Torvek/Torvek_" + skin;
    // A single picture goes first. Otherwise the frames "_01" to "_19" are read up to the first
    // gap: with 01, 02 and 04 there, two are used.
    if (auto texture = Resources::Load<Texture>(path)) return {texture};
    TextureList frames;
    for (int i = 1; i <= 19; ++i) {
        auto frame = Resources::Load<Texture>(fmt::format("{}_{:02}", path, i));
        if (!frame) break;
        frames.push_back(frame);
    }
    return frames;
}

std::shared_ptr<Texture> VaziSkin::GetVaziTexture(const std::string& skin) {
    TextureList textures = GetVaziTextures(skin);
    return textures.empty() ? nullptr : textures[0];
}

void VaziSkin::SetSkin(const std::string& skin, Vazi* ball) {
    // A ball with another material has to be painted even if the name is unknown, and then gets
    // CurrentSkin again. With the same material an unknown name ends the call before anything
    // changes.
    bool isNewMaterial = _material != ball->CurrentMaterial();
    _vazi = ball;
    TextureList textures = GetVaziTextures(skin);
    if (!textures.empty())
        CurrentSkin = skin;
    else if (isNewMaterial)
        textures = GetVaziTextures(CurrentSkin);  // it has no picture yet
    if (textures.empty()) return;

    for (const auto& animation : _animations)
        if (animation) animation->SetEnabled(false);
    // A new skin drops all overlays, even those whose time was not up.
    _animations.clear();
    VaziTextureAnimation->Textures = textures;
    Play(*VaziTextureAnimation);
    // The tints are read once per material. Were they read on each call, a skin set while
    // SetTintFactor is in force would take the raised value for the default.
    if (isNewMaterial) {
        _material = ball->CurrentMaterial();
        _defaultVaziTintFactor = _material->Float(TintVariable);
        _defaultLunsaTintFactor = ball->Lunsa->CurrentMaterial()->Float(TintVariable);
    }
    if (GhostPowerupModifier && GhostPowerupModifier->GhostParticleMaterial)
        GhostPowerupModifier->GhostParticleMaterial->SetMainTexture(textures[0]);
}

void VaziSkin::Play(TextureAnimation& animation) {
    animation.SetEnabled(true);
    animation.SetRendererAndMaterial(_vazi->Mesh, _vazi->CurrentMaterial());
    animation.ResetAnimation(true);
}

// The older overlays are switched off but stay in the list, ready to be uncovered again.
void VaziSkin::AddNewAnimation(TextureAnimation* animation) {
    VaziTextureAnimation->SetEnabled(false);
    for (const auto& other : _animations)
        if (other) other->SetEnabled(false);
    if (!_vazi) return;
    _animations.push_back(animation);
    Play(*animation);
}

void VaziSkin::RemoveAnimation(TextureAnimation* animation) {
    auto place = std::ranges::find(_animations, Ref(animation));
    // Not an error: OnFrame may have removed a finished animation before its owner asks for it.
    if (place == _animations.end()) return;
    animation->SetEnabled(false);
    _animations.erase(place);
    // Uncovering an older overlay just enables it, without the reset that Play does. If one from
    // the middle was removed, the newest is enabled already and nothing changes.
    if (_animations.empty())
        Play(*VaziTextureAnimation);
    else
        _animations.back()->SetEnabled(true);
}

// An animation that has played out makes way.
void VaziSkin::OnFrame() {
    if (_animations.empty()) return;
    TextureAnimation* newest = _animations.back();
    // Looks at the newest alone. One below it that has ended too goes in a later frame, once it is
    // on top.
    if (!newest->IsEnabled() || !newest->Playing) RemoveAnimation(newest);
}

void VaziSkin::SetTintFactor(float factor) {
    if (!_vazi) return;
    _vazi->CurrentMaterial()->SetFloat(TintVariable, factor);
    _vazi->Lunsa->CurrentMaterial()->SetFloat(TintVariable, factor);
}
// Ball and rider may have started with different tints, so each gets its own back.
void VaziSkin::ResetTintFactor() {
    if (!_vazi) return;
    _vazi->CurrentMaterial()->SetFloat(TintVariable, _defaultVaziTintFactor);
    _vazi->Lunsa->CurrentMaterial()->SetFloat(TintVariable, _defaultLunsaTintFactor);
}
// Colours the ball alone; the rider's material stays as it is.
void VaziSkin::SetFrozenFactor() {
    if (!_vazi) return;
    _vazi->CurrentMaterial()->SetFloat(TintVariable, 1);
    _vazi->CurrentMaterial()->SetColor(TintColorVariable, {0, 150 / 255.f, 1, 1});
    _vazi->CurrentMaterial()->SetFloat(BrightLumCutoffVariable, 0.3f);
}
void VaziSkin::ResetFrozenFactor() {
    if (!_vazi) return;
    // Freezing changed three variables, so the level's whole set is written again; ResetTintFactor
    // would bring back just one of them.
    ApplyFilters(*_vazi->CurrentMaterial(), _vazi->Filters);
}
