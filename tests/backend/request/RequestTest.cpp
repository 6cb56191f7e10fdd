/*
 * Sends shop requests through a scripted client and checks what comes back to the caller, then
 * does the same for messages that the backend pushes. A component in the scene records whatever
 * reaches it, and the tests compare those records. A request without a scripted answer stays open,
 * so a test may set the answer before or after sending. Frames have to pass between sending and
 * looking, since replies arrive while the loop runs.
 */
#include "backend/request/Request.h"

#include "backend/ScriptedClient.h"
#include "backend/request/Messages.h"
#include "backend/request/ShopRequests.h"
#include "services/LocalDevice.h"

using namespace Backend::Request;

namespace {

class Caller : public Component {
public:
    std::vector<int> Balances;
    std::vector<Failure> Failures;
    // Holds XP amounts and, for a reward, -1, so that one list shows the order in which both kinds
    // arrived.
    std::vector<int> Gains;

    // Passing this to Match ties both callbacks to the component, so they are not called once it
    // is destroyed.
    void Buy() {
        Shop::BuyGoodRequest({.ShortCode = "chest", .CurrencyCode = "RUVIZAZ"})
            .Match(
                this, [this](const Shop::BuyGoodResponse& bought) { Balances.push_back(bought.RuvizazBalance); },
                [this](const Failure& failure) { Failures.push_back(failure); })
            .Run();
    }
    void OnGainXP(const Backend::GainXP& gain) { Gains.push_back(gain.Amount); }
    void OnReward() { Gains.push_back(-1); }
};

class Request : public ScriptedGame {
protected:
    // The scene object owns the component. After its node is destroyed this pointer must not be
    // used again.
    Caller* TheCaller = SceneObject::Create("caller")->Add<Caller>();
};

}  // namespace

COMPONENT(Caller, Component)

TEST_F(Request, IsSentByEachRunAndAnsweredOnce) {
    auto buy = Shop::BuyGoodRequest({.ShortCode = "chest"});
    // Ten frames pass without a run, to show that building a request sends nothing.
    Frames(10);
    EXPECT_EQ(Client->Sent.size(), 0u);
    buy.Run();
    auto second = buy.Run();
    Frames(10);
    EXPECT_EQ(Client->Sent.size(), 2u);
    EXPECT_FALSE(second->IsResolved());

    // The answer is set after both requests went out, and those that wait still get it.
    Client->On("Shop_BuyGood", {{"scriptData", {{"ruvizazBalance", 7}, {"time", 1'000}}}});
    Frames(3);
    EXPECT_TRUE(second->IsResolved());
    Shop::BuyGoodResponse bought = second->Result().AsValue();
    EXPECT_EQ(bought.RuvizazBalance, 7);
    EXPECT_EQ(bought.RezBalance, 0);  // not in the reply
    // The time in the reply counts milliseconds from 1970, so 1'000 is one second past the epoch.
    EXPECT_EQ(bought.Date(), DateTime::Of(1970, 1, 1, 0, 0, 1));
}

TEST_F(Request, AnswersNobodyWhoIsGone) {
    int answers = 0;
    auto run = Shop::BuyGoodRequest({}).Run(TheCaller, [&] { ++answers; }, [&] { ++answers; });
    Frames(2);
    Destroy(&TheCaller->Node());
    Client->On("Shop_BuyGood", {{"scriptData", {{"ruvizazBalance", 7}}}});
    Frames(3);
    // The run itself still resolves with the reply; the callbacks bound to the destroyed component
    // are what is dropped.
    EXPECT_TRUE(run->Result().IsSuccess());
    EXPECT_EQ(answers, 0);
}

TEST_F(Request, FailsWithTheReasonOfWhoeverRefused) {
    // A FAILURE object gives its own code and message. Other errors become BackendSdk_Error with
    // the error's JSON as the message, even where FAILURE is there but is no object.
    struct {
        JsonTree Reply;
        Failure Expected;
    } cases[] = {
        {{{"error", {{"FAILURE", {{"code", 51}, {"message", "x"}}}}}}, {FailureCodes::Currency_NotEnoughRez, "x"}},
        {{{"error", {{"DETAILS", "UNRECOGNISED"}}}}, {FailureCodes::BackendSdk_Error, R"({"DETAILS":"UNRECOGNISED"})"}},
        {{{"error", {{"FAILURE", "?"}}}}, {FailureCodes::BackendSdk_Error, R"({"FAILURE":"?"})"}},
    };
    for (const auto& [reply, expected] : cases) {
        Client->On("Shop_BuyGood", reply);
        TheCaller->Buy();
        Frames(3);
        EXPECT_EQ(TheCaller->Failures.back(), expected);
    }
    // An array in place of an object, text in place of a number, and no scriptData at all: each
    // has to end as a Json failure.
    for (const char* reply : {R"({"scriptData":[]})", R"({"scriptData":{"ruvizazBalance":"many"}})", "{}"}) {
        Client->On("Shop_BuyGood", JsonTree::parse(reply));
        TheCaller->Buy();
        Frames(3);
        EXPECT_EQ(TheCaller->Failures.back().Code, FailureCodes::Json) << reply;
        EXPECT_NE(TheCaller->Failures.back().Message, "");
    }
    // Three refusals and three unreadable replies make six, so no purchase was reported twice.
    EXPECT_EQ(TheCaller->Failures.size(), 6u);
    EXPECT_TRUE(TheCaller->Balances.empty());
}

TEST_F(Request, IsNotSentWhereNobodyCanAnswer) {
    Device::Use(std::make_shared<LocalDevice>());
    Client->IsAvailable = false;
    TheCaller->Buy();
    Frames(1);
    Enabled = false;
    // The client is still unavailable here, yet the failure is Disabled: that switch is asked
    // before the connection.
    TheCaller->Buy();
    Frames(1);
    Enabled = true;
    EXPECT_THAT(TheCaller->Failures,
                testing::ElementsAre(Failure{FailureCodes::NoInternetConnection, "ReachableThroughLocalNetwork"},
                                     Failure{FailureCodes::Disabled, ""}));
    EXPECT_TRUE(Client->Sent.empty());
}

TEST_F(Request, MessagesReachThoseWhoHandleThem) {
    Backend::OnMessage("User_GainXP", TheCaller, &Caller::OnGainXP);
    Backend::OnMessage("Reward_Acquired", TheCaller, &Caller::OnReward);
    Client->OnScriptMessage("User_GainXP", {{"Amount", 5}});
    Client->OnScriptMessage("User_GainXP", {{"Amount", "much"}});  // dropped
    Client->OnScriptMessage("Reward_Acquired", {});
    // Nobody in this test handles this message, and it must pass without effect.
    Client->OnScriptMessage("Friend_RejectRequest", {});
    EXPECT_THAT(TheCaller->Gains, testing::ElementsAre(5, -1));
    // The name differs from the known one in the case of its last letter. Registering for an
    // unknown name throws at once instead of waiting for a message that never comes.
    EXPECT_THROW(Backend::OnMessage("User_GainXp", TheCaller, &Caller::OnGainXP), std::logic_error);
}
