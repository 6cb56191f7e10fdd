#pragma once
#include "metagame/Manager.h"
#include "presentation/windows/PopupBase.h"
#include "screens/social/friends/FriendRows.h"

class ActionButtonVisual;
class TranslatedText;
struct Failure;

// Finds players in four ways, and asks them to be friends.
class PopupFriendSendRequest : public PopupBase {
public:
    enum class FriendRequestMode { PlayerName, FriendCode, Facebook, Random };

    Ref<ActionButtonVisual> ButtonPlayerName, ButtonFriendCode, ButtonFacebook, ButtonRandom;
    Ref<SceneObject> PlayerNamePanel, FriendCodePanel, FriendListPanel;
    Ref<FriendEntry> FriendEntryTemplate;
    Ref<Rectangle> FriendList, PlayerNameList;
    Ref<TranslatedText> Subtitle;
    Ref<InputField> InputPlayerName, InputFriendCode;
    Ref<Button> ButtonFind, ButtonSend;
    Ref<RichTextLabel> ButtonSendText;
    Ref<SceneObject> LabelNoResult;
    Ref<TranslatedText> NoResultText;

    void TogglePlayerNameMode();
    void ToggleFriendCodeMode();
    void ToggleFacebookMode();
    void ToggleRandomMode();
    void Refresh();
    void CleanPlayerNames();
    void CleanFacebook() { _facebookList.Clear(); }
    void CleanEntries() { _entryList.Clear(); }

    void FindFriend();
    void ValidateFriendCode();
    void Submit() override;  // looks for what is typed
    // "abcd-1234" and "abcd1234" are "ABCD1234"; none for any other form.
    static std::optional<std::string> ReadFriendCode(std::string typed);

    // These two also work while the popup is hidden.
    void SendFriendRequest(const std::string& friendCode);
    void ConfirmAddFriend(const Data::User::Public& player);

    void OnFrame() override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void SetMode(FriendRequestMode mode, std::string_view subtitleKey);
    FailureAnswer ExplainAndLeaveTab();
    void AddToList(FriendRows& rows, Rectangle& list, const Data::User::Public& player);
    void SortEntries();
    void Send(const Data::User::Public& player);
    static void ExplainRefusal(const Failure& failure, const std::string& playerID);

    bool _requesting = false;  // a code is being looked up
    FriendRequestMode _mode = FriendRequestMode::FriendCode;
    FriendRows _entryList, _facebookList, _playerNameList;
};
