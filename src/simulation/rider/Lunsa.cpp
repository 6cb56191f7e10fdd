/*
 * Turns the player's input into the rider's angle around the ball and shows the look that fits her
 * movement. OnFrame works out the new angle and her speed from it; OnLateFrame then seats her on
 * the rim and picks one of six looks. OnWake has to run before Init, which hands one material to
 * the renderers gathered there. The ragdoll borrows GetNewAngle to aim its kicks.
 */
#include "simulation/rider/Lunsa.h"

#include "presentation/animation/SpriteAnimation.h"
#include "simulation/ball/SkinsOfRun.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaSkin.h"
#include "simulation/run/GameManager.h"

COMPONENT(Lunsa, Component, VisualObjectIdle, VisualObjectCrawl, VisualObjectTurnBack, VisualObjectTurnBackReversed,
          VisualObjectTurnFront, VisualObjectTurnFrontReversed, DefaultLunsaMaterial, DistanceFromVazi, LunsaSkin,
          (VaziLord, OptionalReference), Speed, JoystickSpeed, JoystickMode, Angle)

void Lunsa::OnWake() {
    auto info = [](SceneObject* object, bool isInterruptible, int direction) {
        return SpriteInfo{object, object->Get<SpriteRenderer>(), object->Get<SpriteAnimation>(), isInterruptible,
                          direction};
    };
    // The order is that of the enum Look, since _look is an index into this array. A look with
    // direction -1 faces left while its renderer is not flipped.
    _looks = {info(VisualObjectIdle, true, 1),       info(VisualObjectCrawl, true, 1),
              info(VisualObjectTurnBack, false, 1),  info(VisualObjectTurnBackReversed, false, -1),
              info(VisualObjectTurnFront, false, 1), info(VisualObjectTurnFrontReversed, false, -1)};
}

void Lunsa::Init(const CharacterFiltersData* filters) {
    _angle = 0;
    VaziLord->CommandMovementAxisX = 0;
    _movementThreshold = 15;
    _movementSpeed = 0;
    _direction = 1;
    Node().SetLocalRotation(0);
    Node().SetLocalPosition(Vector2(0, DistanceFromVazi));
    InitMaterial(filters);
    if (GameManager::Instance()->IsEditing) return;
    auto skin = SkinsOfRun::Find(VaziLord->IsGhostReplay).Lunsa;
    // The skin recorded for the run goes before the component's own. If that one has an empty
    // name, nothing is set, and CurrentSkin is not tried instead.
    if (std::string name = skin ? skin->TextureName : LunsaSkin->CurrentSkin; !name.empty()) LunsaSkin->SetSkin(name);
}

// All looks share the one material, so that a later change of shader or tint shows in whichever of
// them is active.
void Lunsa::InitMaterial(const CharacterFiltersData* filters) {
    _material = CopyForCharacter(DefaultLunsaMaterial);
    for (SpriteInfo& info : _looks) info.Renderer->Material = _material;
    if (filters) ApplyFilters(*_material, *filters);
}

void Lunsa::SetShader(const std::shared_ptr<Shader>& shader) {
    if (_material && shader) _material->SetShader(shader);
}

void Lunsa::OnFrame() {
    if (VaziLord->IsDead()) return UpdateCurrentSprite();
    float before = _angle;
    _angle = GetNewAngle(_angle);
    // From 179 to -179 degrees the plain difference is -358; the remainder makes it 2, so her
    // speed has no spike there.
    float way = std::remainder(_angle - before, 360.f);  // the angle leaps where she passes the left side
    _movementSpeed = Time::Delta() > 0 ? way / Time::Delta() : 0;
}

// Changes no state. A direction turns her the shorter way and by a limited step: with
// JoystickSpeed 650, a factor of 1 and a frame of 0.02 s, 13 degrees at most. The axis is added
// afterwards, and a positive one lowers the angle.
float Lunsa::GetNewAngle(float angle) const {
    float speed = VaziLord->CurrentGameplayValues().LunsaSpeedFactor() * Time::Delta();
    if (Vector2 direction = VaziLord->CommandDirection; glm::length(direction) > 0.1f) {
        Vector2 now = Rotated({1, 0}, angle);
        float way = SignedAngle(now, direction);
        now = Rotated(now, std::clamp(way, -JoystickSpeed * speed, JoystickSpeed * speed));
        angle = std::atan2(now.y, now.x) * RadiansToDegrees;
    }
    return angle - VaziLord->CommandMovementAxisX * Speed * speed;
}

void Lunsa::SitOnRim() {
    float ballRotation = VaziLord->SoftBody->Body->Rotation();
    // The ball's own rotation is taken off first: at angle 90 on a ball turned by 30, the point
    // asked for lies at 60.
    Node().SetPosition(VaziLord->EvaluateCustomPoint(Rotated({DistanceFromVazi, 0}, _angle - ballRotation)));
    Node().SetRotation(_angle - 90);
}

// After the soft body has moved.
void Lunsa::OnLateFrame() {
    SitOnRim();
    UpdateCurrentSprite();
}

// A turn plays to its end before another look is chosen. The speed passed on is the ball's spin
// less her own: if she keeps her angle on a ball spinning at 100, she has to crawl at 100.
void Lunsa::UpdateCurrentSprite() {
    const SpriteInfo& now = _looks[_look];
    if (now.IsInterruptible || !now.Animation->Playing)
        _look = ChooseLook(VaziLord->SoftBody->AngularVelocity() - _movementSpeed);
    for (int i = 0; i < int(_looks.size()); ++i) _looks[size_t(i)].Object->SetActive(i == _look);
}

// `speed` is hers against the ball's surface, in degrees per second.
Lunsa::Look Lunsa::ChooseLook(float speed) {
    // It takes more than 15 to set her moving but 5 or less to stop her, so that she does not
    // flicker between the looks. At 10 she goes on with whichever she was doing.
    if (std::abs(speed) <= _movementThreshold) {
        _movementThreshold = 15;
        _looks[Idle].Renderer->FlipX = _direction < 1;
        return Idle;
    }
    _movementThreshold = 5;
    _direction = speed > 0 ? 1 : -1;
    const SpriteInfo& now = _looks[_look];
    // A finished turn is not interruptible, so it leads on to crawling and not straight into
    // another turn.
    if (_direction != now.GetCurrentDirection() && now.IsInterruptible) {
        bool isFront = Random::Range(0, 2) == 0;
        if (_direction > 0) return isFront ? TurnFrontReversed : TurnBackReversed;
        return isFront ? TurnFront : TurnBack;
    }
    // One picture for every 10 degrees: 0.2 s each at a speed of 50, and never below 0.03 s. The
    // threshold above keeps zero out of the division.
    _looks[Crawl].Animation->FrameInterval = std::max(0.03f, std::abs(10 / speed));
    _looks[Crawl].Renderer->FlipX = _direction < 1;
    return Crawl;
}
