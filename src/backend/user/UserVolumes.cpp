/*
 * Sets the music, effects and voice channels to the volumes in the player's server settings, and
 * leaves them alone while there is no UserManager.
 */
#include "backend/user/UserManager.h"
#include "presentation/audio/SavedVolumes.h"
#include "presentation/audio/VolumeChannels.h"

namespace {

class UserVolumes : public SavedVolumes {
public:
    void Restore() override {
        const UserManager* user = UserManager::Instance();
        if (!user) return;
        const auto& settings = user->User->Server->Settings;
        VolumeChannels::SetVolume(AudioChannels::Music, settings.MusicVolume);
        VolumeChannels::SetVolume(AudioChannels::SFX, settings.SFXVolume);
        VolumeChannels::SetVolume(AudioChannels::Voice, settings.VoiceVolume);
    }
};

// Initialised at program start, which registers the class without a call from elsewhere.
const bool areSavedVolumesOpen = SavedVolumes::Open<UserVolumes>();

}  // namespace
