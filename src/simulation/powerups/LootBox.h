#pragma once
#include "backend/records/LootBox.h"
#include "simulation/powerups/GiveOrbs.h"
#include "simulation/powerups/MagnifiableObject.h"

class FXLootboxTaken;

// The place for a chest in a pattern. It shows one only where the course has reached a mission's distance.
class LootBox : public MagnifiableObject {
public:
    Ref<FXLootboxTaken> FXOnTouch;
    Ref<SpriteRenderer> Sprite;
    ::GiveOrbs GiveOrbs;

    static void PlaySound(Data::LootBoxRarity rarity);

    void InitializeSync(bool inPlayMode) override;
    void OnTriggerEntered(Collider& other) override;

private:
    void Collect(Collider& collector);

    Data::Shared<Data::LootBox::LootBoxMissionData> _lootBoxMissionData;
};
