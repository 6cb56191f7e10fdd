// How the engine's render folder finds what a camera sees. Nobody else includes this file.
#pragma once
#include "engine/render/Camera.h"
#include "engine/render/Renderers.h"

namespace engine {

class RenderPass {
public:
    // In the loop's draw phase; canvases and layouts settle before.
    static constexpr int LoopOrder = 100;

    static void Add(Renderer& renderer);
    static void Remove(Renderer& renderer);
    static int64_t PictureNumber();

    static void DrawAll();  // the picture of this frame
    static void Draw(Camera& camera);

private:
    struct Seen {
        uint64_t Key;  // order, then depth
        uint64_t Id;
        Renderer* Item;
        bool operator<(const Seen& other) const { return Key != other.Key ? Key < other.Key : Id < other.Id; }
    };
    static const std::vector<Seen>& Gather(const Camera& camera);  // what is in view, in drawing order
    static bool IsInView(const Renderer& renderer, const Camera& camera, Rect view);
};

}  // namespace engine
