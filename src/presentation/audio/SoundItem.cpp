/*
 * Looks a sound up by its number at each call and steps the fades of those that play. An item
 * holds no pointer, because the manager's list moves its entries as sounds come and go. The
 * manager calls Advance on each entry once a frame, and false tells it to recycle the copy.
 */
#include "presentation/audio/SoundItem.h"

#include "foundation/AudioSourceExtensions.h"
#include "presentation/audio/SimpleAnimationHelper.h"
#include "presentation/audio/SoundItemPlaying.h"

SoundItem::Playing* SoundItem::Find() const {
    std::vector<Playing>& playing = SoundManager::Instance()->_playing;
    auto found = std::ranges::find(playing, _number, &Playing::Number);
    // The pointer holds only until a sound is added to the list or removed from it.
    return found == playing.end() ? nullptr : &*found;
}

SoundSettings SoundItem::Settings() const { return IsDone() ? SoundSettings() : Find()->Settings; }
AudioContainer* SoundItem::Container() const { return IsDone() ? nullptr : Find()->Copy.Get(); }
SceneObject* SoundItem::Parent() const { return IsDone() ? nullptr : Find()->Parent.Get(); }
SceneObject* SoundItem::Reference() const { return IsDone() ? nullptr : Find()->Reference.Get(); }
float SoundItem::Distance() const { return IsDone() ? 0 : Find()->Distance(); }

Vector2 SoundItem::Position() const {
    if (IsDone()) return {};
    return IsStatic() ? Container()->Node().Position() : Parent()->Position();
}

float SoundItem::Length() const {
    if (IsDone()) return 0;
    const AudioSource& source = Container()->Source();
    return source.Clip ? source.Clip->Length() / source.Pitch : 0;
}

void SoundItem::RampVolume(float targetVolume, float duration) const {
    Playing* sound = Find();
    // Advance waits for the end of the fade-out, so another ramp must not take its place.
    if (sound && !sound->IsStopping)
        sound->StartRampVolumeRoutine(sound->Copy->Source().Volume, targetVolume, duration);
}

void SoundItem::RampPitch(float targetPitch, float duration) const {
    if (Playing* sound = Find()) sound->StartRampPitchRoutine(sound->Copy->Source().Pitch, targetPitch, duration);
}

void SoundItem::Stop() const { SoundManager::Instance()->StopSound(*this); }
void SoundItem::StopImmediate() const { SoundManager::Instance()->StopSound(*this, true); }

// ---- while it plays --------------------------------------------------------------------------------

float SoundItem::Playing::Distance() const {
    // Without a reference a sound counts as nearest, so TrimInstances drops it after those farther
    // away.
    return Reference ? glm::distance(Copy->Node().Position(), Reference->Position()) : 0;
}

bool SoundItem::Playing::Advance() {
    AudioSource& source = Copy->Source();
    if (Parent) source.Node().SetPosition(Parent->Position());
    VolumeRoutine.Next();
    PitchRoutine.Next();
    // Checked after the routines were stepped, so a finished fade-out ends the sound in the same
    // frame.
    if (!source.IsPlaying() || (IsStopping && VolumeRoutine.IsFinished())) return false;
    // Starts the fade in time to end with the clip; a loop has no such end.
    if (!IsStopping && !Settings.Loop && RemainingTime(source) < Settings.FadeOut) FadeOut();
    return true;
}

void SoundItem::Playing::FadeIn() {
    const AudioSource& source = Copy->Source();
    // Leaves room for the fade-out: with 1 second left, a FadeOut of 0.4 and a FadeIn of 0.8, the
    // sound rises for 0.6. A negative result sets the full volume at once.
    float longest = Settings.Loop ? Settings.FadeIn : RemainingTime(source) - Settings.FadeOut;
    StartRampVolumeRoutine(0, source.Volume, std::min(Settings.FadeIn, longest));
}

void SoundItem::Playing::FadeOut() {
    const AudioSource& source = Copy->Source();
    float longest = Settings.Loop ? Settings.FadeOut : RemainingTime(source);
    // From here on RampVolume is refused and Advance starts no second fade.
    IsStopping = true;
    StartRampVolumeRoutine(source.Volume, 0, std::min(Settings.FadeOut, longest));
}

void SoundItem::Playing::StartRampVolumeRoutine(float start, float end, float duration) {
    // Bound to the source and not to this entry, which moves within the list.
    auto setVolume = [&source = Copy->Source()](float volume) { source.Volume = volume; };
    VolumeRoutine = SimpleAnimationHelper::GetRampRoutine(start, end, duration, setVolume);
    // The first step is taken at once, so a sound that fades in is not left at full volume until
    // the next frame.
    VolumeRoutine.Next();
}

void SoundItem::Playing::StartRampPitchRoutine(float start, float end, float duration) {
    auto setPitch = [&source = Copy->Source()](float pitch) { source.Pitch = pitch; };
    PitchRoutine = SimpleAnimationHelper::GetRampRoutine(start, end, duration, setPitch);
    PitchRoutine.Next();
}
