/*
 * Drives the popups around a player's account in a started game: renaming, level ups, linking and
 * settings. The tests boot to the main menu through BootToMenu, fetch a popup from the shared
 * container, act on it by taps or by setting its widgets, and judge it by visibility, texts and
 * the player's data. Shows and Press put a wait before an action, because a popup may still be
 * queued or moving in. Tests that Kill the game boot again before they look at what was kept.
 */
#include <gmock/gmock.h>

#include "backend/records/Cheats.h"
#include "backend/records/Tuning.h"
#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "engine/core/Application.h"
#include "engine/data/Files.h"
#include "engine/data/TextFormat.h"
#include "metagame/Meta.h"
#include "presentation/audio/VolumeChannels.h"
#include "screens/UIController.h"
#include "screens/main/profile/PopupChangeName.h"
#include "screens/main/profile/PopupLevelUp.h"
#include "screens/main/settings/PopupAudioSettings.h"
#include "screens/main/settings/PopupControlSettings.h"
#include "screens/main/settings/PopupLinkSettings.h"
#include "services/LocalGameServices.h"
#include "services/StandIn.h"
#include "support/StartedGame.h"

namespace {

class AccountPopups : public StartedGame {
protected:
    // Written in the constructor, so it is on disk before a test body calls Boot. The GainXP cheat
    // of the level test relies on it.
    AccountPopups() { Files::Write("settings.json", R"({"backend": {"cheats": true}})"); }

    static UIPopupContainer& Popups() { return *UIPopupContainer::Instance(); }

    // Whatever greets a returning player is closed.
    void BootToMenu(Player player = Player::Seasoned) {
        Boot(player);
        // Closes one popup a second, since the next in the queue may need a moment to appear. The
        // loop ends at the first second after which nothing is visible.
        for (Wait(1); Popups().HasVisiblePopup(); Wait(1)) Popups().CloseCurrentPopup();
    }

    // Visible alone is not enough: a popup that is still animating counts as not yet shown.
    [[nodiscard]] bool Shows(const PopupBase* popup) {
        return Until([=] { return popup->IsVisible() && !popup->IsAnimating(); }, 15);
    }

    // The button's path starts with the popup's own name, so a button of the same name elsewhere
    // is not hit. A failed assertion leaves just this helper, and the test goes on with the
    // failure recorded.
    void Press(const PopupBase* popup, const std::string& button) {
        ASSERT_TRUE(Shows(popup)) << popup->Node().Name();
        Tap(popup->Node().Name() + "/" + button);
    }
};

}  // namespace

TEST_F(AccountPopups, AForcedNameHasNoWayOutButAGoodName) {
    BootToMenu();
    PopupChangeName& popup = *Popups().PopupChangeName;
    int hidden = 0;
    popup.ForceNameChange = true;
    popup.Show([&] { ++hidden; });
    // Back must leave a forced popup standing, and the missing close button shuts the other way
    // out.
    popup.Back();
    ASSERT_TRUE(Shows(&popup));
    EXPECT_FALSE(FindShown("PopupChangeName/CloseButton"));
    EXPECT_EQ(popup.InputName->Text(), "Marmalade") << "for who has no keyboard";

    const auto& limits = Meta::Config().Player;
    // Pairs a bad name with the key of the text it must bring up. The second is one character over
    // the limit. The last is rude besides being long, and the text expected is the one for an
    // invalid name, not the one for the count.
    const std::pair<std::string, std::string> faults[] = {
        {"", "UIChangeName_CharCountError"},
        {std::string(size_t(limits.MaxNameChar) + 1, 'x'), "UIChangeName_CharCountError"},
        {"é", "BackendError_307"},
        {"this is far too long, shit", "UIChangeName_InvalidName"}};
    for (const auto& [name, textKey] : faults) {
        popup.InputName->SetText(name);
        Tap("ApplyButton");
        EXPECT_EQ(TextOf("InvalidNameText"),
                  FormatText(Meta::Translate(textKey), {limits.MinNameChar, limits.MaxNameChar}))
            << name;
    }

    popup.InputName->SetText("Chutney");
    // A good name with a failing backend: the popup has to stay and the player keeps the old name,
    // so the change must wait for the reply.
    StandIn::Set("Backend.User_ChangeName", {.Fail = "away"});
    Tap("ApplyButton");
    Wait(1);
    EXPECT_TRUE(popup.IsVisible());
    EXPECT_EQ(Meta::Player().DisplayName, "Marmalade");

    // Empty settings lift the failure. "Chutney" is still in the input, so the next tap is a plain
    // retry.
    StandIn::Set("Backend.User_ChangeName", {});
    Tap("ApplyButton");
    ASSERT_TRUE(Until([&] { return hidden == 1; }));
    EXPECT_EQ(Meta::Player().DisplayName, "Chutney");
    EXPECT_FALSE(popup.ForceNameChange);
}

TEST_F(AccountPopups, AnotherNameCostsWhatTheButtonSaysAndTheSameNameNothing) {
    BootToMenu();
    PopupChangeName& popup = *Popups().PopupChangeName;
    const int rez = Currencies::Rez(), price = Meta::Config().Player.NameChangeRezPrice;
    // The first round enters the name the player already has and pays 0, the second pays the
    // price. Both compare with the balance read before the loop, which works because the first
    // round leaves it alone.
    for (auto [name, paid] : {std::pair(Meta::Player().DisplayName, 0), {"Chutney", price}}) {
        popup.Show();
        ASSERT_TRUE(Shows(&popup));
        EXPECT_THAT(TextOf("ApplyButton/Label"), testing::HasSubstr(std::to_string(price)));
        popup.InputName->SetText(name);
        Tap("ApplyButton");
        ASSERT_TRUE(Until([&] { return !popup.IsVisible(); }));
        EXPECT_EQ(Currencies::Rez(), rez - paid);
    }
}

