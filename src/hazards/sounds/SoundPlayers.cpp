/*
 * Starts and stops the sounds of level objects through the SoundManager. Themed players turn their
 * theme into a sound name with a switch, which gives an empty name where the theme has no case.
 * The projectile and the wind zone look the name up on waking, so a theme set after that is not
 * heard, while the barrier looks it up at each play. The two looping players keep the item that
 * the manager returned, as it is what they stop the loop with.
 */
#include "hazards/sounds/SoundPlayers.h"

#include "simulation/ball/Vazi.h"
#include "presentation/audio/SoundIDs.h"

COMPONENT(SoundPlayer, Component)
COMPONENT(BreakableBarrierSoundPlayer, SoundPlayer, Theme)
COMPONENT(ProjectileSoundPlayer, SoundPlayer, Theme)
COMPONENT(FlyingEnemySoundPlayer, SoundPlayer)
COMPONENT(WaterPoolSoundPlayer, SoundPlayer)
COMPONENT(WindZoneSoundPlayer, SoundPlayer, Theme)

namespace {
constexpr std::string_view SplashSound = SoundIDs::Game::Impact_Water;

std::string_view BarrierSound(ThemeManager::ThemeType theme) {
    using enum ThemeManager::ThemeType;
    switch (theme) {
        case NightMountain: return SoundIDs::Game::BreakableBarrier_NightMountain;
        case Vape: return SoundIDs::Game::BreakableBarrier_Vape;
        case Gold: return SoundIDs::Game::BreakableBarrier_Gold;
        case Beach: return SoundIDs::Game::BreakableBarrier_Beach;
        case CringeCavern: return SoundIDs::Game::BreakableBarrier_CringeCavern;
        case CandyWonderland: return SoundIDs::Game::BreakableBarrier_Candy;
        case Zoo: return SoundIDs::Game::BreakableBarrier_Zoo;
        case Moltrane: return SoundIDs::Game::BreakableBarrier_Moltrane;
        default: return {};
    }
}

// NightMountain and Gold have no case here, so a projectile there gets an empty name, although a
// barrier has a sound in both.
std::string_view ProjectileSound(ThemeManager::ThemeType theme) {
    using enum ThemeManager::ThemeType;
    switch (theme) {
        case Vape: return SoundIDs::Game::Projectile_Vape;
        case Beach: return SoundIDs::Game::Projectile_Beach;
        case CringeCavern: return SoundIDs::Game::Projectile_CringeCavern;
        case CandyWonderland: return SoundIDs::Game::Projectile_Candy;
        case Zoo: return SoundIDs::Game::Projectile_Zoo;
        case Moltrane: return SoundIDs::Game::Projectile_Moltrane;
        default: return {};
    }
}

std::string_view WindSound(ThemeManager::ThemeType theme) {
    using enum ThemeManager::ThemeType;
    switch (theme) {
        case Vape: return SoundIDs::Game::WindZone_Vape;
        case Gold: return SoundIDs::Game::WindZone_Gold;
        default: return {};
    }
}
}  // namespace

// ---- barrier ----

void BreakableBarrierSoundPlayer::PlaySound() { SoundManager::Instance()->PlaySound(BarrierSound(Theme)); }

// ---- projectile ----

void ProjectileSoundPlayer::OnWake() { _sound.Name = ProjectileSound(Theme); }

// Hands over a position instead of the node, unlike the loops below. The empty name is checked
// here because OnWake stores whatever the switch gave.
void ProjectileSoundPlayer::PlaySound() {
    if (!_sound.Name.empty()) SoundManager::Instance()->PlaySound(Node().Position(), _sound);
}

// ---- flying enemy ----

void FlyingEnemySoundPlayer::PlaySound() {
    StopSound();  // a loop that is forgotten would never end
    SoundSettings buzz{.Name = SoundIDs::Game::FlyingEnemy, .Loop = true, .FadeIn = 0.25f, .FadeOut = 0.25f};
    _soundItem = SoundManager::Instance()->PlaySound(Node(), buzz);
}

// The exchange has emptied the member by the time the manager is called. A second stop, or the one
// that PlaySound makes before a first buzz, therefore passes an empty item and not one that was
// already stopped.
void FlyingEnemySoundPlayer::StopSound() { SoundManager::Instance()->StopSound(std::exchange(_soundItem, {})); }

// ---- pool ----

void WaterPoolSoundPlayer::PlaySound() { SoundManager::Instance()->PlaySound(SplashSound); }

void WaterPoolSoundPlayer::Splash(const Collider& other) {
    // The question is asked by sound name, so the many colliders of one ball crossing together do
    // not each start a splash, and neither does a crossing while another pool's splash is heard.
    if (SoundManager::Instance()->IsPlaying(SplashSound)) return;
    if (VaziExtensions::FindVazi(other, true)) PlaySound();
}

// ---- wind ----

void WindZoneSoundPlayer::OnWake() { _soundId = WindSound(Theme); }

// Called on every enabling. Stopping first keeps a repeated call from overwriting the handle of a
// loop that still runs.
void WindZoneSoundPlayer::PlaySound() {
    if (_soundId.empty()) return;
    StopSound();
    // It follows the zone, which is put to its place only after it has woken.
    _soundItem = SoundManager::Instance()->PlaySound(Node(), {.Name = _soundId, .Loop = true});
}

void WindZoneSoundPlayer::StopSound() { SoundManager::Instance()->StopSound(std::exchange(_soundItem, {})); }
