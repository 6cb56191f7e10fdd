#pragma once
#include <gmock/gmock.h>

#include <deque>
#include <map>

#include "backend/request/BackendClient.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserSurroundings.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/data/Files.h"
#include "foundation/TimeHelper.h"
#include "support/TemporaryFolder.h"

// Answers as the test says, and keeps what it was asked.
class ScriptedClient : public BackendClient {
public:
    using Script = std::function<JsonTree(const BackendRequest&)>;
    bool IsAvailable = true, IsSignedIn = true;
    std::vector<BackendRequest> Sent;

    // For events by their key, for other requests by NameOf; a whole reply. Without one nobody answers.
    void On(const std::string& request, Script answer) { _scripts[request] = std::move(answer); }
    // The script holds the reply and gives out a copy each time, so one call answers any number of
    // requests. A further On for the same name replaces the script before it.
    void On(const std::string& request, JsonTree reply) {
        On(request, [reply](const BackendRequest&) { return reply; });
    }

    // Counts from the start of the test and includes requests that are still unanswered, because
    // Sent is filled on sending and not emptied here.
    int Count(const std::string& request) const {
        return int(std::ranges::count(Sent, request, [](const BackendRequest& sent) { return NameOf(sent); }));
    }
    // Kinds without a case share "Other", so a single script answers all of them. A ChallengeEvent
    // is among these, even though it is an event too.
    static std::string NameOf(const BackendRequest& request) {
        switch (request.Type) {
            case BackendRequest::Kind::Event: return request.EventKey;
            case BackendRequest::Kind::Registration: return "Registration";
            case BackendRequest::Kind::Authentication: return "Authentication";
            case BackendRequest::Kind::ChangeDetails: return "ChangeDetails";
            default: return "Other";
        }
    }

    void Deliver() {
        // A callback may send again, which appends to _waiting. Taking the queue out first keeps
        // the loop from walking a deque that grows, and leaves such new requests for the next
        // Deliver.
        auto waiting = std::exchange(_waiting, {});
        for (Question& question : waiting) {
            auto script = _scripts.find(NameOf(question.Request));
            if (script == _scripts.end()) {
                // Stays in the queue, so an On that comes later in the test can still answer it.
                _waiting.push_back(std::move(question));
                continue;
            }
            // The script runs at delivery and not at sending, so it sees the state the test has by
            // then. Exactly one of the two callbacks follows.
            BackendReply reply{script->second(question.Request)};
            (reply.Error() ? question.OnError : question.OnReply)(reply);
        }
    }

    bool Available() const override { return IsAvailable; }
    bool Authenticated() const override { return IsSignedIn; }
    void Send(const BackendRequest& request, Callback onReply, Callback onError) override {
        // Neither IsAvailable nor IsSignedIn is looked at here. They are only reported, and a
        // caller that ignores them still has its request recorded and answered.
        Sent.push_back(request);
        _waiting.push_back({request, std::move(onReply), std::move(onError)});
    }

private:
    struct Question {
        BackendRequest Request;
        Callback OnReply, OnError;
    };
    std::map<std::string, Script> _scripts;
    std::deque<Question> _waiting;
};

// Remembers what the player would have seen.
class FakeSurroundings : public UserSurroundings {
public:
    // At first the player is between runs with no menu open, so neither a level up nor the levels
    // menu is ready until the test sets AreMenusOpen.
    bool IsConsentOpen = false, AreMenusOpen = false, IsPlaying = false;
    // Failures, level ups and offers share this list in the order they came, for example "level 3
    // and reminder" or "offer c".
    std::vector<std::string> Shown;
    std::vector<std::string> Achievements;

    bool IsGameRunning() const override { return false; }
    bool IsEditingPatterns() const override { return false; }
    bool IsBetweenRuns() const override { return !IsPlaying; }
    bool IsReadyForLevelUp() const override { return AreMenusOpen; }
    bool IsLevelsMenuFree() const override { return AreMenusOpen; }
    void AskForAnalyticsConsent(bool isOpen) override { IsConsentOpen = isOpen; }
    bool IsAskingForAnalyticsConsent() const override { return IsConsentOpen; }
    void UpdateAnalyticsConsent() override {}
    void InitLanguage() override {}
    void HideWait() override {}
    void ShowFailure(const std::string& text) override { Shown.push_back(text); }
    void ShowLevelUp(const Data::User::LevelUpData& levelUp, bool canShowLinkReminder) override {
        Shown.push_back("level " + std::to_string(levelUp.Level) + (canShowLinkReminder ? " and reminder" : ""));
    }
    void ShowOneTimeOffer(const Data::Shop::ShopItemInfo& offer) override {
        Shown.push_back("offer " + offer.ShortCode);
    }
    void PostAchievement(const std::string& name) override { Achievements.push_back(name); }
};

// A game without screens, with a backend that says what the test wants and a clock moved by hand.
class ScriptedGame : public testing::Test {
protected:
    ScriptedGame() {
        Files::SetDataFolder(_folder.Path);
        Clock::Replace(ManualTime);
        // Has to follow Clock::Replace, since the server time is to start from the clock moved by
        // hand.
        TimeHelper::SetServerTime(Clock::Utc());
        BackendClient::Use(Client);
        UserSurroundings::Use(Around);
    }
    ~ScriptedGame() override {
        // Cleared first, while client, surroundings and clock are still installed. The members of
        // a derived fixture are already destroyed at this point.
        Loop::Clear();
        GameConfigurationManager::Reset();
        UserSurroundings::Use(nullptr);
        BackendClient::Use(nullptr);
        Clock::Replace(nullptr);
        Files::SetDataFolder(_before);
    }
    // The conversion to int drops a part of a frame, and two more frames make up for it: Wait(1)
    // runs 62 frames, Wait(4.5) runs 272.
    void Wait(double seconds) { Frames(int(seconds * 60) + 2); }
    void Frames(int count) {
        while (count-- > 0) {
            ManualTime->Advance(1 / 60.0);
            // Comes before the loop, so a reply is there for the same frame's work, while a
            // request sent by the loop is answered in the next frame at the earliest.
            Client->Deliver();
            Loop::Frame(Loop::FixedFrame);
        }
    }

    std::shared_ptr<ScriptedClient> Client = std::make_shared<ScriptedClient>();
    std::shared_ptr<FakeSurroundings> Around = std::make_shared<FakeSurroundings>();
    std::shared_ptr<ManualClock> ManualTime = std::make_shared<ManualClock>();

private:
    // Initialized before the constructor's body changes the folder, so it holds the one to return
    // to.
    std::string _before = Files::DataFolder();
    TemporaryFolder _folder;
};
