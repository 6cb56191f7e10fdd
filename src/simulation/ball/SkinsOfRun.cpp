/*
 * Picks the pair by the first case that fits: the opponent of an event, the sender's side of a
 * challenge, a replayed event run, and last the player's own skins.
 */
#include "simulation/ball/SkinsOfRun.h"

#include "level/run/LevelManager.h"
#include "metagame/shop/SkinsManager.h"
#include "metagame/events/EventManager.h"

SkinsOfRun SkinsOfRun::Find(bool isGhostReplay) {
    SkinsManager* skins = SkinsManager::Instance();
    if (!skins) return {};
    auto of = [&](int torvek, int lunsa) {
        return SkinsOfRun{skins->GetSkinConfigFromID(torvek), skins->GetSkinConfigFromID(lunsa)};
    };

    LevelManager* run = LevelManager::Instance();
    if (run && isGhostReplay && run->CurrentEventData) {
        EventManager* events = EventManager::Instance();
        auto opponent = events ? events->GetEventOpponent(run->CurrentEventData->GUID) : nullptr;
        // An opponent who is not found leaves both empty; the player's own skins are not used in
        // his place.
        return opponent ? of(opponent->TorvekSkin, opponent->LunsaSkin) : SkinsOfRun{};
    }
    if (run && isGhostReplay && run->CurrentChallengeData)
        return of(run->CurrentChallengeData->TorvekFromSkin, run->CurrentChallengeData->LunsaFromSkin);
    // This case does not ask for isGhostReplay, but a ghost with event or challenge data never
    // gets here.
    if (run && run->PlayMode == LevelManager::PlayModes::ReplayEvent && run->ReplayInfo)
        return of(run->ReplayInfo->TorvekSkin, run->ReplayInfo->LunsaSkin);
    return {skins->CurrentTorvekSkinConfig(), skins->CurrentLunsaSkinConfig()};
}
