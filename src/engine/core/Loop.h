#pragma once
#include <cstdint>
#include <functional>

namespace engine {

// One frame, in the order that everything relies on. Folders of the engine join in at a phase.
class Loop {
public:
    enum class Phase {
        Input,       // sample the devices
        Step,        // one physics step, its poses and its events; after all OnPhysicsStep
        Settle,      // scroll views and other movers, after the tasks
        Draw,        // canvases, layouts, the picture
        BeforeFree,  // after the picture; destroyed objects can still be read
        End,         // after everything, destroyed objects freed
        Shutdown,    // the end of the program
    };
    // Joined in the order of `order`; callable before main.
    static void Join(Phase phase, int order, std::function<void()> call);

    // Runs a whole frame that took so long in real time.
    static void Frame(int64_t nanoseconds);
    static void Frames(int count) {
        while (count-- > 0) Frame(FixedFrame);
    }
    static constexpr int64_t FixedFrame = 16'666'667;  // 1/60 s

    // Destroys all scenes and survivors: the end of the program or of a test.
    static void Clear();
    // The end of the program: clears, then ends what the folders hold.
    static void Shutdown();

    // Whether this frame can do more of what may also wait for the next ones, such as loading. Whoever asks also goes
    // on without it now and then, so that all comes to its end.
    static bool HasTimeLeft();

    // For drawing between steps: how far the picture stands from the pose before this frame's steps
    // (0) to the present one (1).
    static float DrawnShare();

private:
    static void Run(Phase phase);
};

}  // namespace engine
