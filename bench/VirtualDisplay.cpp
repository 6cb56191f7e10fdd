/*
 * Gives a program a display of its own and stands in for its player's eyes and hand. The
 * constructor takes the display's number from the server and puts it into the environment, where
 * programs started later find it; pictures are then noticed by one pixel, and a key is sent as
 * events.
 */
#include "VirtualDisplay.h"

#include <cstdlib>

#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/keysym.h>

VirtualDisplay::VirtualDisplay() {
    // Must come before XOpenDisplay, which reads this variable when given no name. A line "7"
    // becomes ":7".
    setenv("DISPLAY", (":" + _server.ReadLine()).c_str(), true);
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", true);
    _connection = XOpenDisplay(nullptr);
    if (!_connection) throw std::runtime_error("no display");
}

VirtualDisplay::~VirtualDisplay() {
    XCloseDisplay(_connection);
    unsetenv("DISPLAY");
}

void VirtualDisplay::WaitForPicture() {
    while (!ShowsSomething()) usleep(500);
}

bool VirtualDisplay::ShowsSomething() {
    // The middle of a screen of 1280x720; whatever is not pure black there counts as a picture.
    XImage* middle = XGetImage(_connection, DefaultRootWindow(_connection), 640, 360, 1, 1, AllPlanes, ZPixmap);
    const bool isBlack = (XGetPixel(middle, 0, 0) & 0xFFFFFF) == 0;
    XDestroyImage(middle);
    return !isBlack;
}

void VirtualDisplay::PressReturn() {
    Window root = DefaultRootWindow(_connection), parent, *windows = nullptr;
    unsigned count = 0;
    // The key goes to every child of the root, so nobody needs to know which window is the game's.
    XQueryTree(_connection, root, &root, &parent, &windows, &count);
    for (int type : {KeyPress, KeyRelease}) {
        for (unsigned i = 0; i < count; ++i) {
            XEvent event{};
            event.xkey.type = type;
            event.xkey.display = _connection;
            event.xkey.window = windows[i];
            event.xkey.root = root;
            event.xkey.same_screen = True;
            event.xkey.keycode = XKeysymToKeycode(_connection, XK_Return);
            XSendEvent(_connection, windows[i], True, KeyPressMask | KeyReleaseMask, &event);
        }
        // Without it the events could wait in Xlib's buffer through the sleep, and press and
        // release would arrive together.
        XFlush(_connection);
        usleep(50'000);  // a key that is held for less than a frame is felt too, but nobody is so quick
    }
    XFree(windows);
}
