#include "support/CleanSlate.h"

#include <gtest/gtest.h>

#include "engine/audio/Mixer.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "foundation/TimeHelper.h"

namespace {

std::vector<std::function<void()>>& Cleanings() {
    static std::vector<std::function<void()>> cleanings;
    return cleanings;
}

void CleanEngine() {
    using namespace engine;
    Input::Clear();
    Time::SetScale(1);
    if (Window::IsOpen()) Window::Open(Window::Kind::ForPictures);  // it stays, but draws only when it is read
    Window::Resize(1280, 720);
    for (const char* volume : {"MusicVolume", "SFXVolume", "SFXGameVolume", "SFXUIVolume", "VoiceVolume"})
        Mixer::SetParameter(volume, 0);
    Mixer::BlendTo(Mixer::Snapshot::Default, 0);
    Clock::Replace(std::make_shared<ManualClock>());  // it stands, so that the two agree to the tick
    TimeHelper::SetServerTime(Clock::Utc());
    Clock::Replace(nullptr);
    Loop::Frames(1);  // in which the engine notices all this
}

class Cleaner : public testing::EmptyTestEventListener {
    // As the game lends them.
    const decltype(TimeHelper::GetString) _getString = TimeHelper::GetString;
    const decltype(TimeHelper::Language) _language = TimeHelper::Language;

    void OnTestEnd(const testing::TestInfo&) override {
        engine::Loop::Clear();
        for (const auto& putBack : Cleanings()) putBack();
        TimeHelper::GetString = _getString;
        TimeHelper::Language = _language;
        CleanEngine();
    }
};

}  // namespace

bool AfterEachTest(std::function<void()> putBack) {
    Cleanings().push_back(std::move(putBack));
    return true;
}

void CleanBetweenTests() { testing::UnitTest::GetInstance()->listeners().Append(new Cleaner); }
