/*
 * Shows a chest in play only if LootBoxManager links a mission to it, and on touch books it in the
 * game results, plays its sound and gives its orbs. InitializeSync settles mission and sprite.
 * OnTriggerEntered lets the base class handle the magnet first, then collects once and replaces
 * the chest with a touch effect.
 */
#include "simulation/powerups/LootBox.h"

#include "foundation/PoolManager.h"
#include "hazards/effects/FXLootboxTaken.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameResult.h"

COMPONENT(LootBox, MagnifiableObject, FXOnTouch, Sprite, GiveOrbs)

void LootBox::InitializeSync(bool inPlayMode) {
    MagnifiableObject::InitializeSync(inPlayMode);
    LootBoxManager* chests = LootBoxManager::Instance();
    // Without a manager the place shows only while editing.
    if (!chests) return Node().SetActive(GameManager::Instance() && GameManager::Instance()->IsEditing);

    _lootBoxMissionData = chests->LinkMissionToLootBox(*this);
    GiveOrbs.Init();
    Node().SetActive(_lootBoxMissionData != nullptr);
    if (_lootBoxMissionData) Sprite->Sprite = chests->GetLootBoxSprite(_lootBoxMissionData->Rarity);
}

void LootBox::OnTriggerEntered(Collider& other) {
    if (_isCollected) return;
    MagnifiableObject::OnTriggerEntered(other);
    // The base class may have started the pull by now, but only a touch on an affecting layer
    // collects.
    if (!IsAffectingLayer(other.Node().Layer())) return;
    if (_lootBoxMissionData && GameResults()) Collect(other);
    Node().SetActive(false);
    PoolManager::Instance()->Create(FXOnTouch, Node().Position())->Chest->Sprite = Sprite->Sprite;
}

// Her ragdoll can still bring it home, but gets no orbs.
void LootBox::Collect(Collider& collector) {
    // Also stops the pull in MagnifiableObject::OnFrame.
    _isCollected = true;
    GameResults()->CollectLootBox(_lootBoxMissionData);
    PlaySound(_lootBoxMissionData->Rarity);
    if (::Vazi* ball = VaziExtensions::FindVazi(collector, true)) GiveOrbs.Give(Node().Position(), ball, 1);
}

void LootBox::PlaySound(Data::LootBoxRarity rarity) {
    using enum Data::LootBoxRarity;
    // Any other rarity plays the Bronze sound.
    bool hasOwnSound = rarity == Silver || rarity == Gold || rarity == Crystal;
    SoundManager::Instance()->PlaySound("SFX/Game/LootChest_Collect_" + NameOf(hasOwnSound ? rarity : Bronze));
}
