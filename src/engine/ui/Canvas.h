#pragma once
#include "engine/render/Camera.h"
#include "engine/render/Renderers.h"
#include "engine/ui/Rectangle.h"

namespace engine {

// A plane of elements in front of its camera, fitted to the view before each picture. Drawn in one
// order with the world's sprites; inside, the order is the tree.
class Canvas : public Renderer {
public:
    Ref<engine::Camera> Camera;            // none: the main one
    Vector2 Reference{800, 450};           // canvas units
    float Match = 1;                       // 0 keeps the reference width, 1 its height
    bool InWorld = false;                  // stays where its node is instead of following the camera

    float PixelsPerUnit() const;           // of the screen, for one canvas unit
    Vector2 Size() const;                  // in canvas units
    engine::Rectangle* Rectangle() const { return Node().Rectangle(); }

    static void SettleLayouts();           // all that is waiting, now

    Rect Bounds() const override;
    void Draw(DrawList& list) override;
    void OnWake() override;
};

// For a whole branch: fades it, and switches its controls and its hits.
class CanvasGroup : public Component {
public:
    float Alpha = 1;
    bool Interactable = true;
    bool ReceivesPointer = true;
};

// Clips drawing and hits of everything below to its rectangle; nested ones intersect.
class RectangleMask : public Component {};

}  // namespace engine
