// The player's account from one start to the next, with the game's own backend and sign-in services.
#include <filesystem>

#include "backend/ScriptedClient.h"
#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "services/LocalSignIn.h"
#include "services/LocalWordFilter.h"
#include "services/StandIn.h"
#include "services/backend/LocalBackend.h"
#include "support/GameContent.h"

using Services = UserManager::Services;

namespace {

// Plays several starts of the program within one test. The device's files and the backend's
// database both outlive a launch, so a test can damage or remove one side and see what the other
// restores.
class SigningIn : public ScriptedGame {
protected:
    SigningIn() {
        UseGameContent();
        WordFilter::Use(std::make_shared<LocalWordFilter>());
        for (auto provider : {SignIn::Provider::GooglePlay, SignIn::Provider::GameCenter, SignIn::Provider::Facebook})
            SignIn::Use(provider, std::make_shared<LocalSignIn>(provider));
    }
    ~SigningIn() override {
        StandIn::Reset();
        Resources::SetRoots({});
    }

    // Ends the program that runs, if any.
    UserManager& Launch(const std::string& database = "backend.db") {
        Loop::Clear();
        // The new backend is constructed before Use is entered. Without this line the old one
        // would still be in place while the new one opens the same database.
        BackendClient::Use(nullptr);
        BackendClient::Use(
            std::make_shared<LocalBackend>(host::Server::Options{Files::DataFolder() + "/" + database}, 0.f));
        return *SceneObject::Create("user")->Add<UserManager>();
    }
    // What the device knows of him afterwards.
    Data::User::User AsGuest(UserManager& manager) {
        manager.GuestLogin([this](const Failure& failure) { GaveUp.push_back(failure); });
        // Closing the question counts as the player's answer; a new player's login does not go on
        // before that.
        Around->IsConsentOpen = false;
        Frames(15);
        // The next steps of a test cut, delete or reload game.json, so pending writes have to be
        // done by then.
        Files::Finish();
        // Returned by value, so that a test can still compare the ids and names after a later
        // launch has replaced the manager.
        return *manager.User;
    }
    ResultOf<BackendReply> Await(const RoutineOf<BackendReply>& request) {
        auto run = request.Run();
        // The result is read right after this wait, so the request has to be resolved within it.
        Wait(6);
        return run->Result();
    }
    // Makes the device forget the player, while the account stays in the backend's database.
    static void DeleteHisFile() { Files::Remove("game.json"); }

    std::vector<Failure> GaveUp;
};

}  // namespace

TEST_F(SigningIn, SurvivesTheLossOfEitherSide) {
    Data::User::User first = AsGuest(Launch());
    EXPECT_TRUE(first.Server->HasGuestAccount);

    // Cutting the file to 100 bytes damages it. The same account must come back, and the player
    // must not count as new.
    std::filesystem::resize_file(Files::DataFolder() + "/game.json", 100);
    EXPECT_EQ(AsGuest(Launch()).BackendPlayerID, first.BackendPlayerID);
    EXPECT_FALSE(UserManager::Instance()->IsNewUser);

    // An empty database knows nobody, so the account is made again under the name that the device
    // remembers.
    Data::User::User again = AsGuest(Launch("empty.db"));
    EXPECT_TRUE(UserManager::BackendIsAuthenticated());
    EXPECT_EQ(again.Username, first.Username);
    EXPECT_EQ(again.Server->BackendPlayerID, again.BackendPlayerID);

    DeleteHisFile();
    // Here the device has forgotten him and the backend has not: he gets a second account and not
    // the first one's id.
    Data::User::User other = AsGuest(Launch());
    EXPECT_TRUE(UserManager::BackendIsAuthenticated());
    EXPECT_TRUE(UserManager::Instance()->IsNewUser);
    EXPECT_NE(other.BackendPlayerID, first.BackendPlayerID);
}

TEST_F(SigningIn, WithAWrongPasswordEndsInAFailure) {
    AsGuest(Launch());
    UserManager& manager = Launch();
    // The password is changed after the launch has loaded the record, so the login goes out with
    // the wrong one.
    manager.User->Password = "forgotten";
    AsGuest(manager);
    // The login is tried more than once, so its failure comes later than the frames that AsGuest
    // waits.
    Wait(8);
    EXPECT_EQ(GaveUp.size(), 1u);
    EXPECT_FALSE(UserManager::BackendIsAuthenticated());
}

TEST_F(SigningIn, WaitsForTheBackendAndEndsWhenThatSaysSo) {
    StandIn::Set("Backend", {.Fail = "offline"});
    UserManager& manager = Launch();
    manager.GuestLogin();
    Wait(10);
    // The question waits until the backend can be reached.
    EXPECT_FALSE(Around->IsConsentOpen);
    StandIn::Reset();
    Wait(1);
    // Checks that the question is open and answers it in one step. The rest of the test makes no
    // sense without it.
    ASSERT_TRUE(std::exchange(Around->IsConsentOpen, false));
    Frames(15);
    EXPECT_TRUE(UserManager::BackendIsAuthenticated());

    // A login that starts to fail while the player is signed in ends his session, and signing in
    // again clears that mark.
    StandIn::Set("Backend.Login", {.Fail = "elsewhere"});
    Wait(2);
    EXPECT_TRUE(manager.SessionTerminated);
    EXPECT_FALSE(UserManager::BackendIsAuthenticated());
    StandIn::Reset();
    AsGuest(manager);
    EXPECT_FALSE(manager.SessionTerminated);
}

TEST_F(SigningIn, EachLinkedServiceLeadsBackToThePlayer) {
    for (Services service : {Services::GooglePlay, Services::GameCenter, Services::Facebook}) {
        SCOPED_TRACE(NameOf(service));
        DeleteHisFile();
        UserManager& owner = Launch();
        std::string player = AsGuest(owner).BackendPlayerID;
        ASSERT_TRUE(Await(owner.Link(service)).IsSuccess());
        // The link succeeds but the claim of its reward fails. Loading the record later must bring
        // the reward all the same.
        StandIn::Set("Backend.User_ClaimLinkReward", {.Fail = "down"});
        owner.ClaimLinkReward();
        Frames(5);
        StandIn::Reset();
        owner.Load(UserManager::Providers::Server);  // he was promised it
        Frames(10);
        int reward = Currencies::Rez();
        EXPECT_GT(reward, 0);

        DeleteHisFile();
        UserManager& recovered = Launch();
        // No guest login comes first: the device has no file, and the service alone leads to the
        // account.
        EXPECT_EQ(Await(recovered.Recover(service)).AsValue().UserId(), player);
        EXPECT_THAT(recovered.LinkedServices, testing::ElementsAre(service));
        // The balance is the same as before, so recovering does not pay the reward a second time.
        EXPECT_EQ(Currencies::Rez(), reward);

        DeleteHisFile();
        UserManager& other = Launch();
        AsGuest(other);
        // The service already belongs to the first player, so linking it to this new account is
        // refused.
        EXPECT_THAT(Await(other.Link(service)).AsFailure().Message,
                    testing::HasSubstr(Backend::IdentityOfAnotherPlayer));
        // Connecting after the switch leaves the new guest account and ends in that of the first
        // player.
        other.SwitchAccount(service);
        EXPECT_TRUE(Await(other.Connect(service)).IsSuccess());
        EXPECT_EQ(other.User->Server->BackendPlayerID, player);
    }
}
