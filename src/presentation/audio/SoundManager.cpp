/*
 * Plays sounds in two ways. By path, the scene's own container plays, shared by all who name it;
 * by settings, a clone of it plays, and the caller gets a SoundItem with its number. Both ways
 * fetch the container through GetSound, which sees to its clip. OnFrame advances the clones, and
 * RecycleSound returns each ended one to the spare ones of its sound for the next use. OnWake has
 * to index the containers by path before any of this finds a sound.
 */
#include "presentation/audio/SoundManager.h"

#include "engine/core/ContentCheck.h"
#include "foundation/AudioSourceExtensions.h"
#include "foundation/EngineExtensions.h"
#include "presentation/audio/SavedVolumes.h"
#include "presentation/audio/SoundItemPlaying.h"

COMPONENT(SoundManager, Component, ChannelId, Muted, SetMuted, StopAllSounds)

static const bool isChecked = [] {
    ContentCheck::Register("sound", [](const std::string& path) {
        // A path in the content is valid if the template has an object there; without the template
        // none is.
        SceneObject* sounds = Scenes::Template("sounds");
        return sounds && sounds->Find(path);
    });
    return true;
}();

// Defined here because the list of Playing needs the whole type, which the manager's header cannot
// have: the type's own header includes it.
SoundManager::SoundManager() = default;
SoundManager::~SoundManager() = default;

SoundManager* SoundManager::Instance() {
    if (SoundManager* manager = Singleton::Instance()) return manager;
    [[maybe_unused]] static const bool isTold = [] {
        Log::Warning("There is no SoundManager: the scene lacks the template \"sounds\" and stays silent.");
        return true;
    }();
    return &Silent();
}

SoundManager& SoundManager::Silent() {
    // Not deleted, so a pointer from Instance may be kept.
    static SoundManager& silent = *new SoundManager;
    return silent;
}

static std::string PathBelow(const SceneObject& manager, const SceneObject& object) {
    std::string path = object.Name();
    // Built from the object upward: "click" below "ui" below the manager gives "ui/click". The
    // object has to lie below the manager, since the walk ends only there.
    for (SceneObject* above = object.Parent(); above != &manager; above = above->Parent())
        path = above->Name() + "/" + path;
    return path;
}

static void LoadClip(AudioContainer& container, std::string_view path) {
    // HasClip is virtual, so a random container with clips of its own is left as it is.
    if (!container.HasClip()) container.SetDefaultClip(Resources::Load<AudioClip>(fmt::format("sounds/{}", path)));
}

static void CheckRecipes() {
    SceneObject* sounds = Scenes::Template("sounds");
    if (!sounds) return;
    // Inactive containers are checked too, as they may be switched on later.
    for (AudioContainer* container : sounds->GetAllInChildren<AudioContainer>(Inactive::Include)) {
        std::string path = PathBelow(*sounds, container->Node());
        if (!container->HasClip() && !Resources::Exists(typeid(AudioClip), "sounds/" + path))
            ContentProblem::Report({"templates/sounds.json", path, "this sound has no recipe, and no voice says it"});
    }
}
static const bool areRecipesChecked = (ContentCheck::Add(CheckRecipes), true);

void SoundManager::OnWake() {
    Singleton::OnWake();
    for (AudioContainer* container : Node().GetAllInChildren<AudioContainer>()) {
        std::string path = PathBelow(Node(), container->Node());
        // A rare sound stays without its clip until GetSound asks for it.
        if (!container->IsRare) LoadClip(*container, path);
        // Two containers with the same path share one entry, and the later one takes it.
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
        // A manager without sounds, such as the silent one, reports no missing names.
        if (!_sounds.empty()) Log::Error("Sound with name {} was not found.", path);
        return nullptr;
    }
    if (sound->Container->IsRare) LoadClip(*sound->Container, path);
    // A random container draws a clip into its source here, so the callers can test the source's
    // clip for either kind.
    sound->Container->SetAudioClip();
    return sound->Container;
}

