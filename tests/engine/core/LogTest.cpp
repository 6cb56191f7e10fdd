/*
 * Provokes log messages through one renderer, Barge, and checks that they name the culprit. Barge
 * either uses its empty Cargo or wastes time in a chosen part of the frame, and MessageOfAFrame
 * runs one frame and returns the last entry that was delivered.
 */
#include "engine/core/Log.h"

#include <gmock/gmock.h>

#include "engine/core/Application.h"
#include "engine/core/FrameTimes.h"
#include "engine/core/Loop.h"
#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderers.h"
#include "engine/render/Window.h"

using namespace engine;

// Not local to this file, or the traces would not name them.
class Barge : public Renderer {
public:
    Ref<SceneObject> Cargo;
    std::string SlowPart;  // of the frame

    // Without a SlowPart this uses Cargo, which the first test leaves empty in order to get the
    // message.
    void OnFrame() override { SlowPart.empty() ? Cargo->SetActive(false) : Work("OnFrame"); }
    void OnTriggerEntered(Collider&) override { Work("physics"); }
    void Draw(DrawList&) override { Work("drawing"); }
    Rect Bounds() const override { return {{0, 0}, {1, 1}}; }

private:
    void Work(std::string_view part) const {
        const int64_t start = Clock::Current().Monotonic();
        // Waits actively for 3 milliseconds (the clock counts nanoseconds), but just in the part
        // named by SlowPart.
        while (SlowPart == part && Clock::Current().Monotonic() < start + 3'000'000) {
        }
    }
};
COMPONENT(Barge, Renderer, Cargo)

namespace {
LogEntry MessageOfAFrame() {
    LogEntry message;
    const int listener = Log::Listen([&](const LogEntry& entry) { message = entry; });
    Loop::Frames(1);
    FrameTimes::Report();
    Log::Deliver();
    // The listener holds a reference to the local message, so it must be gone before this function
    // returns.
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
    ASSERT_TRUE(Window::Open(Window::Kind::InMemory));
    SceneObject::Create("camera")->Add<Camera>();
    // At 500 frames per second a frame has 2 milliseconds, so a wait of 3 makes it too long.
    Application::SetFrameRate(500);
    FrameTimes::AreOn = true;
    for (const std::string part : {"OnFrame", "physics", "drawing"}) {
        SceneObject* red = SceneObject::Create("Red");
        red->Add<Barge>()->SlowPart = part;
        red->Add<BoxCollider>()->SetTrigger(true);
        SceneObject* wave = SceneObject::Create("wave");
        wave->Add<Rigidbody>();
        wave->Add<BoxCollider>();
        EXPECT_THAT(MessageOfAFrame().Message, testing::ContainsRegex("; " + part + " [0-9.]+ \\(Barge"));
        // Both objects go, so the next round meets one Barge and a new overlap, which calls
        // OnTriggerEntered again.
        Destroy(red);
        Destroy(wave);
    }
    FrameTimes::AreOn = false;
    Application::SetFrameRate(60);
}
