#include "presentation/audio/SoundManager.h"

#include <ranges>

#include "engine/core/ContentCheck.h"
#include "foundation/AudioSourceExtensions.h"
#include "presentation/audio/SavedVolumes.h"

COMPONENT(SoundManager, Component, ChannelId, Muted, SetMuted, StopAllSounds)

static const bool isChecked = [] {
    ContentCheck::Register("sound", [](const std::string& path) {
        SceneObject* sounds = Scenes::Template("sounds");
        return sounds && sounds->Find(path);
    });
    return true;
}();

SoundManager* SoundManager::Instance() {
    if (SoundManager* manager = Singleton::Instance()) return manager;
    static SoundManager& silent = []() -> SoundManager& {
        Log::Warning("There is no SoundManager: the scene lacks the template \"sounds\" and stays silent.");
        return *new SoundManager;
    }();
    return &silent;
}

static std::string PathBelow(const SceneObject& manager, const SceneObject& object) {
    std::string path = object.Name();
    for (SceneObject* above = object.Parent(); above != &manager; above = above->Parent())
        path = above->Name() + "/" + path;
    return path;
}

void SoundManager::OnWake() {
    Singleton::OnWake();
    for (AudioContainer* container : Node().GetAllInChildren<AudioContainer>()) {
        std::string path = PathBelow(Node(), container->Node());
        if (container->Choices.empty())
            if (auto clip = Resources::Load<AudioClip>("sounds/" + path)) container->Choices = {clip};
        _sounds[path].Container = container;
    }
}

void SoundManager::OnStart() {
    SavedVolumes::Current().Restore();
    VolumeChannels::Initialize();
}

AudioContainer* SoundManager::GetSound(std::string_view path) {
    Sound* sound = _sounds.Find(path);
    if (!sound) {
        if (!_sounds.empty()) Log::Error("Sound with name {} was not found.", path);
        return nullptr;
    }
    sound->Container->SetAudioClip();
    return sound->Container;
}

bool SoundManager::IsPlaying(std::string_view path) const {
    const Sound* sound = _sounds.Find(path);
    return sound && sound->Container->IsPlaying();
}

// ---- by path ---------------------------------------------------------------------------------------

void SoundManager::PlaySound(std::string_view path, float volumeScale, bool stackable) {
    AudioContainer* container = path.empty() ? nullptr : GetSound(path);
    if (!container) return;
    if (stackable)
        container->PlayOneShot(volumeScale);
    else
        container->Play();
}

void SoundManager::MaybePlaySound(std::string_view path, float odds) {
    if (!IsPlaying(path) && odds >= Random::Value()) PlaySound(path);
}

void SoundManager::PlaySoundWithDelay(std::string_view path, int frameCount, float volumeScale, bool stackable) {
    if (frameCount <= 0)
        PlaySound(path, volumeScale, stackable);
    else if (IsOn())
        StartTask(PlayLater(std::string(path), frameCount, volumeScale, stackable));
}

Task SoundManager::PlayLater(std::string path, int frameCount, float volumeScale, bool stackable) {
    while (frameCount-- > 0) co_await NextFrame();
    PlaySound(path, volumeScale, stackable);
}

void SoundManager::StopSound(std::string_view path) {
    if (AudioContainer* container = GetSound(path)) container->Stop();
}

void SoundManager::PlaySoundLoop(std::string_view path) {
    AudioContainer* container = GetSound(path);
    if (!container || ++_sounds.at(path).LoopCount > 1) return;
    container->Source().Loop = true;
    container->Play();
}

void SoundManager::StopSoundLoop(std::string_view path) {
    AudioContainer* container = GetSound(path);
    if (!container) return;
    int& count = _sounds.at(path).LoopCount;
    count = std::max(count - 1, 0);
    if (count > 0) return;
    container->Stop();
    container->Source().Loop = false;
}

void SoundManager::StopAllSoundLoops() {
    for (auto& [path, sound] : _sounds) {
        if (sound.LoopCount == 0) continue;
        sound.LoopCount = 1;
        StopSoundLoop(path);
    }
}

// ---- one by one ------------------------------------------------------------------------------------

SoundItem SoundManager::PlaySound(const SoundSettings& settings, SceneObject* reference) {
    return Start(settings, false, {}, nullptr, reference);
}
SoundItem SoundManager::PlaySound(Vector2 position, const SoundSettings& settings, SceneObject* reference) {
    return Start(settings, true, position, nullptr, reference);
}
SoundItem SoundManager::PlaySound(SceneObject& parent, const SoundSettings& settings, SceneObject* reference) {
    return Start(settings, true, parent.Position(), &parent, reference);
}