bool SoundManager::IsPlaying(std::string_view path) const {
    // Looks only at the scene's own container; clones started by settings do not count.
    const Sound* sound = _sounds.Find(path);
    return sound && sound->Container->IsPlaying();
}

// ---- by path ---------------------------------------------------------------------------------------

void SoundManager::PlaySound(std::string_view path, float volumeScale, bool stackable) {
    AudioContainer* container = path.empty() ? nullptr : GetSound(path);
    if (!container || !container->Source().Clip) return;
    // A stackable sound is laid over what still plays, at volumeScale. Any other starts again from
    // the beginning at the source's own volume.
    if (stackable)
        container->PlayOneShot(container->Source().Clip, volumeScale);
    else
        container->Play();
}

void SoundManager::MaybePlaySound(std::string_view path, float odds) {
    // A sound that still plays is not started over. If 0.3 is drawn, odds of 0.5 play it and odds
    // of 0.2 do not.
    if (!IsPlaying(path) && odds >= Random::Value()) PlaySound(path);
}

void SoundManager::PlaySoundWithDelay(std::string_view path, int frameCount, float volumeScale, bool stackable) {
    if (frameCount <= 0)
        PlaySound(path, volumeScale, stackable);
    else if (IsOn())
        StartTask(PlayLater(std::string(path), frameCount, volumeScale, stackable));
}

// Takes the path as a string of its own, because the caller's text may be gone when the frames
// have passed.
Task SoundManager::PlayLater(std::string path, int frameCount, float volumeScale, bool stackable) {
    while (frameCount-- > 0) co_await NextFrame();
    PlaySound(path, volumeScale, stackable);
}

void SoundManager::StopSound(std::string_view path) {
    if (AudioContainer* container = GetSound(path)) container->Stop();
}

void SoundManager::PlaySoundLoop(std::string_view path) {
    AudioContainer* container = GetSound(path);
    // Counts those who want the loop, and only the first starts it. With two of them, the first
    // StopSoundLoop leaves a count of 1 and the loop goes on; the second ends it.
    if (!container || ++_sounds.at(path).LoopCount > 1) return;
    container->Source().Loop = true;
    container->Play();
}

void SoundManager::StopSoundLoop(std::string_view path) {
    AudioContainer* container = GetSound(path);
    if (!container) return;
    int& count = _sounds.at(path).LoopCount;
    // Held at 0, so that one stop too many does not swallow a later start.
    count = std::max(count - 1, 0);
    if (count > 0) return;
    container->Stop();
    container->Source().Loop = false;
}

void SoundManager::StopAllSoundLoops() {
    for (auto& [path, sound] : _sounds) {
        if (sound.LoopCount == 0) continue;
        // Set to 1, so that a single StopSoundLoop ends the loop however many had asked for it.
        sound.LoopCount = 1;
        StopSoundLoop(path);
    }
    For(_playing, [this](int index, const Playing& sound) {
        // Looping clones end at once, without their FadeOut.
        if (sound.Settings.Loop) RecycleSound(size_t(index));
    });
}

// ---- one by one ------------------------------------------------------------------------------------

SoundItem SoundManager::PlaySound(const SoundSettings& settings, SceneObject* reference) {
    return Start(settings, false, {}, nullptr, reference);
}
SoundItem SoundManager::PlaySound(Vector2 position, const SoundSettings& settings, SceneObject* reference) {
    return Start(settings, true, position, nullptr, reference);
}
SoundItem SoundManager::PlaySound(SceneObject& parent, const SoundSettings& settings, SceneObject* reference) {
    // The parent's position serves for the start; after that Advance follows the parent in each
    // frame.
    return Start(settings, true, parent.Position(), &parent, reference);
}

