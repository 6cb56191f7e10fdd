#pragma once
#include "Program.h"

struct _XDisplay;

// A display of 1280 x 720 without a screen, drawn to by the software renderer. Programs that start later find it.
class VirtualDisplay {
public:
    VirtualDisplay();
    ~VirtualDisplay();
    void WaitForPicture();
    void PressReturn();

private:
    bool ShowsSomething();

    Program _server{{"Xvfb", "-displayfd", "1", "-screen", "0", "1280x720x24", "-nolisten", "tcp"}};
    _XDisplay* _connection = nullptr;
};
