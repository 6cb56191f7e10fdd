// Sprites of the scene against the same triangles through SDL's own renderer.
#include <SDL.h>

#include "Ratio.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderers.h"
#include "engine/render/Window.h"

using namespace engine;

namespace {

constexpr int Count = 10'000;
constexpr float Width = 800, Height = 450, Side = 6;
// SDL draws them all with the one that it has.
constexpr const char* Shaders[] = {"Sprite", "Character", "Basic/Transparent", "GreyOut"};

struct Mover {
    Vector2 Place, Speed;
    float Angle;
    int Picture;
    Color Shade;

    void Step() {
        Place += Speed;
        // A sprite past the edge turns round on that axis: at x = 399 with speed 2 it reaches 401,
        // beyond 400, and the next step takes it back to 399.
        for (int axis : {0, 1})
            if (std::abs(Place[axis]) > (axis ? Height : Width) / 2) Speed[axis] = -Speed[axis];
        Angle += 3;
    }
};

// The fixed seed gives both renderers the same sprites. Pictures are picked at random, so with
// four textures about three of four neighbours differ and the texture keeps changing along the
// list.
std::vector<Mover> MakeMovers(int textures) {
    std::vector<Mover> movers;
    SeededRandom random(7);
    for (int i = 0; i < Count; ++i)
        movers.push_back({{random.Range(-Width / 2, Width / 2), random.Range(-Height / 2, Height / 2)},
                          {random.Range(-2.f, 2.f), random.Range(-2.f, 2.f)},
                          random.Range(0.f, 360.f),
                          random.Next(textures),
                          {1, random.Range(0.f, 1.f), 1, 1}});
    return movers;
}

// A plain square of 16 x 16 with four bytes a pixel. All four channels get the same value, 190 for
// picture 3, so it is translucent and has to be blended.
std::vector<uint8_t> Pixels(int picture) { return std::vector<uint8_t>(16 * 16 * 4, uint8_t(100 + picture * 30)); }

class Ours {
public:
    explicit Ours(int textures) : _movers(MakeMovers(textures)) {
        SceneObject::Create("camera")->Add<Camera>();
        std::vector<std::shared_ptr<Sprite>> sprites;
        std::vector<std::shared_ptr<Material>> materials;
        for (int i = 0; i < textures; ++i) {
            sprites.push_back(Sprite::Of(Texture::Create(16, 16, Pixels(i).data(), {Side, Side})));
            materials.push_back(Material::Create(Shaders[i]));
            materials[size_t(i)]->SetMainColor({1, 1, float(i) / float(textures), 1});
        }
        for (const Mover& mover : _movers)
            _sprites.push_back(SceneObject::Create("sprite")->Add<SpriteRenderer>([&](SpriteRenderer& sprite) {
                sprite.Sprite = sprites[size_t(mover.Picture)];
                sprite.Material = materials[size_t(mover.Picture)];
                sprite.Tint = mover.Shade;
            }));
    }
    // Without this the sprites would stay in the scene and be drawn along in the next benchmark.
    ~Ours() { Loop::Clear(); }

    // The moves go through the scene's nodes, so their cost is counted with that of the frame.
    void Draw() {
        for (size_t i = 0; i < _movers.size(); ++i) {
            _movers[i].Step();
            SceneObject& node = _sprites[i]->Node();
            node.SetPosition(_movers[i].Place);
            node.SetRotation(_movers[i].Angle);
        }
        Loop::Frames(1);
        Window::Present();
    }

private:
    std::vector<Mover> _movers;
    std::vector<SpriteRenderer*> _sprites;
};

class Sdl {
public:
    explicit Sdl(int textures) : _movers(MakeMovers(textures)) {
        // SDL reads the hint when it creates the renderer, so it comes first.
        SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
        _window = SDL_CreateWindow("baseline", 0, 0, int(Window::PixelSize().x), int(Window::PixelSize().y),
                                   SDL_WINDOW_OPENGL);
        _renderer = SDL_CreateRenderer(_window, -1, 0);
        for (int i = 0; i < textures; ++i) {
            _textures.push_back(SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, 16, 16));
            SDL_UpdateTexture(_textures.back(), nullptr, Pixels(i).data(), 16 * 4);
            SDL_SetTextureBlendMode(_textures.back(), SDL_BLENDMODE_BLEND);
        }
    }
    ~Sdl() {
        // Frees the textures too, so they need no call of their own.
        SDL_DestroyRenderer(_renderer);
        SDL_DestroyWindow(_window);
        SDL_GL_MakeCurrent(_before, _context);  // the game's window draws again
    }

