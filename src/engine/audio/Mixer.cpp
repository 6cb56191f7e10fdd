/*
 * Owns the one core with its voices and decides what drives it. With an SDL device the callback
 * renders on the device's thread and a second thread decodes; without one, MixIntoTheVoid renders
 * at the end of a frame as much as the time passed asks for, and Render itself fills the streams.
 * The loop refreshes positions in its Input phase and publishes commands in Draw. Volumes and
 * blends join the same list of commands as the voices, so they take effect in order with them.
 */
#include "engine/audio/Mixer.h"

#include <condition_variable>
#include <thread>

#include <SDL.h>
#include <dlfcn.h>

#include "engine/audio/AudioVoices.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"

namespace engine {

namespace {

constexpr int DeviceFrames = 1024;  // with half of them, music has holes on PulseAudio
constexpr float Silence = -80;
constexpr std::string_view Parameters[MixerCore::BusCount] = {"MusicVolume", "SFXVolume", "SFXGameVolume",
                                                              "SFXUIVolume", "VoiceVolume"};

struct Sound {
    MixerCore Core;
    AudioVoices Voices{Core};
    // 0 dB agrees with the core's initial gain of 1, so nothing has to be sent at first.
    float Decibels[MixerCore::BusCount] = {};
    SDL_AudioDeviceID Device = 0;
    std::jthread Decoder;  // only beside a device
    int64_t Unmixed = 0;   // without one: nanoseconds times the sample rate
    std::vector<float> Void;
};
// Never destroyed: sources may end after it.
Sound& All() {
    static Sound& sound = *new Sound;
    return sound;
}

void Decode(std::stop_token stop) {
    // The lock guards nothing; the wait demands one. The condition is constantly false, so the
    // wait ends after 10 ms, or at once when a stop is requested.
    std::mutex lock;
    std::condition_variable_any bell;
    std::unique_lock waiting(lock);
    while (!stop.stop_requested()) {
        bool wasBusy = All().Voices.FillStreams();
        wasBusy |= All().Voices.DecodeNext();
        if (!wasBusy) bell.wait_for(waiting, stop, std::chrono::milliseconds(10), [] { return false; });
    }
}

// What the device would have taken in this frame.
void MixIntoTheVoid() {
    Sound& sound = All();
    if (sound.Device) return;
    // Remainders are carried over so that the clock does not fall behind: 16,666,666 ns give 799
    // frames and leave 999,968,000 for the next time.
    sound.Unmixed += int64_t(double(Time::RealDelta()) * 1e9) * MixerCore::Rate;
    sound.Void.resize(size_t(sound.Unmixed / 1'000'000'000) * 2);
    sound.Unmixed %= 1'000'000'000;
    Mixer::Render(sound.Void);
}

SDL_AudioDeviceID AskForDevice() {
    SDL_AudioSpec wanted{};
    wanted.freq = MixerCore::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = DeviceFrames;
    // Goes straight to the core, since Mixer::Render would touch the voices from the device's
    // thread. A request for 1024 frames comes as 8192 bytes, which are 2048 floats.
    wanted.callback = [](void* core, Uint8* bytes, int length) {
        static_cast<MixerCore*>(core)->Render({reinterpret_cast<float*>(bytes), size_t(length) / sizeof(float)});
    };
    wanted.userdata = &All().Core;
    return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
}

// One that was pulled out goes on taking the sound, unheard, until another answers. Not every system tells of that.
void ReplaceLostDevice() {
    constexpr double Pause = 2;  // seconds; asking may take half a frame
    static double next = 0;
    Sound& sound = All();
    bool isLost = sound.Device && SDL_GetAudioDeviceStatus(sound.Device) == SDL_AUDIO_STOPPED;
    if (!isLost || Time::RealNow() < next) return;
    next = Time::RealNow() + Pause;
    SDL_AudioDeviceID found = AskForDevice();
    if (!found) return;
    // The old device is closed before the new one starts, so that two callbacks do not render the
    // same core at once. SDL opens a device paused, hence the call that follows.
    SDL_CloseAudioDevice(std::exchange(sound.Device, found));
    SDL_PauseAudioDevice(found, 0);
}

const bool isJoined = [] {
    Resources::Register(typeid(AudioClip), {"", {".ogg"}, [](const std::string& file, std::string_view) {
                                                std::shared_ptr<AudioClip> clip =
                                                    AudioClip::FromVorbis(Files::Read(file).value_or(""));
                                                // Only the decoding thread empties that list, and it
                                                // runs beside a device. Without one, Begin decodes
                                                // the clip when it is played.
                                                if (!clip->IsStreamed() && All().Device) All().Voices.DecodeSoon(clip);
                                                return clip;
                                            }});
    Loop::Join(Loop::Phase::Input, -1000, [] { All().Voices.Refresh(); });
    Loop::Join(Loop::Phase::Draw, -1000, [] { All().Voices.Publish(); });  // drawing may wait for the screen
    Loop::Join(Loop::Phase::End, 0, MixIntoTheVoid);
    Loop::Join(Loop::Phase::End, 0, ReplaceLostDevice);
    Loop::Join(Loop::Phase::Shutdown, 0, Mixer::CloseDevice);
    return true;
}();

}  // namespace

AudioVoices& AudioVoices::Current() { return All().Voices; }

// ---- parameters ----

static int BusOfParameter(std::string_view name) {
    auto found = std::find(std::begin(Parameters), std::end(Parameters), name);
    if (found == std::end(Parameters)) Log::ErrorOnce("the mixer has no parameter {}", name);
    return found == std::end(Parameters) ? -1 : int(found - std::begin(Parameters));
}

float Mixer::Parameter(std::string_view name) {
    int bus = BusOfParameter(name);
    return bus < 0 ? 0 : All().Decibels[bus];
}

void Mixer::SetParameter(std::string_view name, float decibels) {
    int bus = BusOfParameter(name);
    if (bus < 0 || All().Decibels[bus] == decibels) return;
    All().Decibels[bus] = decibels;
    MixerCore::Command command{MixerCore::Command::BusGain, bus};
    // -20 dB gives a factor of 0.1; at -80 and below it is exactly 0 rather than 0.0001.
    command.Value = decibels > Silence ? std::pow(10.f, decibels / 20) : 0;
    All().Voices.Send(command);
}

void Mixer::BlendTo(Snapshot snapshot, float seconds) {
    // The number becomes the core's goal for _pause, so Default has to be 0 and Pause 1.
    MixerCore::Command command{MixerCore::Command::Blend, int(snapshot)};
    command.Value = seconds;
    All().Voices.Send(command);
}

double Mixer::Clock() { return double(All().Voices.Clock()) / MixerCore::Rate; }
int Mixer::SampleRate() { return MixerCore::Rate; }

// ---- device ----

// Without a device the system's sound library prints a page of its own, which tells a player nothing.
static void SayNothing(const char*, int, const char*, int, const char*, ...) {}
static void SilenceAlsa() {
    using SetHandler = int (*)(decltype(&SayNothing));
    // Looked up at run time, so the program needs no link to ALSA and goes on when the symbol is
    // missing.
    if (auto set = reinterpret_cast<SetHandler>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"))) set(SayNothing);
}

bool Mixer::OpenDevice() {
    Sound& sound = All();
    if (sound.Device) return true;
    SilenceAlsa();
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) sound.Device = AskForDevice();
    if (!sound.Device) {
        Log::Warning("The game goes on without sound: {}", SDL_GetError());
        return false;
    }
    sound.Decoder = std::jthread(Decode);
    SDL_PauseAudioDevice(sound.Device, 0);
    return true;
}

void Mixer::CloseDevice() {
    Sound& sound = All();
    if (!sound.Device) return;
    SDL_CloseAudioDevice(std::exchange(sound.Device, 0));
    // Assigning an empty thread asks the old one to stop and joins it. The device is closed first,
    // so streams are kept filled as long as it reads them.
    sound.Decoder = {};
}

void Mixer::SetSuspended(bool suspended) {
    if (All().Device) SDL_PauseAudioDevice(All().Device, suspended);
}

void Mixer::Render(std::span<float> interleaved) {
    Sound& sound = All();
    sound.Voices.Publish();
    while (!interleaved.empty()) {
        // Short pieces, so that streams keep up.
        std::span<float> piece = interleaved.first(std::min<size_t>(interleaved.size(), 8192));
        // Repeats until the streams have nothing left to decode, as the core itself does not wait
        // for them.
        while (sound.Voices.FillStreams()) {
        }
        sound.Core.Render(piece);
        interleaved = interleaved.subspan(piece.size());
    }
    sound.Voices.Refresh();
}

}  // namespace engine
