/*
 * Turns the state of the game's sources into commands for the mixer core, and the core's snapshots
 * back into positions and free voices. Begin picks a voice and Tell queues its command in _unsent;
 * Publish compares sources with what was sent and hands the queue to the core, and Refresh reads
 * back what became of it. The count in _commands joins both directions: a snapshot speaks of a
 * voice only once it has reached that voice's Since. The mutex _decoding guards just the two lists
 * shared with a decoding thread; the other fields are for the game's thread alone.
 */
#include "engine/audio/AudioVoices.h"

#include "engine/audio/VorbisStream.h"
#include "engine/core/ContentCheck.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

constexpr int PrimedFrames = 4096;  // decoded before a stream starts, so that it starts in time

// In the order of MixerCore::Bus, because BusOf casts the index: "SFXUI" at 3 becomes bus 3.
constexpr std::string_view Groups[MixerCore::BusCount] = {"Music", "SFX", "SFXGame", "SFXUI", "Voice"};

MixerCore::Bus BusOf(const std::string& group) {
    auto found = std::ranges::find(Groups, group);
    if (found != std::end(Groups)) return MixerCore::Bus(found - Groups);
    Log::ErrorOnce("the mixer has no group {}", group);
    return MixerCore::SFXGame;
}

const bool isChecked = [] {
    ContentCheck::Register("mixer group",
                           [](const std::string& group) { return std::ranges::count(Groups, group) > 0; });
    return true;
}();

}  // namespace

// ---- voices ----

int AudioVoices::Start(AudioSource& source, std::shared_ptr<AudioClip> clip, int64_t firstFrame, int64_t at) {
    Voice voice;
    voice.Source = &source;
    voice.Clip = std::move(clip);
    voice.Frame = firstFrame;
    voice.At = at;
    return Begin(std::move(voice));
}

// At stays 0, so the sound begins with the first chunk mixed after its command. The pitch is
// frozen here, and its being set also keeps SoundOf from looping the sound.
int AudioVoices::StartOneShot(AudioSource& source, std::shared_ptr<AudioClip> clip, float scale) {
    Voice voice;
    voice.Source = &source;
    voice.Clip = std::move(clip);
    voice.Scale = scale;
    voice.Pitch = source.Pitch;
    return Begin(std::move(voice));
}

int AudioVoices::Begin(Voice&& voice) {
    voice.Priority = voice.Source->Priority;
    Voice* place = FreeVoice(voice.Priority);
    if (!place) return 0;
    // The core may read the old clip through a bare pointer until it obeys the Start sent below.
    // After ten commands that Start is the eleventh, so the entry waits for a snapshot that counts
    // 11; another command sent in between would let go too early.
    if (place->Number) {
        // The new sound takes its voice away; the device's side lets go when it carries that out.
        _retired.push_back({_commands + 1, place->Clip, place->Stream});
        Release(*place);
    }
    if (voice.Clip->IsStreamed()) {
        voice.Stream = std::make_shared<VorbisStream>(voice.Clip, voice.Frame);
        // Filled before it joins _streams, so no other thread fills it at the same time and the
        // lock is not held while decoding.
        voice.Stream->Fill(PrimedFrames);
        std::lock_guard lock(_decoding);
        _streams.push_back(voice.Stream);
    } else
        voice.Clip->Decoded();

    voice.Number = ++_lastNumber;
    if (!voice.Source->Loop) voice.Scale *= ShareBesideItsLike(voice);
    voice.Sent = SoundOf(voice);
    *place = std::move(voice);
    Tell(MixerCore::Command::Start, *place);
    // Older snapshots still describe whoever had this voice before; if they were believed, a free
    // one would release the new sound at once.
    place->Since = _commands;
    return place->Number;
}

