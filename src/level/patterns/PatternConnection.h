#pragma once
#include "level/objects/LevelObject.h"

class Pattern;

// Where the way enters or leaves a pattern. An exit tells the generator which pattern the ball is in, and
// throws back a ball that heads for the patterns that are gone.
class PatternConnection : public LevelObject {
public:
    bool IsEntry = false;
    float WrongWayBounceBackForce = 400;  // a speed

    void InitializeSync(bool inPlayMode) override;
    void OnTriggerEntered(Collider& other) override;
    void OnTriggerExited(Collider& other) override;

private:
    bool ReactsTo(const Collider& other) const;
    void LeaveForwards();
    void LeaveBackwards();

    bool _isPassed = false;   // and the ball has not come back
    bool _wasPassed = false;  // ever
    Ref<Pattern> _pattern;
};
