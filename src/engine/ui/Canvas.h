#pragma once
#include <memory>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/Renderers.h"
#include "engine/ui/Rectangle.h"

namespace engine {

class CanvasPicture;

// A plane of elements in front of its camera, fitted to the view before each picture. Drawn in one
// order with the world's sprites; inside, the order is the tree. A canvas below another one is an
// element of it that is drawn in an order of its own.
class Canvas : public Renderer {
public:
    Ref<engine::Camera> Camera;   // none: that of the canvas above, or the main one
    Vector2 Reference{800, 450};  // canvas units
    float Match = 1;              // 0 keeps the reference width, 1 its height
    bool InWorld = false;         // stays where its node is instead of following the camera

    float PixelsPerUnit() const;  // of the screen, for one canvas unit
    Vector2 Size() const;         // in canvas units
    engine::Rectangle* Rectangle() const { return Node().Rectangle(); }

    static void SettleLayouts();  // all that is waiting, now

    // The canvases that are on, front first.
    static const std::vector<Canvas*>& InFront();
    // The front element that receives the pointer here.
    Graphic* ElementAt(Vector2 screenPoint);
    bool IsFitted() const;  // to the view of its camera
    engine::Camera* ViewingCamera() const;

    Rect Bounds() const override;
    void Draw(DrawList& list) override;
    void OnEnabled() override;
    void OnDisabled() override;
    Canvas();
    ~Canvas() override;

private:
    friend class engine::Rectangle;
    void FitToView();
    static void FitAll();
    static const bool _isInLoop;

    std::unique_ptr<CanvasPicture> _picture;
};

// For a whole branch: fades it, and switches its controls and its hits. When it comes it stays clear until its pictures
// have been read, a few in each frame, so that a window is seen as a whole and no frame waits for it.
class CanvasGroup : public Component {
public:
    float Alpha = 1;
    bool Interactable = true;
    bool ReceivesPointer = true;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class CanvasPicture;
    mutable bool _isComing = true;
};

// Clips drawing and hits of everything below to its rectangle; nested ones intersect.
class RectangleMask : public Component {
public:
    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace engine
