#include "engine/render/Camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/RenderPass.h"
#include "engine/render/Window.h"

COMPONENT(engine::Camera, engine::Component, Size, Perspective, FieldOfView, FarDistance, Background, Order)

namespace engine {

namespace {
constexpr float NearDistance = 1;
}  // namespace

void Camera::OnEnabled() {
    auto isOlder = [](const Camera* a, const Camera* b) { return a->Id() < b->Id(); };
    _on.insert(std::upper_bound(_on.begin(), _on.end(), this, isOlder), this);
    // Bodies are drawn between steps; a camera that was not would make them tremble.
    Node().SetSmooth(true);
}
void Camera::OnDisabled() { std::erase(_on, this); }

Camera* Camera::Main() {
    for (Camera* camera : _on)
        if (!camera->Target) return camera;
    return nullptr;
}

Vector2 Camera::PixelSize() const {
    return Target ? Vector2(Target->Width(), Target->Height()) : Window::PixelSize();
}
float Camera::Aspect() const {
    Vector2 size = PixelSize();
    return size.x / size.y;
}

Vector3 Camera::DrawnPosition() const { return Vector3(Node().DrawnMatrix()[3]); }
float Camera::DrawnAngle() const {
    Matrix drawn = Node().DrawnMatrix();
    return std::atan2(drawn[0].y, drawn[0].x);
}

Matrix Camera::Projection() const {
    Matrix projection(0);
    if (Perspective) {
        float reach = 1 / std::tan(FieldOfView * 0.5f * DegreesToRadians);
        projection[0][0] = reach / Aspect();
        projection[1][1] = reach;
        projection[2][2] = (FarDistance + NearDistance) / (FarDistance - NearDistance);
        projection[2][3] = 1;  // what is twice as far looks half as large
        projection[3][2] = -2 * FarDistance * NearDistance / (FarDistance - NearDistance);
    } else {
        projection[0][0] = 1 / (Size * Aspect());
        projection[1][1] = 1 / Size;
        projection[3][3] = 1;
    }
    return glm::rotate(projection, -DrawnAngle(), Vector3(0, 0, 1));
}

Vector2 Camera::WorldSize(float depth) const {
    float height = Size * 2;
    if (Perspective) height = 2 * std::tan(FieldOfView * 0.5f * DegreesToRadians) * (depth - DrawnPosition().z);
    return {height * Aspect(), height};
}

Rect Camera::WorldView(float depth) const {
    Vector2 size = WorldSize(depth);
    float angle = DrawnAngle(), c = std::abs(std::cos(angle)), s = std::abs(std::sin(angle));
    size = {size.x * c + size.y * s, size.x * s + size.y * c};  // of the upright rectangle around it
    return {Vector2(DrawnPosition()) - size * 0.5f, size};
}

Vector2 Camera::ToWorld(Vector2 point, float depth) const {
    Vector2 fromCenter = (point / PixelSize() - 0.5f) * WorldSize(depth);
    return Vector2(DrawnPosition()) + Rotated(fromCenter, DrawnAngle() * RadiansToDegrees);
}
Vector2 Camera::ToScreen(Vector2 point, float depth) const {
    Vector2 fromCenter = Rotated(point - Vector2(DrawnPosition()), -DrawnAngle() * RadiansToDegrees);
    return (fromCenter / WorldSize(depth) + 0.5f) * PixelSize();
}

Vector3 Camera::CornerToWorld(Vector2 share, float distance) const {
    float depth = DrawnPosition().z + distance;
    return {ToWorld(share * PixelSize(), depth), depth};
}

void Camera::DrawOnce(const std::shared_ptr<RenderTarget>& target) {
    std::shared_ptr<RenderTarget> usual = std::exchange(Target, target);
    RenderPass::Draw(*this);
    Target = std::move(usual);
}

}  // namespace engine
