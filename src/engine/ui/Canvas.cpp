/*
 * Fits the canvases that follow a camera to its view, before the pointers are handled and again
 * before drawing, and passes drawing and hits on to a CanvasPicture that lives only while the
 * canvas is on. Canvas, group and mask each enter themselves in the parts of their node's
 * Rectangle and call TellCanvas when they come or go. Of nested canvases only the outermost may be
 * fitted.
 */
#include "engine/ui/Canvas.h"

#include "engine/core/Loop.h"
#include "engine/ui/CanvasPicture.h"
#include "engine/ui/LayoutPass.h"

COMPONENT(engine::Canvas, engine::Renderer, (Camera, OptionalReference), Reference, Match, InWorld)
COMPONENT(engine::CanvasGroup, engine::Component, Alpha, Interactable, ReceivesPointer)
COMPONENT(engine::RectangleMask, engine::Component)

namespace engine {

namespace {
std::vector<Canvas*> Shown;

const Canvas* CanvasAbove(const SceneObject& node) {
    // Starts at the parent, so that a canvas does not find itself.
    return node.Parent() ? node.Parent()->GetInParents<Canvas>() : nullptr;
}
}  // namespace

Canvas::Canvas() = default;
Canvas::~Canvas() = default;

void Canvas::OnEnabled() {
    Renderer::OnEnabled();
    // Told before _parts.Canvas names this one; OnDisabled likewise clears the entry first.
    Rectangle::Of(Node()).TellCanvas();  // one above loses these elements
    Rectangle()->_parts.Canvas = this;
    _picture = std::make_unique<CanvasPicture>(*this);
    Shown.push_back(this);
    FitToView();
}

void Canvas::OnDisabled() {
    Renderer::OnDisabled();
    if (Rectangle()) {
        Rectangle()->_parts.Canvas = nullptr;
        Rectangle()->TellCanvas();
    }
    std::erase(Shown, this);
    _picture.reset();  // with it go its triangles and the pictures they use
}

// ---- place in front of the camera ------------------------------------------------------------------------

engine::Camera* Canvas::ViewingCamera() const {
    if (Camera) return Camera;
    const Canvas* above = CanvasAbove(Node());
    return above ? above->ViewingCamera() : Camera::Main();
}

bool Canvas::IsFitted() const { return !InWorld && !CanvasAbove(Node()); }

float Canvas::PixelsPerUnit() const {
    engine::Camera* camera = ViewingCamera();
    if (!camera) return 1;
    Vector2 share = camera->PixelSize() / Reference;
    // The shares are mixed as logarithms: with 1600 by 1800 pixels and a reference of 800 by 450
    // they are 2 and 4, so Match 0 gives 2, Match 1 gives 4 and 0.5 gives 2.83.
    return std::exp2((1 - Match) * std::log2(share.x) + Match * std::log2(share.y));
}

Vector2 Canvas::Size() const {
    engine::Camera* camera = ViewingCamera();
    return camera ? camera->PixelSize() / PixelsPerUnit() : Reference;
}

void Canvas::FitToView() {
    engine::Camera* camera = ViewingCamera();
    if (!camera || !IsFitted()) return;
    Vector2 size = Size();
    // Without pixels the size comes out as 0 / 0, which is no number; written this way the test
    // catches that too.
    if (!(size.x > 0 && size.y > 0)) return;  // a minimised window
    const engine::Camera::View view = camera->Seen();
    Rectangle()->SetSizeDelta(size);
    Node().SetPosition(Vector2(view.Position));
    Node().SetRotation(view.Rotation);
    // A view 9 units high and a canvas of 450 give a scale of 0.02.
    Node().SetLocalScale(camera->WorldSize(view).y / size.y);
}

void Canvas::FitAll() {
    for (Canvas* canvas : Shown) canvas->FitToView();
}

// Setting this value is what joins the loop. Layouts settle after the fit, since they may depend
// on the size it sets.
const bool Canvas::_isInLoop = [] {
    constexpr int BeforeThePointers = 50, BeforeThePicture = -100;
    Loop::Join(Loop::Phase::Input, BeforeThePointers, FitAll);  // the window may have changed
    Loop::Join(Loop::Phase::Draw, BeforeThePicture, [] {
        FitAll();
        SettleLayouts();
    });
    return true;
}();

void Canvas::SettleLayouts() { LayoutPass::Settle(); }

// ---- picture -----------------------------------------------------------------------------------------------

Rect Canvas::Bounds() const {
    // Starts inside out, so the first corner sets both.
    Vector2 low(1e30f, 1e30f), high = -low;
    for (Vector2 corner : Rectangle()->WorldCorners()) low = glm::min(low, corner), high = glm::max(high, corner);
    return {low, high - low};
}

void Canvas::Draw(DrawList& list) {
    // Other cameras see the world without the screens in front of the player.
    const Canvas* top = this;
    while (const Canvas* above = CanvasAbove(top->Node())) top = above;
    if (top->IsFitted() && Camera::Current() != top->ViewingCamera()) return;
    list.SetFrame(Node().WorldMatrix());
    list.SetTint(Tint);
    _picture->Draw(list);
}

const std::vector<Canvas*>& Canvas::InFront() {
    // Ids decide between equals, since std::sort does not keep their order.
    std::sort(Shown.begin(), Shown.end(), [](const Canvas* a, const Canvas* b) {
        if (a->Order != b->Order) return a->Order > b->Order;
        if (a->Node().Depth() != b->Node().Depth()) return a->Node().Depth() < b->Node().Depth();
        return a->Id() > b->Id();
    });
    return Shown;
}

Graphic* Canvas::ElementAt(Vector2 screenPoint) {
    engine::Camera* camera = ViewingCamera();
    // From the screen to the world, then into canvas units. Null when the canvas is off, as it
    // then has no picture.
    return camera && _picture ? _picture->At(Node().ToLocal(camera->ToWorld(screenPoint))) : nullptr;
}

// ---- groups and masks ----------------------------------------------------------------------------------------

void CanvasGroup::OnEnabled() {
    // Set at each coming, so a window opened again waits for its pictures again.
    _isComing = true;
    Rectangle& rectangle = Rectangle::Of(Node());
    rectangle._parts.Group = this;
    rectangle.TellCanvas();
}
void CanvasGroup::OnDisabled() {
    Rectangle* rectangle = Node().Rectangle();
    if (!rectangle) return;
    rectangle->_parts.Group = nullptr;
    rectangle->TellCanvas();
}
void RectangleMask::OnEnabled() {
    Rectangle& rectangle = Rectangle::Of(Node());
    rectangle._parts.Mask = this;
    rectangle.TellCanvas();
}
void RectangleMask::OnDisabled() {
    Rectangle* rectangle = Node().Rectangle();
    if (!rectangle) return;
    rectangle->_parts.Mask = nullptr;
    rectangle->TellCanvas();
}

}  // namespace engine
