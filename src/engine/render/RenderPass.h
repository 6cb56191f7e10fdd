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

    // The picture of this frame: what is in view, and the drawing of it, unless that can wait until
    // somebody reads the picture.
    static void MakePicture();
    static void Paint();  // if it was not drawn yet
    static void Draw(Camera& camera);

private:
    struct Seen {
        uint64_t Key;  // order, then depth
        uint64_t Id;
        Renderer* Item;
        bool operator<(const Seen& other) const { return Key != other.Key ? Key < other.Key : Id < other.Id; }
    };
    static const std::vector<Camera*>& Cameras();                  // that are on, in their order
    static const std::vector<Seen>& Gather(const Camera& camera);  // what is in view, in drawing order
    static bool IsInView(const Renderer& renderer, const Camera& camera, Rect view);
};

}  // namespace engine
