/*
 * Moves a content rectangle behind a view by drag, wheel and remaining speed, and brings it back
 * to its ends unless movement is Free. Drag events move the content at once and add up the way in
 * _dragged. Once a frame Settle turns that sum into Velocity while the drag lasts, and afterwards
 * lets Glide use the speed up. Gap is the measure they share, and MoveContent the last step, which
 * leaves a switched-off axis alone.
 */
#include "engine/ui/ScrollView.h"

#include "engine/core/Loop.h"
#include "engine/core/Time.h"

ENUMERATION(engine::ScrollView::Movement, Free, Elastic, Clamped)
COMPONENT(engine::ScrollView, engine::Component, Content, (Viewport, OptionalReference), Horizontal, Vertical, Moves,
          WheelStep, StopMovement)

namespace engine {

namespace {

constexpr float KeptSpeed = 0.135f;  // share of it that is left after a second
constexpr float ElasticTime = 0.1f;  // seconds
constexpr float SlowestSpeed = 1;    // units per second; below it the content rests
constexpr float Resistance = 0.55f;  // of the rubber band beyond the ends
constexpr float SpeedMemory = 0.1f;  // seconds of a drag that make the speed of a throw
constexpr float Hair = 0.01f;        // units; a gap that nobody sees

std::vector<ScrollView*> ShownScrollViews;

// The way that is left when content is pulled `over` units beyond its end.
float Stretched(float over, float view) {
    // A view without size would make the next line divide by zero.
    if (view <= 0) return 0;
    // Grows ever more slowly towards the size of the view: in a view of 100, a pull of 100 leaves
    // about 35 and a pull of 1000 about 85.
    float stretched = (1 - 1 / (std::abs(over) * Resistance / view + 1)) * view;
    return over < 0 ? -stretched : stretched;
}

// A spring without swinging that brings `value` home in about ElasticTime.
float SpringBack(float value, float target, float& speed, float delta) {
    // Uses the exact solution of the damped spring, so a long frame cannot make it overshoot
    // wildly. From rest, 100 units away, 0.1 seconds leave about 41.
    float stiffness = 2 / ElasticTime, way = value - target;
    float decay = std::exp(-stiffness * delta);
    float pull = (speed + stiffness * way) * delta;
    speed = (speed - stiffness * pull) * decay;
    float next = target + (way + pull) * decay;
    // Passing the target counts as arrival as well; otherwise a fast throw could carry the content
    // through to the other side.
    bool hasArrived = (way > 0) != (next > target) || std::abs(next - target) < Hair;
    if (!hasArrived) return next;
    speed = 0;
    return target;
}

const bool haveScrollViewsJoined = [] {
    Loop::Join(Loop::Phase::Settle, 0, [] {
        // Goes by index because a view enabled during a Settle may make the vector move its
        // storage.
        for (size_t i = 0; i < ShownScrollViews.size(); ++i) ShownScrollViews[i]->Settle();
    });
    return true;
}();

}  // namespace

void ScrollView::OnEnabled() { ShownScrollViews.push_back(this); }
void ScrollView::OnDisabled() {
    std::erase(ShownScrollViews, this);
    // Later drag events of a finger that is still down are ignored until a new drag begins.
    _dragging = false;
    StopMovement();
}

// ---- geometry --------------------------------------------------------------------------------------------------

const Rectangle& ScrollView::View() const { return Viewport ? *Viewport : Rectangle::Of(Node()); }

Rect ScrollView::ContentArea() const {
    Vector2 low(1e30f, 1e30f), high = -low;
    // The corners go through the world, so scale and rotation of the content count; the result is
    // the upright box around them.
    for (Vector2 corner : Content->WorldCorners()) {
        corner = View().Node().ToLocal(corner);
        low = glm::min(low, corner);
        high = glm::max(high, corner);
    }
    return {low, high - low};
}

// How far the content has to go, once moved so, to leave nothing of the view empty. Content smaller
// than the view keeps to the side of its pivot.
Vector2 ScrollView::Gap(Vector2 moved) const {
    Rect view = View().Local(), content = ContentArea();
    Vector2 gap(0, 0);
    for (int axis : {0, 1}) {
        if (!(axis == 0 ? Horizontal : Vertical)) continue;
        // Small content is treated as if it filled the view, with the spare room split by the
        // pivot: at pivot 0 all of it lies to the right, so the left edges must meet.
        float spare = std::max(view.Size[axis] - content.Size[axis], 0.f), pivot = Content->Pivot()[axis];
        float low = content.Min[axis] + moved[axis] - spare * pivot;
        float high = content.Max()[axis] + moved[axis] + spare * (1 - pivot);
        // A view from -50 to 50 and content from -30 to 170 give a gap of -20. The tolerance keeps
        // rounding errors from waking the spring again and again.
        if (low > view.Min[axis] + Hair)
            gap[axis] = view.Min[axis] - low;
        else if (high < view.Max()[axis] - Hair)
            gap[axis] = view.Max()[axis] - high;
    }
    return gap;
}

Vector2 ScrollView::Share() const {
    if (!Content) return {0, 0};
    Rect view = View().Local(), content = ContentArea();
    Vector2 share(0, 0);
    for (int axis : {0, 1}) {
        float hidden = content.Size[axis] - view.Size[axis];
        // With 100 units hidden, a view that starts at -50 and content that starts at -80 give
        // 0.3. The clamp is for content pulled beyond its ends.
        if (hidden > Hair) share[axis] = std::clamp((view.Min[axis] - content.Min[axis]) / hidden, 0.f, 1.f);
    }
    return share;
}

void ScrollView::SetShare(Vector2 share) {
    if (!Content) return;
    Rect view = View().Local(), content = ContentArea();
    Vector2 hidden = glm::max(content.Size - view.Size, Vector2(0, 0));
    // Share solved for the content's lower edge, as a way from where it is now.
    Vector2 by = view.Min - share * hidden - content.Min;
    for (int axis : {0, 1})
        if (!(axis == 0 ? Horizontal : Vertical) || hidden[axis] <= 0) by[axis] = 0;
    MoveContent(Content->AnchoredPosition() + by);
}

void ScrollView::MoveContent(Vector2 position) {
    Vector2 now = Content->AnchoredPosition();
    Content->SetAnchoredPosition({Horizontal ? position.x : now.x, Vertical ? position.y : now.y});
}

// ---- pushing ---------------------------------------------------------------------------------------------------

bool ScrollView::Handles(PointerEvent::Kind kind) const {
    using Kind = PointerEvent::Kind;
    return kind == Kind::BeginDrag || kind == Kind::Drag || kind == Kind::EndDrag || kind == Kind::Scroll;
}

// A press is enough to halt gliding content, before any drag begins.
void ScrollView::OnDragPossible(const PointerEvent&) { StopMovement(); }

void ScrollView::OnBeginDrag(const PointerEvent& event) {
    // A second finger cannot take over a drag that is under way.
    if (_dragging || !Content) return;
    _dragging = true;
    _pointer = event.Pointer;
    // Measured in the view's frame, which stays put while the content moves.
    _dragStart = View().FromScreen(event.Position);
    _contentStart = _lastPosition = Content->AnchoredPosition();
}

void ScrollView::OnDrag(const PointerEvent& event) {
    if (!_dragging || event.Pointer != _pointer || !Content) return;
    Vector2 now = Content->AnchoredPosition();
    _contentStart += now - _lastPosition;  // what code moved meanwhile stays moved
    // Counts from the start of the drag instead of adding up deltas, so content held at its end
    // follows again only once the finger has come back to where it passed that end.
    Vector2 position = _contentStart + View().FromScreen(event.Position) - _dragStart;
    if (Moves != Movement::Free) {
        // The gap points back against the pull. Adding it lands on the end, and taking off its
        // stretched form lets part of the pull through: a gap of -100 in a view of 100 leaves the
        // content about 35 beyond.
        Vector2 gap = Gap(position - now);
        position += gap;
        if (Moves == Movement::Elastic)
            for (int axis : {0, 1}) position[axis] -= Stretched(gap[axis], View().Size()[axis]);
    }
    MoveContent(position);
    // Read back because a switched-off axis did not follow; only real movement may count towards
    // the speed.
    _lastPosition = Content->AnchoredPosition();
    _dragged += _lastPosition - now;
}

void ScrollView::OnEndDrag(const PointerEvent& event) {
    if (event.Pointer == _pointer) _dragging = false;
}

void ScrollView::OnScrollWheel(const PointerEvent& event) {
    if (!Content) return;
    // A wheel has one direction: lists that only go sideways follow it too.
    Vector2 by = Vertical ? Vector2(0, -event.Delta.y) : Vector2(event.Delta.y, 0);
    Vector2 way = by * WheelStep;
    // The wheel stops at the ends even when movement is Elastic.
    if (Moves != Movement::Free) way += Gap(way);
    MoveContent(Content->AnchoredPosition() + way);
}

// ---- every frame -----------------------------------------------------------------------------------------------

void ScrollView::Settle() {
    const float delta = Time::RealDelta();
    // Without elapsed time there is no speed to compute; _dragged is kept for the next frame.
    if (!Content || delta <= 0) return;
    const Vector2 fingerSpeed = std::exchange(_dragged, {0, 0}) / delta;
    // During a drag the speed nears the finger's by delta / SpeedMemory, a fifth of the difference
    // in a frame of 0.02 seconds. A finger that rests before it lets go therefore throws weakly or
    // not at all.
    if (!_dragging)
        Glide(delta);
    else
        Velocity += (fingerSpeed - Velocity) * std::min(delta / SpeedMemory, 1.f);
}

void ScrollView::Glide(float delta) {
    const Vector2 gap = Moves == Movement::Free ? Vector2(0, 0) : Gap({0, 0});
    if (gap == Vector2(0, 0) && Velocity == Vector2(0, 0)) return;
    Vector2 position = Content->AnchoredPosition();
    for (int axis : {0, 1}) {
        if (Moves == Movement::Elastic && gap[axis] != 0) {
            // The spring takes over the speed of the throw, so content that shoots past its end
            // slows down smoothly before it returns.
            position[axis] = SpringBack(position[axis], position[axis] + gap[axis], Velocity[axis], delta);
            continue;
        }
        // The power makes the loss independent of the frame rate: two steps of half a second leave
        // the same 0.135 as one of a second.
        Velocity[axis] *= std::pow(KeptSpeed, delta);
        if (std::abs(Velocity[axis]) < SlowestSpeed) Velocity[axis] = 0;
        position[axis] += Velocity[axis] * delta;
    }
    // The step is cut at the end, and the speed goes with it, or it would go on pushing there in
    // the following frames.
    if (Moves == Movement::Clamped) {
        const Vector2 back = Gap(position - Content->AnchoredPosition());
        position += back;
        for (int axis : {0, 1})
            if (back[axis] != 0) Velocity[axis] = 0;
    }
    MoveContent(position);
}

}  // namespace engine
