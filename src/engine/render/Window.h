#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Math.h"

union SDL_Event;

namespace engine {

// The game's window with its OpenGL ES 3.0 context, which stays current on the main thread. Without a
// display it is a picture in memory, drawn by the software renderer.
class Window {
public:
    enum class Kind {
        OnDisplay,
        InMemory,     // quick, with rough edges: for tests
        ForPictures,  // in memory, but as smooth as on a display; drawn only when somebody reads it
    };
    // False, logged, when it cannot be had. An open window only changes when it is drawn.
    static bool Open(Kind kind);
    static void Close();
    static void Abandon();  // one that is gone; its system is asked nothing more
    static bool IsOpen();
    static bool IsDrawnWhenRead();
    static bool HasShownAny();  // picture; nothing moves before, so the first one is made without regard to time
    // For a thread beside the frames that fills textures. False before the first picture, and when the system gives no
    // second context.
    static bool HasSecondContext();
    static bool UseSecondContext(bool isUsed);
    static int Samples();  // of each pixel, for the edges of meshes; 0: one is enough

    static Vector2 PixelSize();  // also known before it opens
    static void Resize(int width, int height);
    static void Present();                  // shows what was drawn
    static std::vector<uint8_t> ReadRgb();  // what was drawn since, top row first

    // What the desktop calls it and shows for it: a picture's path.
    static void SetTitle(const std::string& title, const std::string& icon);
    static void ToggleFullScreen();
    static void Handle(const SDL_Event& event);  // what happened to the window
};

}  // namespace engine
