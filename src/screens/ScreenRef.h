#pragma once
#include "engine/core/Registry.h"
#include "foundation/Engine.h"

// A Ref to a screen whose class need not be known where the reference is declared and registered: it is kept as
// its Base. So the lists of all screens include none of them, and only whoever uses a screen needs its header.
template <class Screen, class Base>
class ScreenRef {
public:
    ScreenRef() = default;
    ScreenRef(Base* screen) : _screen(screen) {}

    const Ref<Base>& Get() const { return _screen; }  // enough to show, hide and ask, without the screen's header
    explicit operator bool() const { return bool(_screen); }

    operator Screen*() const { return dynamic_cast<Screen*>(_screen.Get()); }
    Screen* operator->() const { return &**this; }
    Screen& operator*() const { return dynamic_cast<Screen&>(*_screen); }

private:
    Ref<Base> _screen;
};

template <class Screen, class Base>
struct engine::IsRef<ScreenRef<Screen, Base>> : engine::IsRef<Ref<Base>> {};
