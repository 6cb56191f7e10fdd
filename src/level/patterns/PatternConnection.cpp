/*
 * Follows the ball over the exits of a pattern. Leaving an exit's trigger to the right makes the
 * linked pattern the generator's current one, and coming back makes this one current again.
 * Entering an exit of the road's first pattern, once the starting pattern is deleted, sets ball or
 * ragdoll moving forwards. Entries react to nothing.
 */
#include "level/patterns/PatternConnection.h"

#include <algorithm>

#include "level/run/Level.h"
#include "level/run/LevelPatternGenerator.h"
#include "platform/Analytics.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"

COMPONENT(PatternConnection, LevelObject, IsEntry, WrongWayBounceBackForce)

static LevelPatternGenerator& RoadGenerator() { return *Level::Instance()->PatternGenerator; }

void PatternConnection::InitializeSync(bool inPlayMode) {
    LevelObject::InitializeSync(inPlayMode);
    _pattern = Node().GetInParents<Pattern>();
    _isPassed = _wasPassed = false;
}

bool PatternConnection::ReactsTo(const Collider& other) const {
    // The parent search in InitializeSync may find no pattern, and then the connection stays
    // inert.
    return !IsEntry && _pattern && Level::Instance() && IsAffectingLayer(other.Node().Layer());
}

void PatternConnection::OnTriggerEntered(Collider& other) {
    if (!ReactsTo(other) || _pattern != RoadGenerator().First() || !RoadGenerator().IsStartingPatternDeleted()) return;
    // Forwards is against the node's up: with up at (-1, 0) and a force of 400 the velocity is
    // (400, 0).
    Vector2 forwards = -Node().Up() * WrongWayBounceBackForce;
    if (auto* ball = other.Node().GetInParents<Vazi>())
        ball->SoftBody->SetVelocityToAllBodies(forwards);
    else if (auto* ragdoll = other.Node().GetInParents<LunsaRagdoll>())
        ragdoll->SetVelocity(forwards);
}

void PatternConnection::OnTriggerExited(Collider& other) {
    // A contact that ended because something was removed is no crossing.
    if (Physics::EndedByRemoval() || !ReactsTo(other)) return;
    const Vazi* ball = VaziExtensions::FindVazi(other, true);
    if (!ball) return;
    const LunsaRagdoll* ragdoll = ball->LastRagdoll;
    if (ragdoll && other.Node().Layer() != ragdoll->Node().Layer()) return;  // the ball rolls on without her

    // Of the whole: a tumbling limb may well move backwards.
    Vector2 velocity = ragdoll ? ragdoll->BodyTorso->Velocity() : ball->Rigidbody->Velocity();
    // Forwards means to the right, and standing still counts as backwards.
    if (velocity.x > 0)
        LeaveForwards();
    else
        LeaveBackwards();
}

void PatternConnection::LeaveForwards() {
    // Several colliders of one rider may leave in turn, and the first alone changes the pattern.
    if (std::exchange(_isPassed, true)) return;
    bool isTutorial = Level::Instance()->Theme() == ThemeManager::ThemeType::Tutorial;
    // Coming back does not clear _wasPassed, so a second pass reports nothing more to the
    // analytics.
    if (!std::exchange(_wasPassed, true) && isTutorial) GameAnalytics::TutorialPattern("End_Pattern");

    const auto& exits = _pattern->GetExitPoints();
    size_t index = size_t(std::ranges::find(exits, Ref(this)) - exits.begin());
    // The links run in the order of the exits, so an exit past their end has no pattern to go to.
    bool leadsOn = index < _pattern->LinkedExitPatterns.size();  // not at the end of a race
    if (leadsOn) RoadGenerator().SetCurrentPattern(_pattern->LinkedExitPatterns[index]);
}

void PatternConnection::LeaveBackwards() {
    // Without an earlier pass there is nothing to undo. Clearing the flag lets the next pass
    // forwards count again.
    if (std::exchange(_isPassed, false)) RoadGenerator().SetCurrentPattern(_pattern);
}
