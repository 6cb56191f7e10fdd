#include "simulation/ball/SoftBody2D.h"

COMPONENT(SoftBody2D, Component, Body)
