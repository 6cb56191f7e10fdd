/*
 * Works out what a camera shows and converts between pixels and world places. The loop stores the
 * view of each camera that is on in the input phase and drops it in the draw phase. Between the
 * two, pixel conversions use the stored view, while projection and visible area follow the node as
 * it is drawn now.
 */
#include "engine/render/Camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Loop.h"
#include "engine/render/RenderPass.h"
#include "engine/render/Window.h"

COMPONENT(engine::Camera, engine::Component, Size, Perspective, FieldOfView, FarDistance, Background, Order)

namespace engine {

namespace {
constexpr float NearDistance = 1;
}  // namespace

// Initialized for its side effect: both steps join the loop at program start.
const bool Camera::_isInLoop = [] {
    constexpr int First = -1000;
    Loop::Join(Loop::Phase::Input, First, [] {
        for (Camera* camera : _on) camera->_seen = camera->Drawn();
    });
    Loop::Join(Loop::Phase::Draw, First, [] {
        for (Camera* camera : _on) camera->_seen.reset();
    });
    return true;
}();

void Camera::OnEnabled() {
    auto isOlder = [](const Camera* a, const Camera* b) { return a->Id() < b->Id(); };
    // Sorted by Id, so a camera switched off and on again returns to its old place and Main does
    // not depend on the order of switching.
    _on.insert(std::upper_bound(_on.begin(), _on.end(), this, isOlder), this);
    // Bodies are drawn between steps; a camera that was not would make them tremble.
    Node().SetSmooth(true);
}
void Camera::OnDisabled() {
    std::erase(_on, this);
    // The loop no longer renews or drops the view of a camera that is off, so a kept one would go
    // stale.
    _seen.reset();
}

Camera* Camera::Main() {
    for (Camera* camera : _on)
        if (!camera->Target) return camera;
    return nullptr;
}

Vector2 Camera::PixelSize() const { return Target ? Vector2(Target->Width(), Target->Height()) : Window::PixelSize(); }
float Camera::Aspect() const {
    Vector2 size = PixelSize();
    return size.x / size.y;
}

Camera::View Camera::Drawn() const {
    Matrix drawn = Node().DrawnMatrix();
    return {Vector3(drawn[3]), std::atan2(drawn[0].y, drawn[0].x) * RadiansToDegrees, Size};
}

Matrix Camera::Projection() const {
    Matrix projection(0);
    if (Perspective) {
        float reach = 1 / std::tan(FieldOfView * 0.5f * DegreesToRadians);
        projection[0][0] = reach / Aspect();
        projection[1][1] = reach;
        // Together with the term below, this maps the near distance to -1 and the far one to 1
        // after the division by depth.
        projection[2][2] = (FarDistance + NearDistance) / (FarDistance - NearDistance);
        projection[2][3] = 1;  // what is twice as far looks half as large
        projection[3][2] = -2 * FarDistance * NearDistance / (FarDistance - NearDistance);
    } else {
        // The depth row stays zero, so depth changes nothing here.
        projection[0][0] = 1 / (Size * Aspect());
        projection[1][1] = 1 / Size;
        projection[3][3] = 1;
    }
    return glm::rotate(projection, -Drawn().Rotation * DegreesToRadians, Vector3(0, 0, 1));
}

Vector2 Camera::WorldSize(const View& view, float depth) const {
    float half = Perspective ? std::tan(FieldOfView * 0.5f * DegreesToRadians) * (depth - view.Position.z) : view.Size;
    return {2 * half * Aspect(), 2 * half};
}

Rect Camera::WorldView(float depth) const {
    View view = Drawn();
    // Both turned edges add up: 4 by 2, turned by 90 degrees, becomes 2 by 4.
    Vector2 size = WorldSize(view, depth);
    // The upright rectangle around it.
    size = glm::abs(Rotated({size.x, 0}, view.Rotation)) + glm::abs(Rotated({0, size.y}, view.Rotation));
    return {Vector2(view.Position) - size * 0.5f, size};
}

Vector2 Camera::ToWorld(Vector2 point) const {
    View view = Seen();
    Vector2 fromCenter = (point / PixelSize() - 0.5f) * WorldSize(view);
    return Vector2(view.Position) + Rotated(fromCenter, view.Rotation);
}

Vector2 Camera::ToScreen(Vector2 point) const {
    View view = Seen();
    Vector2 fromCenter = Rotated(point - Vector2(view.Position), -view.Rotation);
    return (fromCenter / WorldSize(view) + 0.5f) * PixelSize();
}

void Camera::DrawOnce(const std::shared_ptr<RenderTarget>& target) {
    // Size and aspect come from the target, so it must be in place while drawing.
    std::shared_ptr<RenderTarget> usual = std::exchange(Target, target);
    RenderPass::Draw(*this);
    Target = std::move(usual);
}

}  // namespace engine
