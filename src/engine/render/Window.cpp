/*
 * Owns the one SDL window and its OpenGL ES context, on a display or in memory, as state of this
 * file that the static methods share. Open starts the video system, then makes window and context;
 * Close takes them down in the reverse order, the graphics device first. Present copies what was
 * drawn and swaps, and after the first picture on a display it makes a second context that shares
 * its textures with the first. ReadRgb paints and reads instead of swapping.
 */
#include "engine/render/Window.h"

#include <cstdlib>

#include <SDL.h>
#include <epoxy/gl.h>

#include "engine/core/Application.h"
#include "engine/core/FrameTimes.h"
#include "engine/core/Log.h"
#include "engine/data/Resources.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "engine/render/RenderPass.h"

namespace engine {

namespace {
SDL_Window* Shown = nullptr;
SDL_GLContext Context = nullptr, SecondContext = nullptr;
int Width = 1280, Height = 720;  // as asked for
bool InMemory = false, DrawnWhenRead = false, HasSmoothEdges = false;
bool HasShownPicture = false;

bool IsOnWayland() { return std::string_view(SDL_GetCurrentVideoDriver()) == "wayland"; }

// One that finds no room beside its title bar fills the display instead.
bool FillsDisplay() {
    // With a usable area of 1280 by 720 the default size fits in width, but 720 + 40 is more than
    // 720, so it fills the display.
    constexpr int TitleBar = 40;
    SDL_Rect room;
    if (InMemory || SDL_GetDisplayUsableBounds(0, &room) != 0) return false;
    return Width > room.w || Height + TitleBar > room.h;
}

SDL_Window* CreateWindow() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    // Wayland ends a game whose first picture has another size than the filled display.
    const uint32_t filling = FillsDisplay() && !IsOnWayland() ? SDL_WINDOW_MAXIMIZED : 0;
    // The size is in screen units; with high DPI the picture may have more pixels, which PixelSize
    // asks for.
    return SDL_CreateWindow("", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, Width, Height,
                            SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | filling);
}

bool OpenDisplay() {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return false;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    // Where no display answers, the library falls back on what nobody sees.
    std::string_view driver = SDL_GetCurrentVideoDriver();
    if (driver != "offscreen" && driver != "dummy") return true;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return false;
}

bool OpenMemory() {
    // Both have to be set before SDL starts its video system and loads the driver.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", true);
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

bool CreateWindowAndContext() {
    Shown = CreateWindow();
    Context = Shown ? SDL_GL_CreateContext(Shown) : nullptr;
    if (Context) return true;
    if (Shown) SDL_DestroyWindow(std::exchange(Shown, nullptr));
    return false;
}

void MakeSecondContext() {
    // There a context without a window is called current, but is not.
    if (IsOnWayland()) return;
    // Sharing is with the context that is current now, the main one. Making a context also makes
    // it current, so the main one is put back afterwards.
    SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
    SecondContext = SDL_GL_CreateContext(Shown);
    SDL_GL_MakeCurrent(Shown, Context);
}

}  // namespace

bool Window::Open(Kind kind) {
    // Set even if the window is already open; the kind otherwise stays what it was when the window
    // was made.
    DrawnWhenRead = kind == Kind::ForPictures;
    if (Shown) return true;
    InMemory = kind != Kind::OnDisplay;
    HasSmoothEdges = kind != Kind::InMemory;
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // or each press would count twice
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    if (!(InMemory ? OpenMemory() : OpenDisplay())) {
        Log::Error("There is no display to open a window on.");
        return false;
    }
    if (!CreateWindowAndContext()) {
        Log::Error("The window cannot be opened: {}", SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return false;
    }
    // SDL starts with text input on where there is no screen keyboard.
    SDL_StopTextInput();
    SDL_SetWindowMinimumSize(Shown, 320, 180);
    if (FillsDisplay() && IsOnWayland()) SDL_MaximizeWindow(Shown);
    SDL_GL_SetSwapInterval(InMemory ? 0 : 1);
    return true;
}

void Window::Close() {
    if (!Shown) return;
    // The device goes while its context is still there to be asked.
    GraphicsDevice::Close();
    if (SecondContext) SDL_GL_DeleteContext(std::exchange(SecondContext, nullptr));
    SDL_GL_DeleteContext(std::exchange(Context, nullptr));
    SDL_DestroyWindow(std::exchange(Shown, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::Abandon() {
    if (!Shown) return;
    GraphicsDevice::Close();
    Context = SecondContext = nullptr;
    Shown = nullptr;
}

bool Window::IsOpen() { return Shown; }
bool Window::IsDrawnWhenRead() { return Shown && DrawnWhenRead; }
bool Window::HasShownAny() { return HasShownPicture; }
bool Window::HasSecondContext() { return SecondContext; }
// Some systems want a window for it, others refuse one that is in use.
bool Window::UseSecondContext(bool isUsed) {
    // A context can be current on one thread only, so a thread gives it back before another takes
    // it.
    if (!isUsed) return SDL_GL_MakeCurrent(nullptr, nullptr) == 0;
    return SDL_GL_MakeCurrent(nullptr, SecondContext) == 0 || SDL_GL_MakeCurrent(Shown, SecondContext) == 0;
}
int Window::Samples() { return HasSmoothEdges ? 4 : 0; }

Vector2 Window::PixelSize() {
    int width = Width, height = Height;
    if (Shown) SDL_GL_GetDrawableSize(Shown, &width, &height);
    return {float(width), float(height)};
}

void Window::Resize(int width, int height) {
    // Compared with the size last asked for, not with what the user made of the window. Before the
    // window opens, the size is only kept for it.
    if (width == Width && height == Height) return;
    Width = width, Height = height;
    if (!Shown) return;
    if (!InMemory) return SDL_SetWindowSize(Shown, width, height);
    // The picture in memory keeps the size that it was made with.
    SDL_Window* old = std::exchange(Shown, CreateWindow());
    // The context moves to the new window before the old one goes, so it is not left without one.
    SDL_GL_MakeCurrent(Shown, Context);
    SDL_DestroyWindow(old);
}

void Window::Present() {
    if (!Shown || DrawnWhenRead) return;
    GraphicsDevice::ShowInWindow();
    // Waits until the device has drawn everything, so that its work is counted under "showing".
    if (FrameTimes::AreOn) glFinish();  // the wait for the display is nobody's
    FrameTimes::Ended("showing");
    SDL_GL_SwapWindow(Shown);
    const bool isFirst = !std::exchange(HasShownPicture, true);
    if (isFirst && !InMemory && !Application::IsQuitting()) MakeSecondContext();  // the first picture does not wait
}

std::vector<uint8_t> Window::ReadRgb() {
    // Takes the place of Present, which does nothing when the window is drawn only on reading.
    RenderPass::Paint();
    GraphicsDevice::DrawTo(nullptr);
    GraphicsDevice::ShowInWindow();
    return GraphicsDevice::ReadRgb();
}

void Window::SetTitle(const std::string& title, const std::string& icon) {
    SDL_SetWindowTitle(Shown, title.c_str());
    std::string file = Resources::FindFile("art/" + icon + PictureFile::Extension);
    if (file.empty()) return Log::Error("no picture {} for the window", icon);
    PictureFile picture = PictureFile::ReadAll(file);
    int row = picture.PixelWidth * 4;
    // The lowest row comes first, so the surface is walked upwards.
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormat(0, picture.PixelWidth, picture.PixelHeight, 32, SDL_PIXELFORMAT_RGBA32);
    // Of 32 rows, row 0 goes to row 31 of the surface. The surface may pad its rows, so its own
    // pitch counts there.
    for (int y = 0; y < picture.PixelHeight; ++y)
        std::copy_n(&picture.Pixels[size_t(y * row)], row,
                    static_cast<uint8_t*>(surface->pixels) + (picture.PixelHeight - 1 - y) * surface->pitch);
    SDL_SetWindowIcon(Shown, surface);
    // SDL has made its own copy of the icon.
    SDL_FreeSurface(surface);
}

void Window::ToggleFullScreen() {
    // Remembered from going full screen until coming back. It is only ever true on Wayland, where
    // the window is restored first and maximized again at the end.
    static bool wasMaximized = false;
    const uint32_t flags = SDL_GetWindowFlags(Shown);
    if (flags & SDL_WINDOW_FULLSCREEN) {
        SDL_SetWindowFullscreen(Shown, 0);
        if (wasMaximized) SDL_MaximizeWindow(Shown);
        return;
    }
    // Wayland ends a game that comes back from the whole screen as a maximized window.
    wasMaximized = IsOnWayland() && flags & SDL_WINDOW_MAXIMIZED;
    if (wasMaximized) SDL_RestoreWindow(Shown);
    SDL_SetWindowFullscreen(Shown, SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void Window::Handle(const SDL_Event& event) {
    if (event.type == SDL_QUIT) return Application::Quit();
    if (event.type != SDL_WINDOWEVENT || InMemory) return;  // a picture in memory is hidden when it is resized
    switch (event.window.event) {
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN: return Application::SetPaused(true);
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_SHOWN: return Application::SetPaused(false);
        case SDL_WINDOWEVENT_FOCUS_GAINED: return Application::SetFocus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST: return Application::SetFocus(false);
    }
}

}  // namespace engine
