#pragma once
#include <optional>

#include "engine/core/Component.h"
#include "engine/render/Assets.h"

namespace engine {

// Looks along z, away from the viewer.
class Camera : public Component {
public:
    static constexpr int LateOrder = -100;

    float Size = 225;  // half the height shown, in units
    bool Perspective = false;
    float FieldOfView = 60;  // degrees from bottom to top, perspective only
    float FarDistance = 10000;
    Color Background = Black;              // clear: draws over what is there
    int Order = 0;                         // cameras draw in this order
    std::shared_ptr<RenderTarget> Target;  // none: the screen

    static Camera* Main();                         // the first one that is on and shows on the screen
    static Camera* Current() { return _current; }  // the one that is drawing now

    // Where it stands and how much it shows.
    struct View {
        Vector3 Position;
        float Rotation;  // degrees
        float Size;
    };
    // While a frame runs, that of the last picture: the player touches what is seen, and canvases stand there.
    View Seen() const { return _seen ? *_seen : Drawn(); }

    float Aspect() const;
    Vector2 PixelSize() const;
    // What is seen of the plane at a depth, as drawn in this frame.
    Vector2 WorldSize() const { return WorldSize(Drawn()); }
    Vector2 WorldSize(const View& view, float depth = 0) const;
    Rect WorldView(float depth = 0) const;
    // Pixels from the lower left, in the view that is seen, and places at depth 0.
    Vector2 ToWorld(Vector2 screenPoint) const;
    Vector2 ToScreen(Vector2 worldPoint) const;
    // A picture of the present moment; the camera may be switched off.
    void DrawOnce(const std::shared_ptr<RenderTarget>& target);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class RenderPass;
    View Drawn() const;         // between the steps, as things stand now
    Matrix Projection() const;  // of positions relative to the drawn one

    std::optional<View> _seen;
    static const bool _isInLoop;
    inline static std::vector<Camera*> _on;  // in creation order
    inline static Camera* _current = nullptr;
};

}  // namespace engine
