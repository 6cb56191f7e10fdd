#pragma once
#include <memory>

#include "engine/render/Assets.h"

// A disc of rings around a vertex in the middle, fine enough to be bent. The picture lies on it mirrored:
// the soft body turns it round.
std::shared_ptr<engine::Mesh> MakeDiscMesh(float radius);