AudioContainer* SoundManager::GetContainer(std::string_view path) {
    AudioContainer* original = GetSound(path);
    if (!original || !original->Source().Clip) return nullptr;
    std::vector<Ref<AudioContainer>>& spare = _sounds.at(path).Spare;
    AudioContainer* copy;
    if (spare.empty()) {
        copy = Clone(original, &Node());
        // The whole path becomes the name, because Start lets the kept settings refer to it.
        copy->Node().SetName(std::string(path));
    } else {
        copy = spare.back();
        spare.pop_back();
    }
    copy->Node().SetActive(true);
    // Start multiplies its scales into the source, so a reused clone first needs the original's
    // values back. Otherwise a scale of 0.5 would have become 0.25 at the second use.
    Copy(copy->Source(), original->Source());
    return copy;
}

SoundItem SoundManager::Start(const SoundSettings& settings, bool isPlaced, Vector2 position, SceneObject* parent,
                              SceneObject* reference) {
    SoundItem item;
    AudioContainer* copy = GetContainer(settings.Name);
    // The item returned here names no sound, so the caller needs no check of its own.
    if (!copy) return item;

    copy->Node().SetPosition(position);
    AudioSource& source = copy->Source();
    source.Placed = isPlaced;
    source.Loop = settings.Loop;
    source.Volume *= settings.VolumeScale;
    source.Pitch *= settings.PitchScale;
    source.SetPlayTime(settings.Time);
    copy->Play();

    // Each start gets a new number, so an old item does not reach a later sound that plays on the
    // same clone.
    item._number = ++_lastNumber;
    Sound* kind = _sounds.Find(settings.Name);
    Playing& sound = _playing.emplace_back(Playing{item._number, kind, settings, copy, parent, reference});
    sound.Settings.Name = copy->Node().Name();  // the caller's text may end before the sound does
    // Comes after the scaling, since FadeIn takes the source's present volume as its goal.
    if (settings.FadeIn > 0) sound.FadeIn();
    // The new sound is counted as well, and if it is the farthest, it is the one that goes and the
    // returned item is already done.
    TrimInstances(kind, settings.MaxInstances);
    return item;
}

void SoundManager::TrimInstances(const Sound* kind, int mostInstances) {
    // Sounds of another kind get -1, below any distance, so they are not chosen. With a limit of 2
    // and distances of 3, 9 and 5, the one at 9 goes; among equals it is the oldest. A limit of 0
    // or less means none.
    auto distance = [&](const Playing& sound) { return sound.Of == kind ? sound.Distance() : -1; };
    while (mostInstances > 0 && std::ranges::count(_playing, kind, &Playing::Of) > mostInstances)
        RecycleSound(size_t(std::ranges::max_element(_playing, {}, distance) - _playing.begin()));
}

void SoundManager::OnFrame() {
    For(_playing, [this](int index, Playing& sound) {
        if (!sound.Advance()) RecycleSound(size_t(index));
    });
}

void SoundManager::RecycleSound(size_t index) {
    Playing& sound = _playing[index];
    sound.Copy->Node().SetActive(false);
    // The clone is put away before the erase, which ends the entry that names it and moves the
    // later ones down by one. GetContainer switches it on again.
    sound.Of->Spare.push_back(sound.Copy);
    _playing.erase(_playing.begin() + long(index));
}

void SoundManager::StopSound(SoundItem item, bool immediate) {
    // An item whose sound has ended is not found, and nothing happens.
    auto sound = std::ranges::find(_playing, item._number, &Playing::Number);
    if (sound == _playing.end()) return;
    // Without a fade-out time the sound ends at once; one that already fades keeps the fade it
    // has.
    if (immediate || sound->Settings.FadeOut <= 0)
        RecycleSound(size_t(sound - _playing.begin()));
    else if (!sound->IsStopping)
        sound->FadeOut();
}

void SoundManager::StopAllSounds() {
    // Stops the scene's containers first, then recycles the clones from the back, so no entry has
    // to move up.
    for (auto& [path, sound] : _sounds) sound.Container->Stop();
    while (!_playing.empty()) RecycleSound(_playing.size() - 1);
}
