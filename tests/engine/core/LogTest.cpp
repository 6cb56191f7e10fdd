#include "engine/core/Log.h"

#include <gmock/gmock.h>

#include "engine/core/Application.h"
#include "engine/core/FrameTimes.h"
#include "engine/core/Loop.h"
#include "engine/core/Scene.h"

using namespace engine;

// Not local to this file, or the traces would not name them.
class Barge : public Component {
public:
    Ref<SceneObject> Cargo;
    bool IsSlow = false;

    void OnFrame() override {
        const int64_t start = Clock::Current().Monotonic();
        while (IsSlow && Clock::Current().Monotonic() < start + 3'000'000) {
        }
        if (!IsSlow) Cargo->SetActive(false);
    }
};
COMPONENT(Barge, Component, Cargo)

namespace {
LogEntry MessageOfAFrame() {
    LogEntry message;
    const int listener = Log::Listen([&](const LogEntry& entry) { message = entry; });
    Loop::Frames(1);
    FrameTimes::Report();
    Log::Deliver();
    Log::StopListening(listener);
    return message;
}
}  // namespace

TEST(LogTest, TellsWhichEmptyReferenceWasUsedAndByWhom) {
    SceneObject::Create("Red")->Add<Barge>();
    const LogEntry said = MessageOfAFrame();
    EXPECT_EQ(said.Message, "Barge of Red: use of a reference that names nothing: Barge.Cargo of Red");
    EXPECT_THAT(said.Trace, testing::HasSubstr("Barge::OnFrame"));
}

TEST(LogTest, TellsWhatTookTheTimeOfALongFrame) {
    SceneObject::Create("Red")->Add<Barge>()->IsSlow = true;
    Application::SetFrameRate(500);
    FrameTimes::AreOn = true;
    EXPECT_THAT(MessageOfAFrame().Message, testing::ContainsRegex("; OnFrame .*Barge"));
    FrameTimes::AreOn = false;
    Application::SetFrameRate(60);
}
