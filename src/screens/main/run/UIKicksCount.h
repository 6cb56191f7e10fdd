#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class AnimationContainerSequence;

// A boot for each kick that the fallen rider has left.
class UIKicksCount : public Component {
public:
    Ref<AnimationContainerSequence> KickTemplate;  // switched off, in the row's middle; it plays when its kick is used
    float DistanceBetween = 50;
    float DelayBetweenSpawn = 0.1f;

    void Init();  // at the start of each run, when the pool has taken everything back

    void OnFrame() override;

private:
    void CreateKicks(int count);
    void TryAnimateKick(int kicksLeft);
    void RecycleAll();

    std::vector<Ref<AnimationContainerSequence>> _kickList;  // from right to left
    std::vector<Ref<AnimationContainerSequence>> _recycleList;
};
