/*
 * Keeps a wind zone and its placeholder in step with the selector. Changes of size, flip or
 * spawned object end in UpdateWindFlip, which places the base and turns the zone. ShownBasePercent
 * moves a mask instead: the zone's own once one is spawned, otherwise the placeholder's.
 */
#include "level/selectors/SelectorWindPush.h"

#include "foundation/EngineExtensions.h"
#include "hazards/aids/WindForceZone.h"

COMPONENT(SelectorWindPush, Selector, WindSprite, BaseSprite, Mask, MaskingTransitionSprite, ShownBasePercent)

Steps<> SelectorWindPush::InitializeAsync(bool inPlayMode) {
    if (PatternObjectData)
        ShownBasePercent = PatternObjectData->AdditionalData.Number("MaskHeight").value_or(ShownBasePercent);
    co_yield Selector::InitializeAsync(inPlayMode);
    UpdateWindFlip();
    // UpdateMask multiplies by this length, so it has to be known first. A base 200 high with the
    // transition at y 50 gives 150; a share of 0.4 then puts the mask at y -60.
    _maskableZoneLength = BaseSprite->Sprite->Height() - MaskingTransitionSprite->LocalPosition().y;
    UpdateMask();
}

void SelectorWindPush::SpawnPatternObject(SelectableData& selectedData) {
    Selector::SpawnPatternObject(selectedData);
    UpdateWindFlip();
}

void SelectorWindPush::UpdatePlaceHolderSprites() {
    Selector::UpdatePlaceHolderSprites();
    bool isShown = PreviewSprite && PreviewSprite->Node().IsActive();
    WindSprite->Node().SetActive(isShown);
    BaseSprite->Node().SetActive(isShown);
    PlaceBase();
}

void SelectorWindPush::OnSizeChanged() {
    Selector::OnSizeChanged();
    UpdateWindFlip();
}

void SelectorWindPush::FlipXScale() {
    Selector::FlipXScale();
    UpdateWindFlip();
}

void SelectorWindPush::Save() {
    Selector::Save();
    PatternObjectData->AdditionalData.Set("MaskHeight", ShownBasePercent);
}

void SelectorWindPush::OnFrame() {
    // The exchange stores the new share and returns the old one, so the mask moves only after a
    // change.
    if (std::exchange(_previousShownBasePercent, ShownBasePercent) != ShownBasePercent) UpdateMask();
}

void SelectorWindPush::PlaceBase() {
    SetLocalPosition(BaseSprite->Node(), Size().x * (IsFlipped() ? 0.5f : -0.5f), Axes::X);
}

void SelectorWindPush::UpdateWindFlip() {
    if (!PatternObjectData) return;
    PlaceBase();
    if (auto* zone = dynamic_cast<WindForceZone*>(Spawned())) zone->SetXAxis(IsFlipped());
}

void SelectorWindPush::UpdateMask() {
    auto* zone = dynamic_cast<WindForceZone*>(Spawned());
    if (SceneObject* mask = zone ? zone->Mask : Mask)
        SetLocalPosition(*mask, -_maskableZoneLength * ShownBasePercent, Axes::Y);
}
