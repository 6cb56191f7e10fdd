#pragma once
#include "engine/Engine.h"
#include "metagame/Meta.h"
#include "presentation/localization/TextEditing.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"

// What the screens about other players all reach for. For their source files only.
namespace SocialScreens {

// Of a long list that is made anew: more than fit on the screen, and few enough for a frame.
constexpr int RowsPerFrame = 5;

inline UIPopupContainer& Popups() { return *UIPopupContainer::Instance(); }
inline UIWaitForServer& WaitWindow() { return *UIController::Instance()->UIWaitForServer; }

inline std::string Format(std::string_view key, std::initializer_list<FormatArgument> arguments) {
    return TranslationSystem::Instance().FormatString(key, arguments);
}
inline void ShowMessage(std::string_view key, std::initializer_list<FormatArgument> arguments = {}) {
    Popups().PopupMessage->Show(Format(key, arguments));
}

std::string CountOfMost(int count, int most, int countSizePercent);  // "3/5", the count larger
std::string ChallengesLeftToday(int countSizePercent);

// A skin that the configuration lacks leaves its picture as it is.
void ShowSkins(Image& ball, int torvekSkin, Image& rider, int lunsaSkin);
void ScrollToTop(Rectangle& list);  // the content of a scroll view

}  // namespace SocialScreens
