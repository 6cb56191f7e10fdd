#pragma once
#include "hazards/breakables/Breakable.h"

// A breakable whose pieces fly apart. Every body below it is one of them.
class BreakableFragments : public Breakable {
public:
    bool HideOnStart = false;      // the pieces show only once it is broken
    float FragmentsFallTime = -1;  // seconds until they vanish; 0 or less: never

    void InitializeSync(bool inPlayMode) override;
    void OnPhysicsStep() override;

protected:
    void Break(engine::Collider& hitter) override;

private:
    struct FragmentInfo {
        explicit FragmentInfo(Rigidbody& body);
        void TriggerFall(const Impact& impact, float impulseForce);

        Ref<Rigidbody> Body;
        Ref<engine::Collider> Collider;
        std::vector<Ref<SpriteRenderer>> Sprites;
        std::vector<int> StartSortingOrders;
        Vector2 StartPosition;
        float RotationSpeed = 0;  // degrees per step, with their direction
    };

    void ResetFragments();
    void SetFragmentSortOrder(int raisedBy);
    void SetFragmentAlpha(float alpha);
    Task FragmentsFallRoutine();

    std::vector<FragmentInfo> _fragments;  // collected once
    TaskHandle _alphaRoutine;
    bool _areFalling = false;
};
