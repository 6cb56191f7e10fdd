/*
 * Keeps one card for each skin it has listed and runs both characters through the same code by
 * means of two Side records. RefreshSkinItems fills and sorts the cards, then FollowBackend adopts
 * the worn skins. A click on an unlocked card ends in SetCurrentSkin, which changes the pictures
 * at once and starts a timer; SavePicks sends the pick when the timer runs out, the screen hides
 * or the app pauses. Current and BackendEquipped differ while a pick is unsaved, and AnswersToCome
 * counts the requests under way.
 */
#include "screens/store/skins/UISkins.h"

#include "backend/request/Request.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "metagame/shop/ShopManager.h"
#include "metagame/shop/SkinsManager.h"
#include "platform/Device.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "presentation/widgets/ActionButtonVisual.h"
#include "presentation/widgets/UIAutoScrollRect.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/store/skins/SkinOrder.h"
#include "simulation/rider/LunsaSkin.h"
#include "simulation/rider/VaziSkin.h"

ENUMERATION(SkinSection, Torvek, Lunsa, Sweat)
RECORD(SkinSectionVisual, void, SkinSection, SkinList, ImageTitle, Button, Notification, TextSubtitle, TranslateText)
COMPONENT(UISkins, UIWindow, SkinItemTemplate, (ButtonSkins, OptionalReference), (NotificationSkins, OptionalReference),
          LabelSubtitle, LabelUnlockedCount, SkinSectionVisuals, AnimationSectionTitle, ImageTorvekPreview,
          ImageLunsaPreview, ImageTorvekMenuBar, ImageLunsaMenuBar, LabelCurrentTorvekSkinName,
          LabelCurrentLunsaSkinName, LabelCurrentTorvekSkinNameRect, LabelCurrentLunsaSkinNameRect,
          ButtonTorvekSkinLoreVideo, ButtonLunsaSkinLoreVideo, ButtonTorvekSkinLoreVideoPadding,
          ButtonLunsaSkinLoreVideoPadding, AnimationEquipTorvekSkin, AnimationEquipLunsaSkin, TorvekSkinsContainer,
          LunsaSkinsContainer, TorvekAutoScrollRect, LunsaAutoScrollRect, ShowTorvekSkins, ShowLunsaSkins,
          ShowSweatSkins, WatchTorvekSkinLoreVideo, WatchLunsaSkinLoreVideo)

// ---- pictures of skins, for every screen ----

std::shared_ptr<Texture> UISkins::GetVaziTexture(const std::string& skinName) {
    return VaziSkin::GetVaziTexture(skinName);
}

std::shared_ptr<Sprite> UISkins::GetVaziPreviewSprite(const std::string& skinName) {
    const std::shared_ptr<Texture> texture = GetVaziTexture(skinName);
    // The null passes on to CanCreateSkinItem, which keeps a skin without a picture out of the
    // list.
    return texture ? Sprite::Of(texture) : nullptr;
}

std::shared_ptr<Sprite> UISkins::GetLunsaPreviewSprite(const std::string& skinName) {
    return LunsaSkin::GetLunsaPreviewSprite(skinName);
}

std::shared_ptr<Sprite> UISkins::GetPreviewSprite(const Data::SkinConfigData& skin) {
    const bool isBall = SkinsManager::IsTorvekSkin(skin.ID);
    return isBall ? GetVaziPreviewSprite(skin.TextureName) : GetLunsaPreviewSprite(skin.TextureName);
}

// ---- its life ----

void UISkins::OnWake() {
    // The two Side records are filled before anything else here uses them; their Section also
    // tells ListSkin which tab to count in.
    _torvek = {.Section = SkinSection::Torvek,
               .Preview = ImageTorvekPreview,
               .MenuBar = ImageTorvekMenuBar,
               .Name = LabelCurrentTorvekSkinName,
               .NameRect = LabelCurrentTorvekSkinNameRect,
               .VideoButton = ButtonTorvekSkinLoreVideo,
               .VideoPadding = ButtonTorvekSkinLoreVideoPadding,
               .EquipAnimation = AnimationEquipTorvekSkin,
               .Container = TorvekSkinsContainer,
               .AutoScroll = TorvekAutoScrollRect};
    _lunsa = {.Section = SkinSection::Lunsa,
              .Preview = ImageLunsaPreview,
              .MenuBar = ImageLunsaMenuBar,
              .Name = LabelCurrentLunsaSkinName,
              .NameRect = LabelCurrentLunsaSkinNameRect,
              .VideoButton = ButtonLunsaSkinLoreVideo,
              .VideoPadding = ButtonLunsaSkinLoreVideoPadding,
              .EquipAnimation = AnimationEquipLunsaSkin,
              .Container = LunsaSkinsContainer,
              .AutoScroll = LunsaAutoScrollRect};
    // The name grows by what the row saves when the padding replaces the button. With a name of
    // 300, a button of 80 and a padding of 20 it becomes 360, and both rows add up to 380. The
    // ball's widths serve for both characters.
    _labelCurrentNameSizeWithVideo = _torvek.NameRect->Width();
    _labelCurrentNameSizeWithPadding =
        _labelCurrentNameSizeWithVideo + _torvek.VideoButton->Width() - _torvek.VideoPadding->Width();
}

