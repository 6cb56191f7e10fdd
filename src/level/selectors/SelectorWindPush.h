#pragma once
#include "level/selectors/Selector.h"

// Turns its wind zone round when it is flipped, and says how much of the blower shows.
class SelectorWindPush : public Selector {
public:
    Ref<SpriteRenderer> WindSprite, BaseSprite;  // of the placeholder
    Ref<SceneObject> Mask, MaskingTransitionSprite;
    float ShownBasePercent = 1;  // a share; also in the record, as "MaskHeight"

    Steps<> InitializeAsync(bool inPlayMode) override;
    void SpawnPatternObject(SelectableData& selectedData) override;
    void UpdatePlaceHolderSprites() override;
    void OnSizeChanged() override;
    void FlipXScale() override;
    void Save() override;

    void OnFrame() override;

private:
    void PlaceBase();
    void UpdateWindFlip();
    void UpdateMask();

    float _previousShownBasePercent = 0;
    float _maskableZoneLength = 0;
};
