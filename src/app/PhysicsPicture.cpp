/*
 * Draws the debug lines of the physics as thin quads in world coordinates, at a width that stays
 * the same in pixels however far the camera zooms.
 */
#include "app/PhysicsPicture.h"

#include "engine/core/Scene.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"

using namespace engine;

namespace {
constexpr float LineWidth = 1.5f;  // pixels
constexpr int OverEverything = 1000;
}  // namespace

// Makes a new node on each call, so one call is enough for the whole program.
void PhysicsPicture::Show() {
    SceneObject* node = SceneObject::Create("PhysicsPicture");
    node->Add<PhysicsPicture>()->Order = OverEverything;
    Scenes::SurviveLoads(node);
}

Rect PhysicsPicture::Bounds() const { return {Vector2(-1e9f), Vector2(2e9f)}; }  // every camera sees it

void PhysicsPicture::Draw(DrawList& list) {
    const Camera& camera = *Camera::Current();
    // World units for each pixel, times half the width: 10 units over 720 pixels give 0.75 * 10 /
    // 720, about 0.0104.
    float half = LineWidth / 2 * camera.WorldSize().y / camera.PixelSize().y;
    list.SetFrame(Matrix(1));
    list.SetMaterial(nullptr);
    for (const Physics::Line& line : Physics::DebugLines()) {
        // Both vectors are half a line width long. The quad reaches past each end by that much,
        // which closes the corners where lines meet.
        Vector2 along = Normalized(line.To - line.From) * half, side(-along.y, along.x);
        auto corner = [&](Vector2 place) { return Vertex{Vector3(place, 0), {0, 0}, line.Tint}; };
        list.AddQuads(std::array{corner(line.From - along - side), corner(line.To + along - side),
                                 corner(line.To + along + side), corner(line.From - along + side)});
    }
}

COMPONENT(PhysicsPicture, Renderer)