void UISkins::OnStart() {
    // The subtitle is translated in ShowSection, so a new language needs the head drawn again.
    TranslationSystem::Instance().OnLanguageChanged.Add(this, [this] { _lastSectionIndex = -1; });
    if (!SkinsManager::Instance()) return;  // a level that is tried out has no progression
    SkinsManager::Instance()->OnUpdateSkins.Add(this, &UISkins::RefreshSkinItems);
    ShopManager::Instance()->OnUpdateShop.Add(this, &UISkins::RefreshSkinItems);
    // A reload replaces the records that the cards hold.
    UserManager::Instance()->OnUserDataCloudLoad.Add(this, [this] {
        // With no cards yet there is nothing to renew, and OnShow fills the list when it finds it
        // empty.
        if (!_skinItems.empty()) RefreshSkinItems();
    });
}

void UISkins::OnShow() {
    if (_skinItems.empty()) RefreshSkinItems();  // the shop has not answered yet
    _lastSectionIndex = -1;
    // RefreshSkinItems may just have started these through SetCurrentSkin; opening the screen is
    // not a pick.
    for (Side* side : {&_torvek, &_lunsa}) side->EquipAnimation->Stop();
    ShowSection();
}

void UISkins::OnHide() { SavePicks(); }

void UISkins::OnAppPaused(bool paused) {
    if (paused) SavePicks();  // it may not come back
}

void UISkins::SavePicks() {
    // Infinity switches the timer off until the next SetCurrentSkin.
    _settlesAt = std::numeric_limits<double>::infinity();
    for (Side* side : {&_torvek, &_lunsa}) {
        if (side->Current == side->BackendEquipped) continue;
        // Set before the answer comes, so that a second call in the meantime does not send the
        // same pick twice. A different pick is still sent, and then AnswersToCome reaches 2.
        side->BackendEquipped = side->Current;
        ++side->AnswersToCome;
        auto repair = [side](const Failure& failure) {
            --side->AnswersToCome;
            // A refresh that comes first stores the worn skin here but leaves Current alone, so
            // the player's pick survives the failure.
            side->BackendEquipped = nullptr;  // so that it is sent once more
            PopupTryRepair(failure, FailureRepairType::UserServerData);
        };
        SkinsManager::Instance()->SetSkin(side->Current->ConfigData->ID, {this, [side] { --side->AnswersToCome; }},
                                          {this, repair});
    }
}

void UISkins::Back() { UIController::Instance()->LevelsMenu->ScrollToFirstLootBoxLevel(); }

void UISkins::OnFrame() {
    if (ButtonSkins) ButtonSkins->OverrideIsPressedDown = IsVisible();
    // Each pick moves the deadline: picks at 10.0 and 10.6 seconds lead to one save at 11.6, of
    // the last pick alone.
    if (Time::RealNow() >= _settlesAt) SavePicks();
    // The tab buttons just set _currentSectionIndex; the change takes effect here, on the next
    // frame.
    if (IsVisible() && _currentSectionIndex != _lastSectionIndex) ShowSection();
}

void UISkins::ShowSection() {
    AnimationSectionTitle->Play();
    for (const SkinSectionVisual& tab : SkinSectionVisuals) {
        // Tabs are matched by their section value here, while ListSkin finds them by position, so
        // the two must agree.
        const bool isShown = int(tab.SkinSection) == _currentSectionIndex;
        tab.SkinList->SetVisible(isShown);
        tab.Button->OverrideIsPressedDown = isShown;
        tab.ImageTitle->SetActive(isShown);
        if (!isShown) continue;
        LabelSubtitle->SetText(tab.TranslateText ? Meta::Translate(tab.TextSubtitle) : tab.TextSubtitle);
        LabelUnlockedCount->SetText(
            fmt::format("{}/<size=70%>{}", tab.CurrentSkinUnlockedCount, tab.CurrentSkinTotalCount));
    }
    // Marks the head as drawn; without it OnFrame would restart the title animation on every
    // visible frame.
    _lastSectionIndex = _currentSectionIndex;
}

// ---- the lists ----

void UISkins::RefreshSkinItems() {
    for (SkinSectionVisual& tab : SkinSectionVisuals) {
        tab.Notification->SetActive(false);
        // ListSkin adds to these counts and can only switch a notification on, so each refresh has
        // to start from zero.
        tab.CurrentSkinUnlockedCount = tab.CurrentSkinTotalCount = 0;
    }
    for (const auto& [id, skin] : Meta::Config().Skins.SkinsData)
        if (skin && IsSkinListed(*skin) && CanCreateSkinItem(*skin)) ListSkin(*skin);
    // Sorted before FollowBackend, which may scroll to a card and needs it in its final place.
    Sort();

    const SkinsManager& skins = *SkinsManager::Instance();
    FollowBackend(_torvek, skins.CurrentTorvekSkinID(), skins.DefaultTorvekSkinID());
    FollowBackend(_lunsa, skins.CurrentLunsaSkinID(), skins.DefaultLunsaSkinID());
    RefreshNotification();
    // The counts in the head may have changed although the tab has not.
    _lastSectionIndex = -1;
}

