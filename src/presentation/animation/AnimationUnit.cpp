/*
 * Lists for COMPONENT members shared by single animations and containers.
 */
#include "presentation/animation/AnimationUnit.h"

COMPONENT(AnimationUnit, Component, Loop, LoopDelay, StartOnEnable, StopOnDisable, Play, Stop, ResetToDefaultState)
