#pragma once
#include <memory>
#include <stdexcept>
#include <typeinfo>

// What the game takes from the computer or a host around it. The program hands an implementation over
// before the first scene loads, a test hands over its own: `SignIn::Use(...)`, `SignIn::Current()`.
template <class T>
class Service {
public:
    static T& Current() {
        if (!Used()) throw std::logic_error(std::string("nobody handed over the service ") + typeid(T).name());
        return *Used();
    }
    static bool IsThere() { return Used() != nullptr; }  // not so for tools, such as the content check
    static void Use(std::shared_ptr<T> implementation) { Used() = std::move(implementation); }

protected:
    ~Service() = default;

private:
    static std::shared_ptr<T>& Used() {
        static std::shared_ptr<T> used;
        return used;
    }
};
