/*
 * Checks that channel volumes, set as plain fractions, reach the mixer as decibels under the name
 * of each channel's parameter.
 */
#include "presentation/audio/VolumeChannels.h"

#include "presentation/audio/Hearing.h"

using VolumeChannelsTest = Hearing;

TEST_F(VolumeChannelsTest, TheMixerIsToldInDecibels) {
    VolumeChannels::Initialize();
    auto decibels = [](const char* name) { return Mixer::Parameter(name); };
    EXPECT_FLOAT_EQ(decibels("MusicVolume"), -4);
    EXPECT_FLOAT_EQ(decibels("SFXVolume"), 9);
    VolumeChannels::SetVolume(AudioChannels::Voice, 0.25f);
    EXPECT_FLOAT_EQ(decibels("VoiceVolume"), -38.5f);
    // Muting sends -80 but leaves the kept volume at 0.25, so unmuting can bring back -38.5
    // without being given a volume.
    VolumeChannels::SetIsMuted(AudioChannels::Voice, true);
    EXPECT_FLOAT_EQ(decibels("VoiceVolume"), -80);
    EXPECT_EQ(VolumeChannels::GetVolume(AudioChannels::Voice), 0.25f);
    VolumeChannels::SetIsMuted(AudioChannels::Voice, false);
    EXPECT_FLOAT_EQ(decibels("VoiceVolume"), -38.5f);
    VolumeChannels::SetVolume(AudioChannels::Voice, 1);
}
