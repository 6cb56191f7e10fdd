/*
 * Runs a crowd as one breakable. On waking it hands its timing to each person, with a spin speed
 * drawn for that person alone; on initialization it puts the stacks where the pattern record wants
 * them and resets the people. A hit gives orbs, counts the whole crowd as hit at once, and starts
 * a task that fells them one per frame. Save writes the same keys that PlaceStacks reads.
 */
#include "hazards/breakables/BreakablePeople.h"

#include "hazards/breakables/BreakablePerson.h"
#include "level/patterns/PatternObjectData.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameModeManager.h"
#include "simulation/run/GameplayValues.h"
#include "simulation/run/RunUi.h"

COMPONENT(BreakablePeople, Breakable, Theme, People, Stacks, BeginFlickerAfterSeconds, DisappearAfterSeconds, FadeSpeed,
          RotationSpeedMin, RotationSpeedMax, GiveOrbs)

// Keys in the record.
static std::string StackPositionKey(size_t stack, char axis) { return fmt::format("Stack{0}Position{1}", stack, axis); }
// The index in Stacks is part of the key, as in Stack2Rotation, so reordering that list would hand
// stored places to other stacks.
static std::string StackRotationKey(size_t stack) { return fmt::format("Stack{0}Rotation", stack); }

void BreakablePeople::OnWake() {
    for (BreakablePerson* person : People) {
        person->BeginFlickerAfterSeconds = BeginFlickerAfterSeconds;
        person->DisappearAfterSeconds = DisappearAfterSeconds;
        person->FadeSpeed = FadeSpeed;
        person->RotationSpeed = Random::Range(RotationSpeedMin, RotationSpeedMax);
    }
}

void BreakablePeople::InitializeSync(bool inPlayMode) {
    Breakable::InitializeSync(inPlayMode);
    // A fall still running through the crowd would knock over people who have just been reset.
    StopTasks();
    if (PatternObjectData) PlaceStacks();
    for (BreakablePerson* person : People) person->Initialize();
    GiveOrbs.Init();
}

void BreakablePeople::PlaceStacks() {
    const AdditionalData& data = PatternObjectData->AdditionalData;
    for (size_t i = 0; i < Stacks.size(); ++i) {
        std::optional<float> x = data.Number(StackPositionKey(i, 'X')), y = data.Number(StackPositionKey(i, 'Y'));
        // A position counts only with both coordinates, while the angle is read on its own.
        // Whatever the record lacks leaves the stack as it stands.
        if (x && y) Stacks[i]->SetLocalPosition(Vector3(*x, *y, 0));
        if (std::optional<float> angle = data.Number(StackRotationKey(i))) Stacks[i]->SetLocalRotation(*angle);
    }
}

void BreakablePeople::Terminate() {
    Breakable::Terminate();
    for (BreakablePerson* person : People) person->Terminate();
}

void BreakablePeople::Save() {
    Breakable::Save();
    AdditionalData& data = PatternObjectData->AdditionalData;
    for (size_t i = 0; i < Stacks.size(); ++i) {
        data.Set(StackPositionKey(i, 'X'), Stacks[i]->LocalPosition().x);
        data.Set(StackPositionKey(i, 'Y'), Stacks[i]->LocalPosition().y);
        data.Set(StackRotationKey(i), Stacks[i]->LocalRotation());
    }
}

void BreakablePeople::Break(engine::Collider& hitter) {
    Breakable::Break(hitter);
    GiveOrbs.Give(Node().Position(), _vazi, _vazi->CurrentGameplayValues().TimeOrbBreakableFactor());
    GameModeManager::CountStat(Data::Statistic::Stat::FansHit, int(People.size()));
    if (!_vazi->IsDead()) RunUi::Current().PlayFlavorVO(SoundIDs::Voice::Flavor_BreakablePeople, 0.25f, false);
    // The impact goes into the task by value, because the task runs on over later frames, when the
    // collider may be gone.
    StartTask(BreakRoutine(Impact(hitter)));
}

Task BreakablePeople::BreakRoutine(Impact impact) {
    // This reorders People itself, which does no harm to the other methods here, as they only walk
    // through the list or take its size.
    SortNearestFirst(People, impact.Position, [](const auto& person) -> auto& { return person->Node(); });
    for (BreakablePerson* person : People) {
        person->TriggerFall(impact, ImpulseForce);
        // One person falls per frame, so in a crowd of ten the last goes nine frames after the
        // first.
        co_await NextFrame();
    }
}

void BreakablePeople::PlaySound() {
    // Built at the first sound and kept, so a later change of Theme does not alter the cry.
    if (_soundId.empty()) _soundId = fmt::format("SFX/Game/BreakablePeople_{}", ThemeManager::GetThemePrefix(Theme));
    SoundManager::Instance()->PlaySound({.Name = _soundId, .FadeIn = 0.2f, .FadeOut = 0.2f});
}
