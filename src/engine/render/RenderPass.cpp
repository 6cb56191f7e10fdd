/*
 * Keeps the list of renderers that are on and makes each frame's picture from it. For each camera,
 * Gather picks what is in view and sorts it, the renderers add themselves to one shared DrawList,
 * and the device draws that. MakePicture either paints at once or only calls SkipDrawing on what
 * is in view and leaves IsDue set, so that a later Paint can still draw the same picture.
 */
#include "engine/render/RenderPass.h"

#include <bit>

#include "engine/core/FrameTimes.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Window.h"

namespace engine {

namespace {

constexpr float LongestBlend = 150;  // units between where something is and where it is drawn

struct Pass {
    std::vector<Renderer*> All;  // that are on, about in the order of the last picture; gaps are none
    DrawList List;
    int64_t Number = 0;
    bool IsDue = false;  // the picture was not drawn yet
};
Pass& CurrentPass() {
    static Pass& pass = *new Pass;  // outlives every component
    return pass;
}

// Ascending like the floats themselves.
uint32_t Ascending(float value) {
    // Negative floats grow in bits as they fall in value, so all their bits are flipped; the
    // others only get the top bit. -1 becomes 0x407FFFFF, 0 becomes 0x80000000 and 1 becomes
    // 0xBF800000.
    uint32_t bits = std::bit_cast<uint32_t>(value + 0.f);  // one zero, not two
    return bits & 0x80000000u ? ~bits : bits | 0x80000000u;
}

const bool isInLoop = [] {
    Loop::Join(Loop::Phase::Draw, RenderPass::LoopOrder, RenderPass::MakePicture);
    return true;
}();

}  // namespace

void RenderPass::Add(Renderer& renderer) {
    renderer._place = uint32_t(CurrentPass().All.size());
    CurrentPass().All.push_back(&renderer);
}
// Leaves a gap, since closing it here would make the _place of all later ones wrong. Gather closes
// the gaps.
void RenderPass::Remove(Renderer& renderer) { CurrentPass().All[renderer._place] = nullptr; }

int64_t RenderPass::PictureNumber() { return CurrentPass().Number; }

const std::vector<Camera*>& RenderPass::Cameras() {
    static std::vector<Camera*> cameras;  // kept for its room
    cameras = Camera::_on;
    std::sort(cameras.begin(), cameras.end(),
              [](Camera* a, Camera* b) { return a->Order != b->Order ? a->Order < b->Order : a->Id() < b->Id(); });
    return cameras;
}

void RenderPass::MakePicture() {
    // Raised before Gather marks what it sees, because WasSeen compares the mark with this number.
    ++CurrentPass().Number;
    CurrentPass().IsDue = GraphicsDevice::IsReady();
    if (CurrentPass().IsDue && !Window::IsDrawnWhenRead()) return Paint();
    for (Camera* camera : Cameras()) {
        Camera::_current = camera;
        for (const Seen& seen : Gather(*camera)) seen.Item->SkipDrawing();
    }
    Camera::_current = nullptr;
}

void RenderPass::Paint() {
    // Cleared before drawing, so a further call for the same picture does nothing.
    if (!std::exchange(CurrentPass().IsDue, false)) return;
    if (!Camera::Main()) {  // between two scenes
        GraphicsDevice::DrawTo(nullptr);
        GraphicsDevice::Clear(Black);
    }
    for (Camera* camera : Cameras()) Draw(*camera);
}

void RenderPass::Draw(Camera& camera) {
    if (!GraphicsDevice::IsReady()) return;
    Camera* before = std::exchange(Camera::_current, &camera);
    DrawList& list = CurrentPass().List;
    Vector3 origin = camera.Drawn().Position;
    list.Clear(camera.Perspective ? origin : Vector3(Vector2(origin), 0), !camera.Perspective);
    for (const Seen& seen : Gather(camera)) {
        // A mesh sets the list's tint and a sprite does not, so without this a sprite would follow
        // with the tint of the mesh before it.
        list.SetTint(White);
        const FrameTimes::Share share(seen.Item->Class());
        try {
            seen.Item->Draw(list);
        } catch (...) {
            Log::CaughtException(fmt::format("drawing {}", seen.Item->Node().Name()));
        }
    }
    list.Arrange();
    GraphicsDevice::DrawTo(camera.Target.get());
    // With a fully transparent background the target keeps what earlier cameras drew on it.
    if (camera.Background.A > 0) GraphicsDevice::Clear(camera.Background);
    GraphicsDevice::Draw(list, camera.Projection());
    Camera::_current = before;
}

bool RenderPass::IsInView(const Renderer& renderer, const Camera& camera, Rect view) {
    if (camera.Perspective) {
        float depth = renderer.Node().Depth();
        if (depth <= camera.Drawn().Position.z) return false;
        view = camera.WorldView(depth);
    }
    // Only near the border it matters how far it is drawn from its present place.
    Rect bounds = renderer.Bounds();
    // In a view from 0 to 1000, what touches 150 to 850 is in and what lies wholly beyond -150 to
    // 1150 is out, wherever the blend puts it. Only between these is the drawn place looked up.
    if (Rect{view.Min + LongestBlend, view.Size - 2 * LongestBlend}.Overlaps(bounds)) return true;
    if (!Rect{view.Min - LongestBlend, view.Size + 2 * LongestBlend}.Overlaps(bounds)) return false;
    bounds.Min += Vector2(renderer.Node().DrawnMatrix()[3]) - renderer.Node().Position();
    return view.Overlaps(bounds);
}

const std::vector<RenderPass::Seen>& RenderPass::Gather(const Camera& camera) {
    static std::vector<Seen> seen;
    static std::vector<uint32_t> places;
    seen.clear();
    places.clear();
    std::vector<Renderer*>& all = CurrentPass().All;
    Rect view = camera.WorldView();
    uint32_t kept = 0;
    for (Renderer* renderer : all) {
        if (!renderer) continue;
        // Closes the gaps while walking: kept never runs ahead of the loop, so no entry is
        // overwritten before it was read.
        all[renderer->_place = kept++] = renderer;
        if (!IsInView(*renderer, camera, view)) continue;
        renderer->_seenInPicture = CurrentPass().Number;
        // Flipping the top bit sorts negative orders before positive ones as unsigned numbers. The
        // inverted depth below puts the farther first: at equal order, depth 10 is drawn before
        // depth 5, which then covers it.
        uint64_t order = uint32_t(renderer->Order) ^ 0x80000000u;
        seen.push_back({order << 32 | ~Ascending(renderer->Node().Depth()), renderer->Id(), renderer});
        places.push_back(renderer->_place);
    }
    all.resize(kept);

    // The order hardly ever changes from picture to picture, so it is kept.
    if (std::is_sorted(seen.begin(), seen.end())) return seen;
    std::sort(seen.begin(), seen.end());
    // The seen ones share out the same places anew, in drawing order; the rest stay put. If C, A,
    // B is the order and they held 9, 2, 5, they now hold 2, 5, 9, and the next walk finds them
    // sorted.
    for (size_t i = 0; i < seen.size(); ++i) all[seen[i].Item->_place = places[i]] = seen[i].Item;
    return seen;
}

}  // namespace engine
