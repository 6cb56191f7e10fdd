/*
 * Helpers shared by the social screens: rich text for a count out of a maximum, the challenges
 * left for today, the skin pictures of ball and rider, and a list's return to its top.
 */
#include "screens/social/SocialScreens.h"

#include "metagame/shop/SkinsManager.h"
#include "metagame/social/FriendManager.h"
#include "screens/store/skins/UISkins.h"

namespace SocialScreens {

namespace {
void ShowSkin(Image& image, int skinID) {
    const SkinsManager::Definition skin = SkinsManager::Instance()->GetSkinConfigFromID(skinID);
    if (!skin) return;
    // A known skin without a preview also leaves the old picture standing.
    if (std::shared_ptr<Sprite> preview = UISkins::GetPreviewSprite(*skin)) image.SetSprite(preview);
}
}  // namespace

// For 3, 5 and 150 this gives "<size=150%>3</size>/5".
std::string CountOfMost(int count, int most, int countSizePercent) {
    return fmt::format("<size={}%>{}</size>/{}", countSizePercent, count, most);
}

std::string ChallengesLeftToday(int countSizePercent) {
    const int left = FriendManager::Instance()->ChallengesRemaining();
    const int most = Meta::Config().Challenges.MaxChallengeSentPerDay;
    return Format("UIChallenge_Remaining", {CountOfMost(left, most, countSizePercent)});
}

void ShowSkins(Image& ball, int torvekSkin, Image& rider, int lunsaSkin) {
    ShowSkin(ball, torvekSkin);
    ShowSkin(rider, lunsaSkin);
}

void ScrollToTop(Rectangle& list) {
    list.SetAnchoredPosition({list.AnchoredPosition().x, 0});
    // Movement still under way in the scroll view could otherwise carry the list off the top
    // again.
    if (ScrollView* view = list.Node().GetInParents<ScrollView>()) view->StopMovement();
}

}  // namespace SocialScreens