AudioContainer* SoundManager::TakeCopy(std::string_view path) {
    AudioContainer* original = GetSound(path);
    if (!original || !original->Source().Clip) return nullptr;
    std::vector<Ref<AudioContainer>>& spare = _sounds.at(path).Spare;
    AudioContainer* copy;
    if (spare.empty())
        copy = Clone(original, &Node());
    else {
        copy = spare.back();
        spare.pop_back();
    }
    copy->Node().SetActive(true);
    Copy(copy->Source(), original->Source());
    return copy;
}

SoundItem SoundManager::Start(const SoundSettings& settings, bool isPlaced, Vector2 position, SceneObject* parent,
                              SceneObject* reference) {
    SoundItem item;
    AudioContainer* copy = TakeCopy(settings.Name);
    if (!copy) return item;

    copy->Node().SetPosition(position);
    AudioSource& source = copy->Source();
    source.Placed = isPlaced;
    source.Loop = settings.Loop;
    source.Volume *= settings.VolumeScale;
    source.Pitch *= settings.PitchScale;
    source.SetPlayTime(settings.Time);
    copy->Play();

    item._number = ++_lastNumber;
    Sound* kind = _sounds.Find(settings.Name);
    Playing& sound =
        _playing.emplace_back(Playing{item._number, kind, settings.Loop, settings.FadeOut, copy, parent, reference});
    if (settings.FadeIn > 0) {
        float longest = settings.Loop ? settings.FadeIn : RemainingTime(source) - settings.FadeOut;
        sound.Fade = Ramp{0, source.Volume, std::min(settings.FadeIn, longest)}.Run(
            [&source](float volume) { source.Volume = volume; });
        sound.Fade.Next();
    }
    TrimInstances(kind, settings.MaxInstances);
    return item;
}

float SoundManager::Playing::Distance() const {
    return Reference ? glm::distance(Copy->Node().Position(), Reference->Position()) : 0;
}

void SoundManager::TrimInstances(const Sound* kind, int mostInstances) {
    auto same = _playing | std::views::filter([&](const Playing& sound) { return sound.Of == kind; });
    while (mostInstances > 0 && std::ranges::distance(same) > mostInstances)
        End(size_t(std::ranges::max_element(same, {}, &Playing::Distance).base() - _playing.begin()));
}

void SoundManager::OnFrame() {
    for (size_t i = _playing.size(); i-- > 0;)
        if (!Advance(_playing[i])) End(i);
}

bool SoundManager::Advance(Playing& sound) {
    AudioSource& source = sound.Copy->Source();
    if (sound.Parent) source.Node().SetPosition(sound.Parent->Position());
    sound.Fade.Next();
    if (!source.IsPlaying() || (sound.IsStopping && sound.Fade.IsFinished())) return false;
    if (!sound.IsStopping && !sound.IsLoop && RemainingTime(source) < sound.FadeOut) FadeOut(sound);
    return true;
}

void SoundManager::FadeOut(Playing& sound) {
    AudioSource& source = sound.Copy->Source();
    float longest = sound.IsLoop ? sound.FadeOut : RemainingTime(source);
    sound.IsStopping = true;
    sound.Fade = Ramp{source.Volume, 0, std::min(sound.FadeOut, longest)}.Run(
        [&source](float volume) { source.Volume = volume; });
    sound.Fade.Next();
}

void SoundManager::End(size_t index) {
    Playing& sound = _playing[index];
    sound.Copy->Node().SetActive(false);
    sound.Of->Spare.push_back(sound.Copy);
    _playing.erase(_playing.begin() + long(index));
}

bool SoundManager::IsPlaying(SoundItem item) const {
    return std::ranges::find(_playing, item._number, &Playing::Number) != _playing.end();
}
bool SoundItem::IsPlaying() const { return SoundManager::Instance()->IsPlaying(*this); }

void SoundManager::StopSound(SoundItem item, bool immediate) {
    auto sound = std::ranges::find(_playing, item._number, &Playing::Number);
    if (sound == _playing.end()) return;
    if (immediate || sound->FadeOut <= 0)
        End(size_t(sound - _playing.begin()));
    else if (!sound->IsStopping)
        FadeOut(*sound);
}

void SoundManager::StopAllSounds() {
    for (auto& [path, sound] : _sounds) sound.Container->Stop();
    while (!_playing.empty()) End(_playing.size() - 1);
}
