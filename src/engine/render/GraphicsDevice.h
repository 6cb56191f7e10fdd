// How the engine's render folder draws. Nobody else includes this file.
#pragma once
#include "engine/render/DrawList.h"

namespace engine {

// Corners and triangles on the device. Filling takes fresh memory, so that neither side waits for the
// other.
class DeviceBuffers {
public:
    enum class Use { Once, Often };
    uint32_t Array = 0;

    DeviceBuffers() = default;
    DeviceBuffers(const DeviceBuffers&) = delete;
    ~DeviceBuffers();
    void Fill(const Vertex* corners, size_t cornerCount, const uint32_t* indices, size_t indexCount, Use use);

private:
    void Make();
    uint32_t _corners = 0, _indices = 0;
};

struct Mesh::Buffers : DeviceBuffers {
    uint32_t Version = 0;
    Vector2 TextureBase{0, 0};                         // taken off all coordinates
    std::vector<std::pair<uint32_t, uint32_t>> Parts;  // first index and count
};

struct Recording::Buffers : DeviceBuffers {
    uint32_t Version = 0;
};

struct Shader::Program {
    struct Value {
        std::string Name;
        int Location;
        uint32_t Type;
    };
    uint32_t Id = 0;
    int PlaceOnScreen = -1, TextureOffset = -1, Tint = -1;
    std::vector<Value> Values;  // named by materials

    // As set last, so that equal ones cost nothing.
    Matrix PlaceSet{0};
    Vector2 OffsetSet{0, 0};
    Vector4 TintSet{0, 0, 0, 0};
    const Material* MaterialSet = nullptr;

    // The one that draws what has this material; missing shaders are pink.
    static Program& For(const Material* material);

    ~Program();
    // False, logged, when the source has a fault. `paint` is added to the source.
    bool Link(const std::string& source, const char* paint, const std::string& name);

private:
    void FindValues();
};

// Draws lists on the window's device. Colours are multiplied by alpha; the later covers the earlier.
class GraphicsDevice {
public:
    static bool IsReady();  // a window is open

    // What follows goes to the target, or to the window when there is none.
    static void DrawTo(const RenderTarget* target);
    static void ShowInWindow();  // what was drawn for it
    static void Close();         // before the window does
    static void Clear(Color color);
    // `projection` takes positions relative to the list's origin to the screen.
    static void Draw(const DrawList& list, const Matrix& projection);
    static std::vector<uint8_t> ReadRgb();         // what was drawn there, top row first
    static void TakeOver(const Texture& texture);  // its pixels now instead of at the first drawing
    // Has them read beside the frames where that can be done, else now. Answers whether they are there.
    static bool Order(const Texture& texture);
    static void Release(const Texture& texture);  // its pixels, wherever they are

private:
    friend class Texture;
    friend class RenderTarget;
    // Where a list is drawn: its frame on the screen, what tints it, the pixels it may touch.
    struct Placing {
        Matrix ToScreen;
        Color Tint;
        glm::ivec4 Pixels;  // left, bottom, right, top
    };
    // What the triangles look like.
    struct Look {
        const engine::Material* Material;
        const engine::Texture* Texture;
        Vector2 TextureBase{0, 0};  // was taken off their coordinates
    };

    static void DrawBatches(const DrawList& list, const Placing& placing, uint32_t array);
    static void DrawInsert(const DrawList::Insert& insert, Look look, const Placing& placing);
    static Placing Clipped(const Placing& placing, const DrawList::Clip& clip);
    static void Use(const Look& look, const Placing& placing);
    static void Bind(const Texture& texture);
    static void Replace(const Texture& texture, int x, int y, int width, int height, const uint8_t* pixels);
    static void Make(const RenderTarget& target);
    static bool HasSteps(const Texture& texture);
    static void Fill(const Texture& texture);
    static void SendWaiting(const Texture& texture);
    static void SendFile(const Texture& texture);
    static void Receive(const Texture& texture);
    static const Mesh::Buffers& Upload(const Mesh& mesh);
    static const Recording::Buffers& Upload(const Recording& recording);
};

}  // namespace engine
