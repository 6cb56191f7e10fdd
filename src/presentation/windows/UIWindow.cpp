#include "presentation/windows/UIWindow.h"

COMPONENT(UIWindow, Component, IsVisible)