// The same sound several times at once would be the loudest of all, and the limiter would hold the music down for it.
// So only the loudest of this frame's begins in full. One that was cut off at once is not heard and takes no share.
float AudioVoices::ShareBesideItsLike(const Voice& voice) const {
    constexpr float Least = 0.25f;
    auto loudness = [](const MixerCore::Sound& sound) { return sound.Left + sound.Right; };
    float loudest = 0;
    for (const MixerCore::Command& command : _unsent)
        if (command.What == MixerCore::Command::Start && command.Clip == voice.Clip.get() && command.At == voice.At &&
            !_voices[size_t(command.Target)].IsStopping)
            loudest = std::max(loudest, loudness(command.How));
    float own = loudness(SoundOf(voice));
    // The first has loudest 0 and keeps its scale. An equally loud second gets 1 - 0.75 * 1 =
    // 0.25, one twice as loud as the loudest so far 0.625. A silent one gets 1, which avoids
    // dividing by zero.
    return own > 0 ? 1 - (1 - Least) * std::min(loudest / own, 1.f) : 1;
}

// An unused one, else the least important that is not more important than the new sound.
AudioVoices::Voice* AudioVoices::FreeVoice(int priority) {
    // Higher numbers are less important, and an equal one may be replaced. With all voices taken
    // at 100 or 200, a new 150 displaces a 200, while a new 250 gets null.
    Voice* least = nullptr;
    for (Voice& voice : _voices) {
        if (!voice.Number) return &voice;
        if (voice.Priority >= priority && (!least || voice.Priority > least->Priority)) least = &voice;
    }
    return least;
}

AudioVoices::Voice* AudioVoices::Find(int number) {
    if (number)
        for (Voice& voice : _voices)
            if (voice.Number == number && !voice.IsStopping) return &voice;
    return nullptr;
}

std::optional<AudioVoices::State> AudioVoices::StateOf(int number) const {
    const Voice* voice = const_cast<AudioVoices*>(this)->Find(number);
    if (!voice) return {};
    return State{voice->Frame, voice->At, voice->HasBegun, voice->IsPaused};
}

bool AudioVoices::IsPlaying(const AudioSource& source) const {
    return std::any_of(_voices.begin(), _voices.end(), [&](const Voice& voice) {
        return voice.Number && voice.Source == &source && !voice.IsPaused && !voice.IsStopping;
    });
}

void AudioVoices::Stop(int number) {
    Voice* voice = Find(number);
    if (!voice) return;
    // The voice keeps its place while the core fades it out; Refresh frees it once a snapshot
    // calls it free. Until then Find passes over it.
    voice->IsStopping = true;
    Tell(MixerCore::Command::Stop, *voice);
}

void AudioVoices::StopAll(const AudioSource& source) {
    for (Voice& voice : _voices)
        if (voice.Source == &source) Stop(voice.Number);
}

void AudioVoices::SetPaused(const AudioSource& source, bool isPaused) {
    for (Voice& voice : _voices) {
        if (!voice.Number || voice.Source != &source || voice.IsPaused == isPaused) continue;
        voice.IsPaused = isPaused;
        Tell(isPaused ? MixerCore::Command::Pause : MixerCore::Command::Resume, voice);
    }
}

void AudioVoices::MoveStart(int number, int64_t at) {
    Voice* voice = Find(number);
    if (!voice || voice->At == at) return;
    voice->At = at;
    Tell(MixerCore::Command::Move, *voice);
}

void AudioVoices::Release(Voice& voice) {
    if (voice.Stream) {
        std::lock_guard lock(_decoding);
        std::erase(_streams, voice.Stream);
    }
    voice = {};
}

