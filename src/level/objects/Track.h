#pragma once
#include "level/objects/LevelObject.h"

// A curve that other objects of its pattern walk along.
class Track : public LevelObject {
public:
    Ref<WPath> Curve;

    void RegisterObject(LevelObject* levelObject) {}  // told again when the track is activated
};
