/*
 * Keeps the music in three places: the piece that plays, the loop queued behind its intro, and the
 * sources that fade out. PlayMusics moves tracks between them, and OnFrame then steps the volumes,
 * hands over to the queued loop and applies the mixer ramps. A streamed clip is read when its
 * piece is chosen and dropped once its source is in none of the three places. OnWake has to
 * collect the tracks before a name can be found.
 */
#include "presentation/audio/MusicManager.h"

#include "engine/audio/Mixer.h"
#include "engine/core/ContentCheck.h"
#include "foundation/AudioSourceExtensions.h"

COMPONENT(MusicManager, Component, Volume, FadeTime, ChannelId, Muted, SetMuted, StopMusic)

static void CheckScores() {
    SceneObject* music = Scenes::Template("music");
    if (!music) return;
    for (AudioSource* source : music->GetAllInChildren<AudioSource>(Inactive::Include))
        if (!source->Clip && !Resources::Exists(typeid(AudioClip), "music/" + source->Node().Name()))
            ContentProblem::Report({"templates/music.json", source->Node().Name(), "this music has no score"});
}
static const bool areScoresChecked = (ContentCheck::Add(CheckScores), true);

MusicManager* MusicManager::Instance() {
    if (MusicManager* manager = Singleton::Instance()) return manager;
    // Made inside a local static, so the warning comes once; it is not deleted, so a caller may
    // keep the pointer.
    static MusicManager& silent = []() -> MusicManager& {
        Log::Warning("There is no MusicManager: the scene lacks the template \"music\" and stays silent.");
        return *new MusicManager;
    }();
    return &silent;
}

void MusicManager::OnWake() {
    Singleton::OnWake();
    // The volume is noted before a fade changes it, because Target scales it by Volume: 0.8 in the
    // scene and a Volume of 0.5 give 0.4.
    for (AudioSource* source : Node().GetAllInChildren<AudioSource>())
        _tracks[source->Node().Name()] = {source, source->Volume};
}

void MusicManager::OnStart() {
    VolumeChannels::Initialize();
    UpdateMusic();
}

void MusicManager::OnAppPaused(bool isPaused) {
    DeviceMusicPlaying = IsDeviceMusicPlaying();
    if (!isPaused) UpdateMusic();
}

// ---- files -----------------------------------------------------------------------------------------

// Not by Resources::Load, which would keep every piece that was ever heard.
void MusicManager::Load(AudioSource& source) {
    // A clip that is already there stays and does not enter _loaded, so UnloadSilent leaves the
    // scene's own clips alone.
    if (source.Clip) return;
    try {
        source.Clip = AudioClip::FromVorbis(Resources::ReadFile("music/" + source.Node().Name() + ".ogg"));
        // A short one stays: it is decoded whole, and doing that anew would hold up the frame in which a screen opens.
        if (source.Clip->IsStreamed()) _loaded.push_back(&source);
    } catch (const std::exception& error) {
        Log::Warning("The music {} stays silent: {}", source.Node().Name(), error.what());
    }
}

// StepFades only takes a silent source off _fadingOut; if its clip is streamed, it is stopped and
// emptied here in the next frame.
void MusicManager::UnloadSilent() {
    std::erase_if(_loaded, [&](const Ref<AudioSource>& source) {
        if (source == _playing.Source || source == _queued.Source || std::ranges::count(_fadingOut, source))
            return false;
        source->Stop();
        source->Clip = nullptr;
        return true;
    });
}

// ---- choosing --------------------------------------------------------------------------------------

void MusicManager::PlayMusic(std::string_view name, float fadeTime) {
    std::string intro = std::string(name) + "_Intro";
    if (_tracks.contains(intro))
        PlayMusics(intro, name, fadeTime);
    else
        PlayMusics(name, {}, fadeTime);
}