void UISkins::ListSkin(const Data::SkinConfigData& skin) {
    const Side& side = SkinsManager::IsTorvekSkin(skin.ID) ? _torvek : _lunsa;
    // Creates an empty entry for a new skin. A card that exists is used again, so the pointers in
    // Current and BackendEquipped still hold after a refresh.
    Ref<UISkinItem>& card = _skinItems[skin.ID];
    if (!card) {
        card = Clone(SkinItemTemplate, side.Container);
        card->Node().SetName(skin.TextureName);
    }
    card->Init(SkinsManager::Instance()->GetSkinDataFromID(skin.ID), UISkinItem::Context::UISkins);

    // The position in SkinSectionVisuals must equal the enum value: 0 for Torvek, 1 for Lunsa. No
    // skin is filed under Sweat, so that tab's counts stay at zero.
    SkinSectionVisual& tab = SkinSectionVisuals.at(size_t(side.Section));
    if (card->IsReadyToUnlock()) tab.Notification->SetActive(true);
    if (card->IsUnlocked) ++tab.CurrentSkinUnlockedCount;
    ++tab.CurrentSkinTotalCount;
}

// What the player has picked stays, also when the answer to an earlier pick comes late. Only a choice that the backend
// has from elsewhere shows here.
void UISkins::FollowBackend(Side& side, int wornID, int defaultID) {
    // A worn skin without a card falls back to the default one; if that has no card either, the
    // side stays as it is.
    UISkinItem* worn = _skinItems.ValueOr(wornID, _skinItems.ValueOr(defaultID, nullptr));
    // While a save is under way the record may still name the older skin, so it must not replace
    // the pick.
    if (!worn || side.AnswersToCome > 0) return;
    // Must be read before the exchange below overwrites BackendEquipped.
    const bool isPickedAnew = side.Current != side.BackendEquipped;
    // With A both picked and saved, a backend that reports B switches the screen to B. With C
    // picked but unsaved, B is only noted: C stays, and is still sent because it differs from B.
    if (std::exchange(side.BackendEquipped, worn) == worn || isPickedAnew) return;
    // This starts the timer too, but SavePicks then finds Current equal to BackendEquipped and
    // sends nothing.
    SetCurrentSkin(worn);
    if (IsVisible()) side.AutoScroll->ScrollTo(&worn->Node());
}

void UISkins::Sort() {
    std::vector<UISkinItem*> cards;
    for (const auto& [id, card] : _skinItems) cards.push_back(card);
    std::ranges::sort(cards, [](const UISkinItem* a, const UISkinItem* b) {
        return IsSkinListedBefore(*a->ConfigData, *b->ConfigData);
    });
    // Moving each card to the end in sorted order leaves its container in that order. Cards of
    // both characters go through one list, as only the order within a container matters.
    for (UISkinItem* card : cards) card->Node().MoveToLast();
}

void UISkins::RefreshNotification() {
    bool isAnyReady = false;
    for (const auto& [id, card] : _skinItems) isAnyReady = isAnyReady || card->IsReadyToUnlock();
    // The button and its mark are optional references, so the screen also works without them.
    if (NotificationSkins) NotificationSkins->SetActive(isAnyReady);
}

// ---- the stage ----

void UISkins::SetCurrentSkin(UISkinItem* card) {
    constexpr double SecondsToSettle = 1;
    _settlesAt = Time::RealNow() + SecondsToSettle;
    Side& side = SideOf(*card);
    // Compared before Current is replaced below. Filling the hidden screen or picking the same
    // card again makes no sound.
    if (IsVisible() && side.Current != card)
        SoundManager::Instance()->PlaySound(card->IsTorvekSkin ? SoundIDs::UI::Skin_Equip_Torvek
                                                               : SoundIDs::UI::Skin_Equip_Lunsa);
    side.Current = card;
    side.Preview->SetSprite(card->Sprite);
    side.MenuBar->SetSprite(card->Sprite);
    // Skin 12 gets the text "Skin_12", built from the ID and not from the configured texture name.
    side.Name->Text = "Skin_" + std::to_string(card->ConfigData->ID);
    side.EquipAnimation->Play();

    const bool hasVideo = !card->ConfigData->VideoUrl.empty();
    // Exactly one of the button and the padding is active, and the name's width is chosen to
    // match.
    side.VideoButton->Node().SetActive(hasVideo);
    side.VideoPadding->Node().SetActive(!hasVideo);
    const float width = hasVideo ? _labelCurrentNameSizeWithVideo : _labelCurrentNameSizeWithPadding;
    side.NameRect->SetSize({width, side.NameRect->Height()});
}

void UISkins::WatchSkinLoreVideo(const UISkinItem* card) {
    UIPopupContainer::Instance()->PopupConfirmation->Show(
        Meta::Translate("UISkins_WatchLoreVideo"),
        [address = card->ConfigData->VideoUrl] { Device::Current().OpenAddress(address); });
}
