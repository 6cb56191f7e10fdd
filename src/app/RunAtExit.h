#pragma once

// It costs nothing to close the window: a run that is under way pays what giving it up pays.
void SettleRunAtExit();
