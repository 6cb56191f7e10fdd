/*
 * Turns a Failure into text for the player, and decides whether to show it or to load the damaged
 * data anew. PopupTryRepair tries the repair first and falls back to Popup, which logs the
 * message, takes away the wait screen and shows the text.
 */
#include "backend/user/FailurePopup.h"

#include "backend/request/Contract.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "backend/user/UserSurroundings.h"
#include "engine/core/Log.h"
#include "engine/ui/text/TextBlock.h"
#include "presentation/localization/TranslationSystem.h"

std::string GetErrorCodeString(const Failure& failure) {
    return "\n\n<color=#0F7BC4>" +
           TranslationSystem::Instance().FormatString("Common_ServerError", {int64_t(failure.Code)}) + "</color>";
}

std::string ToString(const Failure& failure) {
    if (failure.Code == FailureCodes::Unknown) return TextBlock::Escape(failure.Message);  // it may hold anything
    // A missing reply comes as a general SDK error and is known only by its message. It gets the
    // text for Timeout, while the code shown below that text stays the original one.
    const bool isLate = failure.Code == FailureCodes::BackendSdk_Error &&
                        failure.Message.find(Backend::NoReplyInTime) != std::string::npos;
    const auto& limits = GameConfigurationManager::Instance()->Player;  // for those that speak of names
    std::string key = "BackendError_" + std::to_string(int(isLate ? FailureCodes::Timeout : failure.Code));
    return TranslationSystem::Instance().FormatString(key, {limits.MinNameChar, limits.MaxNameChar}) +
           GetErrorCodeString(failure);
}

void Popup(const Failure& failure) {
    UserSurroundings& screens = UserSurroundings::Current();
    if (!failure.Message.empty()) Log::Info("{}: {}", NameOf(failure.Code), failure.Message);  // is of no language
    screens.HideWait();
    screens.ShowFailure(ToString(failure));
}

bool TryRepair(const Failure& failure, FailureRepairType type) {
    // An SDK error reloads what `type` names. A loot box that was not found reloads the loot boxes
    // whatever the type. True means that a reload was asked for, not that it has succeeded.
    const bool isBackendError = failure.Code == FailureCodes::BackendSdk_Error;
    if (isBackendError && type == FailureRepairType::UserServerData)
        UserManager::Instance()->Load(UserManager::Providers::Server);
    else if (isBackendError || failure.Code == FailureCodes::LootBox_LootBoxNotFound)
        OnRepairLootBoxes();
    else
        return false;
    return true;
}

void PopupTryRepair(const Failure& failure, FailureRepairType type) {
    if (!TryRepair(failure, type)) Popup(failure);
}
