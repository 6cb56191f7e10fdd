#pragma once
#include "backend/user/Currencies.h"
#include "engine/Engine.h"

class UIParticleSpawner;

// Shows one balance of the wallet. A gain flies in as coins, and counts once they have landed.
class UICurrency : public Component, public PointerHandler {
public:
    CurrencyType Currency = CurrencyType::Rez;
    Ref<RichTextLabel> LabelValue;
    Ref<UIParticleSpawner> ParticleSpawner;
    Ref<SceneObject> ImageGetMoreButton;

    int CurrentValue() const { return Currencies::GetCurrency(Currency); }
    bool IsCurrentlyOverPopup() const;
    void SetButtonIsActive(bool value) { ImageGetMoreButton->SetActive(value); }

    void UpdateValue();
    void UpdatePosition();  // also while it is switched off with its window
    void UpdateValueText();
    void PlayGainCurrencySound();

    bool Handles(PointerEvent::Kind kind) const override { return kind == PointerEvent::Kind::Click; }
    void OnPointerClick(const PointerEvent& pointerEventData) override;
    void OnStart() override;
    void OnFrame() override;

private:
    static constexpr int NothingShown = -1;

    SceneObject* AnchorOverPopup() const;  // none while no popup wants this counter
    bool IsHomeShown() const { return _defaultParent && _defaultParent->IsActive(); }  // else the shop is out of reach

    int _lastValue = NothingShown;
    Vector2 _defaultPosition{0, 0};  // from its anchors, so that it holds for any size of the window
    Ref<SceneObject> _defaultParent;
};