void MusicManager::PlayMusics(std::string_view intro, std::string_view loop, float fadeTime) {
    // A loop given without an intro becomes the first piece.
    if (intro.empty()) std::swap(intro, loop);
    const Track* first = _tracks.Find(intro);
    if (!first) {
        // A manager without tracks logs nothing, since every name would miss there.
        if (!_tracks.empty()) Log::Info("Music '{}' not found.", intro);
        return UpdateMusic();
    }
    const Track* second = _tracks.Find(loop);
    // The second test keeps an intro from starting over when its loop is already playing.
    if (first->Source == _playing.Source || (second && second->Source == _playing.Source)) return;

    if (_playing.Source) _fadingOut.push_back(_playing.Source);
    // The queued loop has not taken over yet, so it is stopped outright instead of faded.
    if (_queued.Source) _queued.Source->Stop();
    _playing = *first;
    _queued = second ? *second : Track();
    _currentFadeTime = fadeTime;
    // With nothing to fade out, the piece starts at its full volume; otherwise it starts at 0 and
    // StepFades lifts it.
    _playing.Source->Volume = _fadingOut.empty() ? Target(_playing) : 0;
    for (const Track& track : {_playing, _queued}) {
        if (!track.Source) continue;
        // A piece chosen again during its own fade-out has to leave the list, or StepFades would
        // lower and raise it in the same frame.
        std::erase(_fadingOut, track.Source);
        Load(*track.Source);
    }
    // If the intro's file could not be read, it has no length from which to time the loop.
    if (second && _playing.Source->Clip) {
        // A moment from now, so that both are told in time.
        double start = Mixer::Clock() + 0.1;
        // No louder than the intro, so that a handover in the middle of a fade makes no jump.
        _queued.Source->Volume = std::min(_playing.Source->Volume, Target(_queued));
        _playing.Source->PlayAt(start);
        // Pitch shortens the intro: 6 seconds at a pitch of 1.5 end 4 seconds after the start.
        _queued.Source->PlayAt(start + double(_playing.Source->Clip->Length() / _playing.Source->Pitch));
    } else
        _playing.Source->Play();
    // Pauses the new piece at once if the channel is muted or the device's own music plays.
    UpdateMusic();
}

void MusicManager::StopMusic(bool instant) {
    // OnFrame skips the fades while paused, so the sources moved below would otherwise stay in the
    // list.
    _paused = false;
    // Emptying both places also lets the same piece be started again, which PlayMusics would
    // refuse while it is in _playing. The fade takes the time given with the last PlayMusics.
    for (Track* track : {&_playing, &_queued})
        if (track->Source) _fadingOut.push_back(std::exchange(*track, {}).Source);
    if (!instant) return;
    for (const Ref<AudioSource>& source : _fadingOut) source->Stop();
    _fadingOut.clear();
}

// ---- pause -----------------------------------------------------------------------------------------

void MusicManager::SetMuted(bool isMuted) {
    VolumeChannels::SetIsMuted(ChannelId, isMuted);
    UpdateMusic();
}

void MusicManager::UpdateMusic() {
    // The override helps only against the device's music; a muted channel pauses in either case.
    if (Muted() || (DeviceMusicPlaying && !ManualMusicMuteOverride))
        PauseMusic();
    else
        ResumeMusic();
}

void MusicManager::PauseMusic() {
    _paused = true;
    for (const Ref<AudioSource>& source : _fadingOut) source->Pause();
    for (const Track& track : {_playing, _queued})
        if (track.Source) track.Source->Pause();
}

void MusicManager::ResumeMusic() {
    _paused = false;
    for (const Ref<AudioSource>& source : _fadingOut) source->Resume();
    if (_playing.Source) _playing.Source->Resume();
    if (!_queued.Source) return;
    // The start told before a pause no longer fits the end of the intro, so it is reckoned anew
    // before the loop resumes.
    ScheduleQueued();
    _queued.Source->Resume();
}

// ---- each frame ------------------------------------------------------------------------------------

void MusicManager::OnFrame() {
    // The volume ramp and the unloading go on during a pause; the rest waits. StepQueue in
    // particular takes an intro that does not play for one that has ended.
    _volumeRoutine.Next();
    UnloadSilent();
    if (_paused) return;
    StepFades();
    StepQueue();
    StepMixer();
}

