/*
 * On a press, reports the opposite of the window's present state and leaves the switching to the
 * receiver.
 */
#include "devtools/inspector/WindowKey.h"

COMPONENT(WindowKey, Component, ButtonName, Window, OnPressed)

void WindowKey::OnFrame() {
    if (Input::IsButtonDown(ButtonName)) OnPressed.Run(!Window->IsActive());
}
