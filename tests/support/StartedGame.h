#pragma once
#include <functional>

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/data/Json.h"
#include "foundation/Routine.h"
#include "support/TemporaryFolder.h"

// The real game, from its loading screen on, with the real local backend and a clock that only frames move.
//
//   class Shop : public StartedGame {};
//   TEST_F(Shop, Sells) {
//       Boot();
//       Tap("ShopMenu/ButtonBuy");
//       ASSERT_TRUE(Until([] { return Currencies::Rez() == 0; }));
//   }
//
// StandIn::Set makes a service or a request of the backend fail, come late or stay silent.
class StartedGame : public testing::Test {
protected:
    enum class Player {
        New,       // Boot spares him all lessons, so that he arrives in the menu
        Pupil,     // as new, but he arrives in the flying school
        Seasoned,  // see app/SeasonedPlayer.h
    };

    StartedGame();
    ~StartedGame() override;

    // ---- the program ----
    void Boot(Player player = Player::Seasoned);  // until the loading screen has gone; a new player agrees to all
    void Launch(Player player = Player::New, std::string_view scene = "Loading");  // only the first frames
    void Kill();  // nobody saves anything; the next start finds the same player
    void AnswerConsent(const std::string& form, bool isGiven);
    static bool IsLoaded();

    // ---- time ----
    void Frames(int count);
    void Wait(float seconds) { Frames(int(seconds * 60)); }
    [[nodiscard]] bool Until(const std::function<bool()>& condition, float mostSeconds = 30);
    void Skip(double seconds);  // of the calendar, in one frame

    // ---- the screen: "PanelError/Button" is an object Button somewhere below an object PanelError ----
    static SceneObject* FindShown(std::string_view path);  // or none
    static std::string TextOf(std::string_view path);
    void Tap(std::string_view path);  // with a finger, so that what covers it takes the touch

    // ---- behind the scenes ----
    template <class T>
    T Ask(const RoutineOf<T>& request) {
        auto run = request.Run();
        EXPECT_TRUE(Until([&] { return run->IsResolved(); }) && run->Result().IsSuccess());
        return run->Result().AsValue();
    }
    static std::vector<JsonTree> AnalyticsLines();  // all that was told so far

private:
    std::string _usualFolder;
    TemporaryFolder _folder;
    std::shared_ptr<ManualClock> _clock = std::make_shared<ManualClock>();
};