void MusicManager::StepFades() {
    // The part of a fade that falls into this frame: 0.02 seconds of a 0.5 second fade are 0.04.
    // What fades out loses that part of full volume, so a source at 0.4 is silent after 10 frames.
    // What fades in gains that part of its own target and needs all 25.
    float share = _currentFadeTime > 0 ? Time::RealDelta() / _currentFadeTime : 1;
    std::erase_if(_fadingOut, [&](const Ref<AudioSource>& source) {
        source->Volume = std::max(source->Volume - share, 0.f);
        return source->Volume == 0;
    });
    // The upper bound also makes a lowered Volume take effect at once, while a raised one is
    // approached by the fade.
    for (const Track& track : {_playing, _queued})
        if (track.Source) track.Source->Volume = std::min(track.Source->Volume + Target(track) * share, Target(track));
}

// The queued music takes over to the sample where its intro ends, whatever pauses there were.
void MusicManager::StepQueue() {
    if (!_queued.Source) return;
    // The start is told anew in each frame while the intro plays. After that the loop moves to
    // _playing, and the intro's source is free to be unloaded.
    if (_playing.Source->IsPlaying())
        ScheduleQueued();
    else
        _playing = std::exchange(_queued, {});
}

void MusicManager::ScheduleQueued() {
    if (_playing.Source->IsPlaying()) _queued.Source->PlayAt(Mixer::Clock() + double(RemainingTime(*_playing.Source)));
}

void MusicManager::RampVolume(float endVolume, float time) {
    // Starts from the present value and replaces a ramp that is still running.
    _volumeRoutine = Ramp{Volume, endVolume, time}.Run([this](float volume) { Volume = volume; });
}

// ---- the mixer's parameters ------------------------------------------------------------------------

float MusicManager::GetMixerValue(std::string_view parameter) const { return Mixer::Parameter(parameter); }
void MusicManager::SetMixerValue(std::string_view parameter, float value) { Mixer::SetParameter(parameter, value); }

std::shared_ptr<MusicManager::RampValueSource> MusicManager::RampMixerValue(const std::string& parameter,
                                                                            const Ramp& ramp) {
    // Noted only at the first ramp: later the parameter may already be led away from its usual
    // value.
    if (!_mixerRoutines.contains(parameter)) _mixerRoutines[parameter].InitialValue = Mixer::Parameter(parameter);
    auto source = std::make_shared<RampValueSource>();
    // The routine lives inside the object it writes to, so the plain pointer holds as long as it
    // runs. A shared pointer here would make the object keep itself alive.
    source->Routine = ramp.Run([value = &source->Value](float factor) { *value = factor; });
    _mixerRoutines[parameter].Routines.push_back(source);
    return source;
}

void MusicManager::StepMixer() {
    for (auto& [parameter, routine] : _mixerRoutines) {
        // Without ramps the parameter is left alone, so a value from SetMixerValue stays.
        if (routine.Routines.empty()) continue;
        float factor = 1;
        std::erase_if(routine.Routines, [&](const auto& source) {
            // Next writes the new Value, so it has to come before the multiplication. A ramp that
            // ends counts one last time, and if it was the last one, the parameter keeps that
            // result until it is reset. A usual value of 0.8 with two ramps at 0.5 gives 0.2.
            bool hasEnded = !source->Routine.Next();
            factor *= source->Value;
            return hasEnded;
        });
        Mixer::SetParameter(parameter, routine.InitialValue * factor);
    }
}

void MusicManager::ResetMixerValue(const std::string& parameter) {
    MixerRoutine* routine = _mixerRoutines.Find(parameter);
    if (!routine) return;
    // Ramps still held by a caller lose their effect, as nothing steps them any more.
    routine->Routines.clear();
    Mixer::SetParameter(parameter, routine->InitialValue);
}
void MusicManager::ResetMixerValues() {
    // A reset empties the list of ramps but removes no entry, so the map can be walked meanwhile.
    for (auto& [parameter, routine] : _mixerRoutines) ResetMixerValue(parameter);
}
