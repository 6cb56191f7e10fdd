#pragma once

namespace engine {

struct ClassInfo;

// Which part of a frame took the time: a line in the log for each frame that was longer than its turn.
class FrameTimes {
public:
    static inline bool AreOn = false;

    static void Begin();
    static void Ended(const char* part);  // which began where the one before had ended
    static void Report();

    // While it lives, the time is a component's. What that calls of others is theirs.
    class Share {
    public:
        explicit Share(const ClassInfo& owner) : _owner(AreOn ? &owner : nullptr) {
            if (_owner) [[unlikely]]
                Open();
        }
        ~Share() {
            if (_owner) [[unlikely]]
                Close();
        }
        Share(const Share&) = delete;

    private:
        void Open();
        void Close();
        const ClassInfo* _owner;
        double _start = 0, _othersBefore = 0;  // milliseconds
    };
};

}  // namespace engine
