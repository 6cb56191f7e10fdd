/*
 * Sets up a checkpoint's gate from its pattern data and reports the first valid touch to
 * CheckpointManager. InitializeSync takes size and looks from the saved data and opens the gate
 * again; Save writes the same four keys back. A touch passes several tests before it counts, and
 * the gate then stays shut until the next InitializeSync.
 */
#include "level/run/Checkpoint.h"

#include "level/run/CheckpointManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameModeManager.h"

COMPONENT(Checkpoint, ResizableObject, Visible, Renderer, LeftSide, RightSide, Collider, RegularCenter, RegularLeft,
          RegularRight, FinalCenter, FinalLeft, FinalRight, IsFinal)

void Checkpoint::InitializeSync(bool inPlayMode) {
    ResizableObject::InitializeSync(inPlayMode);
    Vector2 size = Collider->Size();
    // Without pattern data, or for a key that it lacks, the component's own values stay.
    if (PatternObjectData) {
        const AdditionalData& data = PatternObjectData->AdditionalData;
        Visible = data.Flag("Visible").value_or(Visible);
        IsFinal = data.Flag("Final").value_or(IsFinal);
        size = {data.Number("ColliderWidth").value_or(size.x), data.Number("ColliderHeight").value_or(size.y)};
    }
    SetSize(size);
    OnSizeChanged();
    _reached = false;

    Renderer->Sprite = IsFinal ? FinalCenter : RegularCenter;
    LeftSide->Sprite = IsFinal ? FinalLeft : RegularLeft;
    RightSide->Sprite = IsFinal ? FinalRight : RegularRight;
}

void Checkpoint::Save() {
    ResizableObject::Save();
    AdditionalData& data = PatternObjectData->AdditionalData;
    data.Set("ColliderWidth", Collider->Size().x);
    data.Set("ColliderHeight", Collider->Size().y);
    data.Set("Visible", Visible);
    data.Set("Final", IsFinal);
}

void Checkpoint::OnSizeChanged() {
    // Only the height is passed on to the three parts. The collider comes last because it copies
    // the middle's size, width included.
    for (SpriteRenderer* part : {Renderer.Get(), LeftSide.Get(), RightSide.Get()}) part->Size.y = Size().y;
    Collider->SetSize(Renderer->Size);
}

void Checkpoint::OnTriggerEntered(engine::Collider& other) {
    CheckpointManager* checkpoints = CheckpointManager::Instance();
    const BaseMode* mode = GameModeManager::ModeOfRun();
    bool isTooLate = mode && (mode->IsOver() || mode->IsTimeUp());
    if (_reached || isTooLate || !IsAffectingLayer(other.Node().Layer()) || !checkpoints) return;
    const Vazi* ball = VaziExtensions::FindVazi(other, true);
    if (!ball) return;
    // A ragdoll means that the rider has fallen off. From then on only her own body parts open the
    // gate, and the manager is told to recover her.
    const LunsaRagdoll* ragdoll = ball->LastRagdoll;
    if (ragdoll && !other.Node().IsBelow(&ragdoll->Node())) return;  // the ball rolls on without her
    // Set after all tests, so a touch that was turned down does not use up the gate.
    _reached = true;
    checkpoints->Reached(other.Node().Position(), ragdoll != nullptr);
}