MixerCore::Sound AudioVoices::SoundOf(const Voice& voice) {
    const AudioSource& source = *voice.Source;
    float gain = source.Mute ? 0 : source.Volume * voice.Scale, pan = source.Pan;
    AudioListener* listener = source.Placed > 0 ? AudioListener::Current() : nullptr;
    if (listener) {
        Vector2 away = source.Node().Position() - listener->Node().Position();
        float range = std::max(source.MaxDistance - source.MinDistance, 1.f);
        // With MinDistance 2, MaxDistance 10 and 6 away, lost is 0.5; Placed 1 then halves the
        // gain and Placed 0.5 leaves 0.75 of it.
        float lost = std::clamp((glm::length(away) - source.MinDistance) / range, 0.f, 1.f);
        gain *= 1 - lost * source.Placed;
        pan += source.Placed * away.x / std::max(source.MaxDistance, 1.f);
    }
    pan = std::clamp(pan, -1.f, 1.f);
    double speed = std::clamp(voice.Pitch.value_or(source.Pitch), 0.f, float(MixerCore::MostSpeed));
    // Clamped again after the rate conversion, since the core's buffer has room for MostSpeed clip
    // frames per output frame. A 44100 Hz clip at pitch 1 gives 0.91875.
    speed = std::min(speed * voice.Clip->Rate() / MixerCore::Rate, double(MixerCore::MostSpeed));
    // One such number would silence all sounds, by way of their sum.
    if (!std::isfinite(gain + pan + speed)) {
        Log::WarningOnce("{}: a volume, pitch or place that is not finite", source.Node().Name());
        gain = pan = 0, speed = 1;
    }

    MixerCore::Sound sound;
    sound.Left = gain * std::min(1.f, 1 - pan);
    sound.Right = gain * std::min(1.f, 1 + pan);
    sound.Step = uint64_t(speed * 0x1p32);
    sound.Output = BusOf(source.Group);
    sound.Loop = source.Loop && !voice.Pitch;
    return sound;
}

// ---- messages ----

void AudioVoices::Send(const MixerCore::Command& command) {
    _unsent.push_back(command);
    // Counted here and in the core's Obey alike; a command that reached the core another way would
    // put Since out of step.
    ++_commands;
}

void AudioVoices::Tell(MixerCore::Command::Kind what, const Voice& voice) {
    MixerCore::Command command{what, int(&voice - _voices.data())};
    command.Clip = voice.Clip.get();
    command.Stream = voice.Stream.get();
    command.Frame = voice.Frame;
    command.At = voice.At;
    command.How = voice.Sent;
    Send(command);
}

void AudioVoices::Publish() {
    for (Voice& voice : _voices) {
        if (!voice.Number || voice.IsStopping) continue;
        if (!voice.Source) {
            Stop(voice.Number);
            continue;
        }
        MixerCore::Sound sound = SoundOf(voice);
        if (sound == voice.Sent) continue;
        voice.Sent = sound;
        Tell(MixerCore::Command::Change, voice);
    }
    // A full queue ends the loop and the rest waits, in order, for the next Publish: of 5000
    // commands an empty queue takes 4096.
    size_t sent = 0;
    while (sent < _unsent.size() && _core.Send(_unsent[sent])) ++sent;
    _unsent.erase(_unsent.begin(), _unsent.begin() + long(sent));
    _core.Publish();
}

void AudioVoices::Refresh() {
    const MixerCore::Snapshot& snapshot = _core.Newest();
    _clock = snapshot.Clock;
    for (size_t i = 0; i < _voices.size(); ++i) {
        Voice& voice = _voices[i];
        const auto& state = snapshot.Voices[i];
        if (!voice.Number || snapshot.Commands < voice.Since) continue;
        if (state.IsFree) {
            Release(voice);
            continue;
        }
        voice.HasBegun = state.HasBegun;
        // The core counts on through loops: frame 250 of a clip of 100 is 50 here.
        voice.Frame = state.Frame % voice.Clip->Samples();
    }
    std::erase_if(_retired, [&](const Retired& retired) { return snapshot.Commands >= retired.Since; });
}

// ---- decoding ----

bool AudioVoices::FillStreams() {
    thread_local std::vector<std::shared_ptr<VorbisStream>> streams;  // kept for its memory
    {
        // Copied so that decoding goes on without the lock and Release need not wait for it. The
        // clear() below gives up the copies, or ended streams would live on in them.
        std::lock_guard lock(_decoding);
        streams = _streams;
    }
    bool wasBusy = false;
    for (auto& stream : streams) wasBusy |= stream->Fill(PrimedFrames);
    streams.clear();
    return wasBusy;
}

void AudioVoices::DecodeSoon(std::shared_ptr<AudioClip> clip) {
    std::lock_guard lock(_decoding);
    _undecoded.push_back(std::move(clip));
}

bool AudioVoices::DecodeNext() {
    std::shared_ptr<AudioClip> clip;
    {
        std::lock_guard lock(_decoding);
        if (_undecoded.empty()) return false;
        clip = std::move(_undecoded.back());
        _undecoded.pop_back();
    }
    clip->Decoded();
    return true;
}

}  // namespace engine
