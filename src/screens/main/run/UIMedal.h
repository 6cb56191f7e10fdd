#pragma once
#include "backend/records/Level.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"

class AnimationScale;
class AnimationSlide;
class AnimationUnit;

// Marks how full the bar must be for each medal, and flies a won one onto its mark.
class UIMedal : public Component {
public:
    Ref<Rectangle> Container;
    Ref<SceneObject> MedalBronze, MedalSilver, MedalGold;
    Ref<Image> ImageBronze, ImageSilver, ImageGold;
    float SideWidth = 0;  // of the bar's ends
    Ref<Image> Flying;
    Ref<AnimationUnit> Group;
    Ref<AnimationSlide> AnimationFlying;
    Ref<AnimationScale> AnimationScaleFlying;

    void Reached(Data::Level::CheckpointGrade grade);
    void Clear();  // a medal that is still in the air

    void OnEnabled() override;
    void OnFrame() override;

private:
    void FlyTo(const SceneObject& mark, const Image& image);

    bool _groupWasPlaying = false;
};
