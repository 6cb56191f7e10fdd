#pragma once
#include <memory>

// The way from a floor of the house to one above it. The caller's floor says in a class what it needs and calls
// `RunUi::Current().ShowResults()`; the floor above implements that class and opens the door, in its source file:
//   static const bool isRunUiOpen = RunUi::Open<RunScreens>();
// A door forwards and decides nothing.
template <class T>
class Door {
public:
    static T& Current() { return Replacement() ? *Replacement() : *Opened(); }

    template <class Implementation>
    static bool Open() {
        Opened() = std::make_shared<Implementation>();
        return true;
    }

    // For tests that play the floor above themselves; none gives the door back to the game.
    static void Use(std::shared_ptr<T> replacement) { Replacement() = std::move(replacement); }

    virtual ~Door() = default;

private:
    static std::shared_ptr<T>& Opened() {
        static std::shared_ptr<T> opened;
        return opened;
    }
    static std::shared_ptr<T>& Replacement() {
        static std::shared_ptr<T> replacement;
        return replacement;
    }
};
