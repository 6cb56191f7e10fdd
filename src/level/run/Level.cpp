#include "level/run/Level.h"

#include "simulation/ball/Vazi.h"

COMPONENT(Level, Component, (Vazi, OptionalReference))

void Level::OnWake() {
    Singleton::OnWake();
    Countdown.Vazi = Vazi;
}