TEST_F(AccountPopups, LevelsComeOneByOneAndTheReminderAfterTheLast) {
    BootToMenu();
    PopupLevelUp& levelUp = *Popups().PopupLevelUp;
    int ends = 0;
    levelUp.OnLevelUpsOver.Add(&levelUp, [&] { ++ends; });
    int experience = 0;
    // Adds what levels 12, 13 and 14 ask for, so that one gain crosses three levels at once and
    // the popup has to come up for 13, 14 and 15 in turn.
    for (int level : {12, 13, 14}) experience += int(UserManager::GetNextLevelXP(level));
    Ask(Backend::Request::Ask<Backend::Request::Response>("Cheats", Data::Cheat::CheatType::GainXP,
                                                          Data::GainAmountData{experience}));

    for (int level : {13, 14, 15}) {
        ASSERT_TRUE(Shows(&levelUp));
        EXPECT_THAT(TextOf("LabelLevelReached"), testing::HasSubstr(std::to_string(level)));
        Tap("PopupLevelUp/OkButton");
    }
    const auto& kept = dynamic_cast<LocalGameServices&>(IGameServicesManager::Current()).Kept();
    EXPECT_EQ(kept.Achievements.size(), 3u);

    Press(Popups().PopupLinkReminder.Get(), "CloseButton");
    Wait(1);
    // One call for the whole series, not one for each level.
    EXPECT_EQ(ends, 1);
}

TEST_F(AccountPopups, OnlyTheFirstLinkPaysAndAnotherDeviceChangesToTheLinkedPlayer) {
    BootToMenu();
    const std::string linked = Meta::PlayerID();
    const int rez = Currencies::Rez();
    for (const char* service : {"ButtonFacebook", "ButtonGooglePlay"}) {
        Popups().PopupLinkSettings->Show(false);
        Press(Popups().PopupLinkSettings.Get(), service);
        Press(Popups().PopupMessage, "OkButton");
        // The same sum is expected in both rounds: the first link adds the reward, the second must
        // add nothing to it.
        EXPECT_EQ(Currencies::Rez(), rez + Meta::Config().Player.LinkReward);
    }

    Kill();
    // Without this file the next boot makes another player. The check for a different ID below
    // keeps the last comparison from passing by itself.
    Files::Remove("game.json");
    BootToMenu(Player::New);
    ASSERT_NE(Meta::PlayerID(), linked);
    Popups().PopupLinkSettings->Show(false);
    Press(Popups().PopupLinkSettings.Get(), "ButtonFacebook");
    Press(Popups().PopupConfirmation, "OkButton");
    Press(Popups().PopupConfirmation, "OkButton");
    // Changing the player reloads the game. Waiting for the unloading first matters, as IsLoaded
    // would otherwise still be true of the old game.
    ASSERT_TRUE(Until([] { return !IsLoaded(); }));
    ASSERT_TRUE(Until(IsLoaded));
    EXPECT_EQ(Meta::PlayerID(), linked);
}

TEST_F(AccountPopups, TheHubComesBackLast) {
    BootToMenu();
    PopupBase* hub = Popups().PopupSettings.Get();
    PopupBase* audio = Popups().PopupAudioSettings.Get();
    hub->Show();
    Press(hub, "ButtonAudio");
    ASSERT_TRUE(Shows(audio));

    Popups().PopupMessage->Show("In between");
    Wait(1);
    // Neither may be seen: the message takes the audio popup's place, and the hub must not slip in
    // beneath it.
    EXPECT_FALSE(hub->IsVisible() || audio->IsVisible());
    Tap("PopupMessage/OkButton");
    EXPECT_TRUE(Shows(hub));
}

TEST_F(AccountPopups, TheSizeOfTheControlsAndTheVolumesOutlastAGameThatEndsOverThem) {
    BootToMenu();
    PopupControlSettings& controls = *Popups().PopupControlSettings;
    controls.Show();
    ASSERT_TRUE(Shows(&controls));
    controls.SliderScale->SetValue(0.8f);
    Tap("PopupControlSettings/CloseButton");

    PopupAudioSettings& audio = *Popups().PopupAudioSettings;
    audio.Show();
    ASSERT_TRUE(Shows(&audio));
    // The volume is the square root of the slider's value: 0.04, 0.09 and 0.16 come back below as
    // 0.2, 0.3 and 0.4.
    audio.SliderMusic->SetValue(0.04f);
    audio.SliderSounds->SetValue(0.09f);
    audio.SliderVoices->SetValue(0.16f);
    // The audio popup is not closed before the game ends, so the values have to be kept without
    // its closing.
    Application::SetPaused(true);
    Frames(1);
    Application::SetPaused(false);

    Kill();
    BootToMenu();
    EXPECT_FLOAT_EQ(PopupControlSettings::Scale(), 0.8f);
    for (auto [channel, volume] :
         {std::pair{AudioChannels::Music, 0.2f}, {AudioChannels::SFX, 0.3f}, {AudioChannels::Voice, 0.4f}}) {
        EXPECT_FLOAT_EQ(VolumeChannels::GetVolume(channel), volume) << NameOf(channel);
        // Back to full, so that the low volumes do not stay set. EXPECT above, unlike ASSERT, lets
        // this run after a mismatch too.
        VolumeChannels::SetVolume(channel, 1);
    }
}