    void Draw() {
        SDL_RenderClear(_renderer);
        float scale = Window::PixelSize().y / Height;
        Vector2 middle = Window::PixelSize() * 0.5f;
        // Neighbours with one texture go in one call.
        for (size_t i = 0; i < _movers.size(); ++i) {
            Mover& mover = _movers[i];
            mover.Step();
            // One vector reaches from the middle to a side, the other is the same turned by 90
            // degrees. In a window 90 pixels high the scale is 0.2, so a side of 6 makes 1.2
            // pixels.
            Vector2 right = Rotated({Side / 2 * scale, 0}, mover.Angle), up(-right.y, right.x);
            Vector2 place = middle + mover.Place * scale;
            SDL_Color color{255, uint8_t(mover.Shade.G * 255), 255, 255};
            int first = int(_corners.size());
            for (Vector2 side : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)}) {
                Vector2 corner = place + right * side.x + up * side.y;
                _corners.push_back({{corner.x, corner.y}, color, {side.x * 0.5f + 0.5f, side.y * 0.5f + 0.5f}});
            }
            // Two triangles share the corners 0 and 2; the second sprite of a batch gets 4, 5, 6
            // and 4, 6, 7.
            for (int step : {0, 1, 2, 0, 2, 3}) _indices.push_back(first + step);
            // Collects until the texture changes or the list ends. Pictures 0, 0, 1 make two
            // calls; with one page all 10,000 sprites go in a single one, with 40,000 corners.
            if (i + 1 < _movers.size() && _movers[i + 1].Picture == mover.Picture) continue;
            SDL_RenderGeometry(_renderer, _textures[size_t(mover.Picture)], _corners.data(), int(_corners.size()),
                               _indices.data(), int(_indices.size()));
            _corners.clear();
            _indices.clear();
        }
        SDL_RenderPresent(_renderer);
    }

private:
    // Both are read by the member initialisers, before the constructor's body makes another window
    // and context, so they are still the game's.
    SDL_Window* _before = SDL_GL_GetCurrentWindow();
    SDL_GLContext _context = SDL_GL_GetCurrentContext();
    SDL_Window* _window;
    SDL_Renderer* _renderer;
    std::vector<SDL_Texture*> _textures;
    std::vector<Mover> _movers;
    std::vector<SDL_Vertex> _corners;
    std::vector<int> _indices;
};

template <class Renderer, int textures>
void Sprites(benchmark::State& state) {
    Window::Open(Window::Kind::InMemory);
    Window::Resize(160, 90);  // few pixels to fill: what counts is the way there
    Renderer renderer(textures);
    renderer.Draw();  // makes shaders and room
    for (auto _ : state) renderer.Draw();
}
// RATIO needs plain names: it builds an identifier from the first one, and the comma between
// template arguments would split the macro's own.
constexpr auto OnePage = Sprites<Ours, 1>, OnePageBySdl = Sprites<Sdl, 1>;
constexpr auto Mixed = Sprites<Ours, 4>, MixedBySdl = Sprites<Sdl, 4>;

}  // namespace

RATIO("10,000 moving sprites from one page", "SDL's renderer", 1, OnePage, OnePageBySdl);
RATIO("10,000 moving sprites in four materials", "SDL's renderer", 1, Mixed, MixedBySdl);
