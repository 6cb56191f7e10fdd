#pragma once
#include "level/objects/LevelObject.h"

class FXBase;
class SoundPlayer;
class Vazi;

// What the ball, or its fallen rider, smashes by running into it. This class knows which touch counts and what it
// does to the hitter; those derived from it know how they fall apart.
class Breakable : public LevelObject {
public:
    // What pieces need to know of a hit. It outlasts the collider.
    struct Impact {
        explicit Impact(const engine::Collider& hitter);
        Vector2 Position;
        float SpinDirection;  // 1, counter-clockwise, when the hitter moves to the right; else -1

        void Fling(Rigidbody& piece, float impulse) const;  // away from the hitter
    };

    Ref<FXBase> FXImpact;            // template
    Ref<engine::Collider> Collider;  // beside a relay "Break"; its object is active while all is whole
    float SlowPercentage = 0;        // share of its speed that the hitter loses
    float ImpulseForce = 0;          // on each piece
    Ref<::SoundPlayer> SoundPlayer;

    // Below 0 when the first is nearer to the impact, 0 when neither is.
    static int SortByImpactDistance(Vector2 position1, Vector2 position2, Vector2 impactPosition);
    // The opacity of what is about to vanish: from 1 to 0 in so many seconds, and back.
    static float Flicker(float fadeSeconds);

    void InitializeSync(bool inPlayMode) override;
    void CustomOnTriggerEntered(engine::Collider& other, const std::string& parameter) override;

protected:
    virtual void Break(engine::Collider& hitter);  // an override calls it first
    virtual void PlaySound();

    // `node` leads from a piece to its object.
    template <class Piece, class F>
    static void SortNearestFirst(std::vector<Piece>& pieces, Vector2 impact, F node) {
        std::ranges::sort(pieces, [&](const Piece& a, const Piece& b) {
            return SortByImpactDistance(node(a).Position(), node(b).Position(), impact) < 0;
        });
    }

    Ref<Vazi> _vazi;  // of the last touch, if that broke it

private:
    void SlowDown(const engine::Collider& hitter) const;
};
