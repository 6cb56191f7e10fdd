#include "engine/render/Window.h"

#include <cstdlib>

#include <SDL.h>
#include <epoxy/gl.h>

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Resources.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "engine/render/RenderPass.h"

namespace engine {

namespace {
constexpr int SmoothSamples = 4;  // of each pixel, for the edges of meshes

SDL_Window* Shown = nullptr;
SDL_GLContext Context = nullptr;
int Width = 1280, Height = 720;  // as asked for
int Samples = 0;
bool InMemory = false, DrawnWhenRead = false;

SDL_Window* CreateWindow() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, Samples > 0);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, Samples);
    return SDL_CreateWindow("", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, Width, Height,
                            SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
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
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", true);
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

bool CreateWindowAndContext() {
    Shown = CreateWindow();
    Context = Shown ? SDL_GL_CreateContext(Shown) : nullptr;
    if (Context) return true;
    if (Shown) SDL_DestroyWindow(std::exchange(Shown, nullptr));
    // Not every device has smooth edges.
    return std::exchange(Samples, 0) && CreateWindowAndContext();
}

// Of several samples for a pixel the device hands out only one; copied elsewhere they are mixed.
class MixedPixels {
public:
    MixedPixels(glm::ivec2 size) {
        GLint alpha = 0;
        glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, GL_BACK, GL_FRAMEBUFFER_ATTACHMENT_ALPHA_SIZE, &alpha);
        glGenRenderbuffers(1, &_pixels);
        glBindRenderbuffer(GL_RENDERBUFFER, _pixels);
        glRenderbufferStorage(GL_RENDERBUFFER, alpha ? GL_RGBA8 : GL_RGB8, size.x, size.y);
        glGenFramebuffers(1, &_frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _frame);
        glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _pixels);
        glDisable(GL_SCISSOR_TEST);
        glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, _frame);
    }
    ~MixedPixels() {
        glDeleteFramebuffers(1, &_frame);  // the window's own takes its place again
        glDeleteRenderbuffers(1, &_pixels);
    }
    MixedPixels(const MixedPixels&) = delete;

private:
    GLuint _frame = 0, _pixels = 0;
};
}  // namespace

bool Window::Open(Kind kind) {
    DrawnWhenRead = kind == Kind::ForPictures;
    if (Shown) return true;
    InMemory = kind != Kind::OnDisplay;
    Samples = kind == Kind::InMemory ? 0 : SmoothSamples;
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
    SDL_StopTextInput();
    SDL_SetWindowMinimumSize(Shown, 320, 180);
    SDL_GL_SetSwapInterval(InMemory ? 0 : 1);
    return true;
}

void Window::Close() {
    if (!Shown) return;
    SDL_GL_DeleteContext(std::exchange(Context, nullptr));
    SDL_DestroyWindow(std::exchange(Shown, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::IsOpen() { return Shown; }
bool Window::IsDrawnWhenRead() { return Shown && DrawnWhenRead; }

Vector2 Window::PixelSize() {
    int width = Width, height = Height;
    if (Shown) SDL_GL_GetDrawableSize(Shown, &width, &height);
    return {float(width), float(height)};
}

void Window::Resize(int width, int height) {
    if (width == Width && height == Height) return;
    Width = width, Height = height;
    if (!Shown) return;
    if (!InMemory) return SDL_SetWindowSize(Shown, width, height);
    // The picture in memory keeps the size that it was made with.
    SDL_Window* old = std::exchange(Shown, CreateWindow());
    SDL_GL_MakeCurrent(Shown, Context);
    SDL_DestroyWindow(old);
}

void Window::Present() {
    if (Shown) SDL_GL_SwapWindow(Shown);
}

std::vector<uint8_t> Window::ReadRgb() {
    RenderPass::Paint();
    GraphicsDevice::DrawTo(nullptr);
    MixedPixels mixed(PixelSize());
    return GraphicsDevice::ReadRgb();
}

void Window::SetTitle(const std::string& title, const std::string& icon) {
    SDL_SetWindowTitle(Shown, title.c_str());
    std::string file = Resources::FindFile("art/" + icon + PictureFile::Extension);
    if (file.empty()) return Log::Error("no picture {} for the window", icon);
    PictureFile picture = PictureFile::Read(file);
    int row = picture.PixelWidth * 4;
    // The lowest row comes first, so the surface is walked upwards.
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormat(0, picture.PixelWidth, picture.PixelHeight, 32, SDL_PIXELFORMAT_RGBA32);
    for (int y = 0; y < picture.PixelHeight; ++y)
        std::copy_n(&picture.Pixels[size_t(y * row)], row,
                    static_cast<uint8_t*>(surface->pixels) + (picture.PixelHeight - 1 - y) * surface->pitch);
    SDL_SetWindowIcon(Shown, surface);
    SDL_FreeSurface(surface);
}

void Window::ToggleFullScreen() {
    bool isFull = SDL_GetWindowFlags(Shown) & SDL_WINDOW_FULLSCREEN;
    SDL_SetWindowFullscreen(Shown, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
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
