/*
 * Checks the result type that is either pending, a success or a failure, and the Failure that it
 * carries. A failure is a numbered code with a message; it can be made from an exception and sent
 * as JSON. As the code travels as a number, the numbers themselves are tested and not only the
 * names.
 */
#include "foundation/Result.h"

#include <gtest/gtest.h>

#include <system_error>

#include "engine/data/Json.h"
#include "foundation/EnumInfo.h"

TEST(ResultTest, TellsSuccessFailureAndPendingApart) {
    ResultOf<int> pending, success = 3, failure = Failure{FailureCodes::Disabled, "off"};
    std::function<void()> missing;
    // Match answers whether there is an outcome. The functions are empty, and calling an empty
    // std::function throws, so they must be skipped.
    EXPECT_FALSE(pending.Match(missing, missing));
    EXPECT_TRUE(success.Match(missing, missing));
    EXPECT_TRUE(failure.Match());
    // A pending result gives the default value 0; the fallback 7 is for failures only.
    EXPECT_EQ(pending.Or(7), 0);
    EXPECT_EQ(failure.Or(7), 7);
    EXPECT_EQ(failure.Or([](const Failure& f) { return int(f.Code); }), 4);
    // The function has to be called for its false. Taken as a value, a lambda without captures
    // would convert to true.
    EXPECT_FALSE(ResultOf<bool>(Failure()).Or([] { return false; }));
    // A success read as a failure gives the empty Failure instead of throwing.
    EXPECT_EQ(success.AsFailure(), Failure());
    // Turning it into a result without a value drops the type of the value but keeps the failure.
    EXPECT_EQ(ResultOf<>(failure).AsFailure().Message, "off");
    EXPECT_TRUE(ResultOf<>(success).IsSuccess());
}

TEST(FailureTest, HasOneListOfCodes) {
    EXPECT_EQ(EnumInfo<FailureCodes>::Count(), 199);
    // An enumerator without a number of its own takes the one before it plus one, so an entry put
    // in or taken out further up would shift the numbers checked here.
    std::pair<FailureCodes, int> ends[] = {{FailureCodes::FeatureDisabled, 12},
                                           {FailureCodes::Currency_NotEnoughWeeklyTicket, 53},
                                           {FailureCodes::BackendSdk_ResponseError, 103},
                                           {FailureCodes::Social_GooglePlay_FailedToGetAuthCode, 252},
                                           {FailureCodes::Server_FailedToSetClaimedLinkReward, 324},
                                           {FailureCodes::Client_FailedToSetData, 402},
                                           {FailureCodes::Friend_OtherUserMaxFriendReached, 511},
                                           {FailureCodes::Challenge_RewardAlreadyCollected, 610},
                                           {FailureCodes::Challenge_IncompatibleClient, 612},
                                           {FailureCodes::Equipment_Update, 713},
                                           {FailureCodes::LootBox_NoFreeSlots, 823},
                                           {FailureCodes::Deck_EquipmentStockUpdateFail, 909},
                                           {FailureCodes::Level_PatternLoadFail, 1009},
                                           {FailureCodes::Event_IncompatibleClient, 1105},
                                           {FailureCodes::Ghost_NotCompatible, 1204},
                                           {FailureCodes::Skin_AllCopiesAcquired, 1311},
                                           {FailureCodes::Rewards_BundleNotFound, 1404},
                                           {FailureCodes::Objectives_RefillNotReady, 1505},
                                           {FailureCodes::DailyRewards_FailedToUpdateTimes, 1601},
                                           {FailureCodes::Achievements_Reset, 1706},
                                           {FailureCodes::Shop_OfferUnavailableAtTier, 1822}};
    for (auto [code, number] : ends) EXPECT_EQ(int(code), number) << NameOf(code);
    EXPECT_EQ(NameOf(FailureCodes::Server_NameTaken), "Server_NameTaken");
    // A number without a name is written as its digits.
    EXPECT_EQ(NameOf(FailureCodes(303)), "303");
}

TEST(FailureTest, TellsKindsOfExceptionsApart) {
    // Runs the action and gives the code made from what it throws. The reference keeps the real
    // type of the exception, which FromException needs to tell kinds apart. Disabled stands for
    // nothing thrown and is expected by none of the calls.
    auto codeOf = [](auto action) {
        try {
            action();
        } catch (const std::exception& error) {
            Failure failure = Failure::FromException(error);
            EXPECT_EQ(failure.Message, error.what());
            return failure.Code;
        }
        return FailureCodes::Disabled;
    };
    EXPECT_EQ(codeOf([] { throw std::system_error(std::make_error_code(std::errc::timed_out)); }),
              FailureCodes::Timeout);
    EXPECT_EQ(codeOf([] { throw std::system_error(std::make_error_code(std::errc::operation_canceled)); }),
              FailureCodes::Canceled);
    EXPECT_EQ(codeOf([] { Json::Parse("{"); }), FailureCodes::Json);
    // The text is sound JSON of the wrong type; this and the missing key below count as Json
    // errors just as a broken text does.
    EXPECT_EQ(codeOf([] { Json::Deserialize<int>("[]"); }), FailureCodes::Json);
    EXPECT_EQ(codeOf([] { JsonTree(3).at("key"); }), FailureCodes::Json);
    // An out_of_range from the standard library is not taken for a Json error.
    EXPECT_EQ(codeOf([] { std::string().at(1); }), FailureCodes::Unknown);
}

TEST(FailureTest, TravelsAsJson) {
    Failure failure{FailureCodes::BackendSdk_Error, "lost"};
    // The code goes out as its number, so a changed number would alter the meaning of failures
    // already written.
    EXPECT_EQ(Json::Serialize(failure), R"({"code":101,"message":"lost"})");
    EXPECT_EQ(Json::Deserialize<Failure>(Json::Serialize(failure)), failure);
}
