#include "backend/user/FailurePopup.h"

#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "backend/user/UserSurroundings.h"
#include "engine/data/TextFormat.h"
#include "engine/ui/text/TextBlock.h"

namespace {
std::string Translate(const std::string& key) { return UserSurroundings::Current().Translate(key); }
}  // namespace

std::string GetErrorCodeString(const Failure& failure) {
    return "\n\n<color=#0F7BC4>" + FormatText(Translate("Common_ServerError"), {int64_t(failure.Code)}) + "</color>";
}

std::string ToString(const Failure& failure) {
    if (failure.Code == FailureCodes::Unknown) return failure.Message;
    const auto& limits = GameConfigurationManager::Instance()->Player;  // for those that speak of names
    std::string text = Translate("BackendError_" + std::to_string(int(failure.Code)));
    return FormatText(text, {limits.MinNameChar, limits.MaxNameChar}) + GetErrorCodeString(failure);
}

void Popup(const Failure& failure) {
    UserSurroundings& screens = UserSurroundings::Current();
    screens.HideWait();
    // A bare message may hold anything, also what looks like mark-up.
    bool isBare = failure.Code == FailureCodes::Unknown;
    screens.ShowFailure(isBare ? TextBlock::Escape(failure.Message) : ToString(failure));
}

void PopupTryRepair(const Failure& failure, FailureRepairType type) {
    bool isBackendError = failure.Code == FailureCodes::BackendSdk_Error;
    if (isBackendError && type == FailureRepairType::UserServerData)
        UserManager::Instance()->Load(UserManager::Providers::Server);
    else if (isBackendError || failure.Code == FailureCodes::LootBox_LootBoxNotFound)
        OnRepairLootBoxes();
    else
        Popup(failure);
}
