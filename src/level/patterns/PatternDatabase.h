#pragma once
#include "foundation/Singleton.h"
#include "level/patterns/PatternLoader.h"

// The patterns of this client, and those of the one before it, whose events and challenges can still be played.
// It outlives all scenes.
class PatternDatabase : public Singleton<PatternDatabase> {
public:
    Ref<PatternLoader> CurrentVersion, PreviousVersion;

    void Initialize() { CurrentVersion->InitLoader(); }
    PatternLoader* FindVersion(int clientVersion) const;  // none: its patterns are not here
};
