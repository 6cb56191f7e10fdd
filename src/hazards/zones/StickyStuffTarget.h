#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class StickyString;
class StickyStuff;

// Keeps count of what sticks to the ball: strings and stains.
class StickyStuffTarget : public Component {
public:
    float AngleThreshold = 0.5f;  // radians within which a stain is renewed instead of made
    float MaxStringCount = 4;

    void RegisterStickyString(StickyString& string);
    void UnregisterStickyString(StickyString& string);
    bool CanAddStickyString() const { return MaxStringCount > float(_strings.size()); }

    void RegisterStickyStuff(StickyStuff& stuff);
    void UnregisterStickyStuff(StickyStuff& stuff);
    StickyStuff* GetStickyStuff(float angle) const;  // the oldest one near it, or none

    void Reset() { _stuffs.clear(); }  // for a new run; strings sign off by themselves

private:
    std::vector<Ref<StickyStuff>> _stuffs;
    std::vector<Ref<StickyString>> _strings;
};
