/*
 * Turns draw lists into OpenGL calls and keeps meshes, recordings and textures on the device. Draw
 * fills one shared set of buffers, then DrawBatches walks the batches in order; inserted
 * recordings pass through it again, inserted meshes bring their own buffers, and Use sets shader,
 * tint and texture before triangles are drawn. Textures are sent when Bind first meets them, or
 * beside the frames through Order and Receive. State remembers the program, texture and scissor
 * set last, so that equal ones are skipped, and ForgetState is needed wherever others may have
 * changed them. DrawTo must choose the target before Draw, Clear or ReadRgb.
 */
#include "engine/render/GraphicsDevice.h"

#include <bit>

#include <epoxy/gl.h>

#include "engine/core/Log.h"
#include "engine/core/Worker.h"
#include "engine/render/ArtMemory.h"
#include "engine/render/PictureFile.h"
#include "engine/render/RenderPass.h"
#include "engine/render/Window.h"

namespace engine {

namespace {

// Halvings of a picture that is drawn small. More would let neighbours on a page shine into each other.
constexpr int MostHalvings = 2;

// Counts buffer fills and texture sends, also the triangles that Draw sends anew for its list.
// Pictures filled by the worker are counted when Receive takes them.
int64_t Uploads = 0;

// To the texture that is bound.
void SendRows(PictureRows& picture) {
    glTexStorage2D(GL_TEXTURE_2D, picture.Steps(), GL_RGBA8, picture.Width(), picture.Height());
    for (PictureRows::Strip strip = picture.Next(); !strip.Pixels.empty(); strip = picture.Next())
        glTexSubImage2D(GL_TEXTURE_2D, strip.Step, 0, strip.FirstRow, strip.Width, strip.Rows, GL_RGBA,
                        GL_UNSIGNED_BYTE, strip.Pixels.data());
}

std::shared_ptr<Texture> MakeWhite() {
    const uint8_t white[4] = {255, 255, 255, 255};
    return Texture::Create(1, 1, white, {1, 1});
}

// The blending in Draw expects colours already multiplied by alpha: (1, 0.5, 0, 0.5) becomes (0.5,
// 0.25, 0, 0.5).
Vector4 Multiplied(Color c) { return {c.R * c.A, c.G * c.A, c.B * c.A, c.A}; }

}  // namespace

int64_t CountUploads() { return Uploads; }

// ---- triangles on the device ----------------------------------------------------------------------

DeviceBuffers::~DeviceBuffers() {
    // Without an array nothing was made, and without a window there is no context to delete in.
    if (!Array || !GraphicsDevice::IsReady()) return;
    glDeleteVertexArrays(1, &Array);
    glDeleteBuffers(1, &_corners);
    glDeleteBuffers(1, &_indices);
}

void DeviceBuffers::Fill(const Vertex* corners, size_t cornerCount, const uint32_t* indices, size_t indexCount,
                         Use use) {
    if (!indexCount) return;  // nothing will be drawn from here
    if (!Array) Make();
    ++Uploads;
    GLenum usage = use == Use::Once ? GL_STREAM_DRAW : GL_STATIC_DRAW;
    // The array stays bound afterwards, and Draw counts on that. It remembers the index buffer by
    // itself but not the corner buffer, which is therefore bound again.
    glBindVertexArray(Array);
    glBindBuffer(GL_ARRAY_BUFFER, _corners);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(cornerCount * sizeof(Vertex)), corners, usage);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indexCount * sizeof(uint32_t)), indices, usage);
}

void DeviceBuffers::Make() {
    glGenVertexArrays(1, &Array);
    glGenBuffers(1, &_corners);
    glGenBuffers(1, &_indices);
    glBindVertexArray(Array);
    glBindBuffer(GL_ARRAY_BUFFER, _corners);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    for (GLuint place : {0u, 1u, 2u}) glEnableVertexAttribArray(place);
    auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(Vertex), at(offsetof(Vertex, Position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(Vertex), at(offsetof(Vertex, Coordinate)));
    // Bytes are turned into shares, so 255 reaches the shader as 1.0.
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), at(offsetof(Vertex, Color)));
}

// ---- the window's picture -------------------------------------------------------------------------

namespace {

// Where the window's picture is drawn. It has several samples for each pixel, which are mixed when the window takes it.
class WindowFrame {
public:
    void DrawHere() {
        // A freed frame has size zero and so differs from the window's, which makes it anew here,
        // just as a resize does.
        if (_size != glm::ivec2(Window::PixelSize())) Make();
        glBindFramebuffer(GL_FRAMEBUFFER, _frame);
    }
    void Show() {
        DrawHere();
        // The scissor would cut the copy too. Both sides have the same size, as mixing samples
        // demands.
        glDisable(GL_SCISSOR_TEST);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        glBlitFramebuffer(0, 0, _size.x, _size.y, 0, 0, _size.x, _size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }
    void Free() {
        glDeleteFramebuffers(1, &_frame);
        glDeleteRenderbuffers(1, &_colors);
        *this = {};
    }

private:
    void Make() {
        Free();
        _size = glm::ivec2(Window::PixelSize());
        // Samples can only be mixed into pixels of their own form.
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        // Asked of the window itself, bound just above. Where red does not have 8 bits the frame
        // gets no samples, and the copy in Show may then convert between forms.
        bool isUsual = BitsOf(GL_FRAMEBUFFER_ATTACHMENT_RED_SIZE) == 8,
             hasAlpha = BitsOf(GL_FRAMEBUFFER_ATTACHMENT_ALPHA_SIZE);
        GLint mostSamples = 0;
        glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
        const GLint samples = isUsual ? std::min(Window::Samples(), mostSamples) : 0;
        glGenRenderbuffers(1, &_colors);
        glBindRenderbuffer(GL_RENDERBUFFER, _colors);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, hasAlpha ? GL_RGBA8 : GL_RGB8, _size.x, _size.y);
        glGenFramebuffers(1, &_frame);
        glBindFramebuffer(GL_FRAMEBUFFER, _frame);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _colors);
    }
    static GLint BitsOf(GLenum channel) {
        GLint bits = 0;
        glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, GL_BACK, channel, &bits);
        return bits;
    }

    GLuint _frame = 0, _colors = 0;
    glm::ivec2 _size{0, 0};
};

}  // namespace

// ---- the device's state --------------------------------------------------------------------------

namespace {

struct State {
    WindowFrame Frame;
    bool IsInWindow = true;   // what is drawn goes into that frame
    DeviceBuffers Triangles;  // of the list being drawn
    std::shared_ptr<Texture> White = MakeWhite();
    std::vector<Vertex> MeshCorners;  // room for a mesh on its way
    std::vector<uint32_t> MeshIndices;
    glm::ivec2 Size{0, 0};  // of what is drawn to
    // What is set on the device.
    GLuint Program = 0, Texture = 0;
    glm::ivec4 Scissor{0, 0, 0, 0};
};
State& Now() {
    static State& state = *new State;  // outlives the window
    return state;
}

// Also what was bound by others, such as a texture being made, is forgotten.
void ForgetState() { Now().Program = Now().Texture = 0; }

// Takes left, bottom, right and top, while the device wants a size: (10, 20, 110, 70) becomes 100
// by 50 at (10, 20). Negative sizes would be refused, so they become 0.
void SetScissor(glm::ivec4 area) {
    if (Now().Scissor == area) return;
    Now().Scissor = area;
    glScissor(area.x, area.y, std::max(area.z - area.x, 0), std::max(area.w - area.y, 0));
}

}  // namespace

bool GraphicsDevice::IsReady() { return Window::IsOpen(); }

// Called by DrawTo at the first use of a target. Bind creates the texture's handle but sends
// nothing for targets, so the empty storage is made here, before the frame takes the texture for
// its colours. Forgetting first ensures that the texture is really bound when glTexImage2D acts on
// it.
void GraphicsDevice::Make(const RenderTarget& target) {
    ForgetState();
    Bind(*target._picture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, target._width, target._height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glGenFramebuffers(1, &target._frame);
    glBindFramebuffer(GL_FRAMEBUFFER, target._frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target._picture->_handle, 0);
}

void GraphicsDevice::DrawTo(const RenderTarget* target) {
    if (target && !target->_frame) Make(*target);
    Now().IsInWindow = !target;
    if (target)
        glBindFramebuffer(GL_FRAMEBUFFER, target->_frame);
    else
        Now().Frame.DrawHere();
    Now().Size = target ? glm::ivec2(target->Width(), target->Height()) : glm::ivec2(Window::PixelSize());
    glViewport(0, 0, Now().Size.x, Now().Size.y);
}

void GraphicsDevice::ShowInWindow() { Now().Frame.Show(); }
void GraphicsDevice::Close() {
    if (Window::HasSecondContext()) Worker::Run([] { return true; }).Get();  // what is still being read comes before
    Now().Frame.Free();
}

void GraphicsDevice::Clear(Color color) {
    // Clearing obeys the scissor, so it is switched off to reach the whole target. Draw switches
    // it on again.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
    glClear(GL_COLOR_BUFFER_BIT);
}

std::vector<uint8_t> GraphicsDevice::ReadRgb() {
    size_t width = size_t(Now().Size.x), height = size_t(Now().Size.y);
    // Four bytes for each pixel keep the rows free of padding under the device's usual alignment
    // of four; the fourth is dropped while copying. With three rows, row 0 of the answer comes
    // from row 2 of the device.
    std::vector<uint8_t> rgba(width * height * 4), rgb(width * height * 3);  // the device's first row is the lowest
    glReadPixels(0, 0, Now().Size.x, Now().Size.y, GL_RGBA, GL_UNSIGNED_BYTE, rgba.data());
    for (size_t y = 0; y < height; ++y)
        for (size_t x = 0; x < width; ++x)
            std::copy_n(&rgba[((height - 1 - y) * width + x) * 4], 3, &rgb[(y * width + x) * 3]);
    return rgb;
}

// ---- drawing ----------------------------------------------------------------------------------------

void GraphicsDevice::Draw(const DrawList& list, const Matrix& projection) {
    if (list._batches.empty()) return;
    // Also makes Use send a material's values again, so that changes made between two draws
    // arrive.
    ForgetState();
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_SCISSOR_TEST);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // No area of a target equals this, so the first SetScissor reaches the device.
    Now().Scissor = {-1, -1, -1, -1};
    Now().Triangles.Fill(list._corners.data(), list._cornerCount, list._indices.data(), list._indexCount,
                         DeviceBuffers::Use::Once);
    DrawBatches(list, {projection, White, {0, 0, Now().Size.x, Now().Size.y}}, Now().Triangles.Array);
}

void GraphicsDevice::DrawBatches(const DrawList& list, const Placing& placing, uint32_t array) {
    for (const DrawList::Batch& batch : list._batches) {
        const Placing& clipped = batch.Clip < 0 ? placing : Clipped(placing, list._clips[size_t(batch.Clip)]);
        if (clipped.Pixels.x >= clipped.Pixels.z || clipped.Pixels.y >= clipped.Pixels.w) continue;
        SetScissor(clipped.Pixels);
        Look look{batch.Material, batch.Texture};
        if (batch.Insert >= 0) {
            DrawInsert(list._inserts[size_t(batch.Insert)], look, clipped);
            // The insert has bound an array of its own, while later batches index into this one.
            glBindVertexArray(array);
            continue;
        }
        Use(look, clipped);
        glDrawElements(GL_TRIANGLES, GLsizei(batch.IndexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(batch.FirstIndex * sizeof(uint32_t)));
    }
}

void GraphicsDevice::DrawInsert(const DrawList::Insert& insert, Look look, const Placing& placing) {
    // Frames and tints multiply down through nested recordings. The pixels are passed on, so an
    // insert stays inside the clip around it.
    Placing inner{placing.ToScreen * insert.Frame, placing.Tint * insert.Tint, placing.Pixels};
    if (insert.Recording) {
        // Upload comes first because it arranges the recording's list, whose batches are walked
        // next. They bring their own materials and textures, so look is not passed on.
        const Recording::Buffers& buffers = Upload(*insert.Recording);
        glBindVertexArray(buffers.Array);
        return DrawBatches(insert.Recording->_list, inner, buffers.Array);
    }
    const Mesh::Buffers& buffers = Upload(*insert.Mesh);
    // If the part is negative, the cast makes it huge, and this test skips it like a part the mesh
    // does not have.
    if (size_t(insert.Part) >= buffers.Parts.size()) return;
    auto [first, count] = buffers.Parts[size_t(insert.Part)];
    // When a mesh has no triangles at all, its Fill returned early and there may be no array to
    // bind.
    if (!count) return;
    glBindVertexArray(buffers.Array);
    look.TextureBase = buffers.TextureBase;
    Use(look, inner);
    glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(first * sizeof(uint32_t)));
}

// The upright rectangle of pixels around a clip.
GraphicsDevice::Placing GraphicsDevice::Clipped(const Placing& placing, const DrawList::Clip& clip) {
    Vector2 low(1e9f, 1e9f), high(-1e9f, -1e9f);
    for (Vector2 share : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 0), Vector2(1, 1)}) {
        Vector4 corner = placing.ToScreen * Vector4(clip.Area.Min + clip.Area.Size * share, clip.Depth, 1);
        // From -1..1 on the screen to pixels: with a target of 800 by 600, a corner at (-0.5, 0)
        // lands on (200, 300). The division by w accounts for perspective.
        Vector2 pixel = (Vector2(corner) / corner.w * 0.5f + 0.5f) * Vector2(Now().Size);
        low = glm::min(low, pixel);
        high = glm::max(high, pixel);
    }
    Placing clipped = placing;
    // Clamped first, as a float beyond the range of an int has no defined result when converted.
    glm::ivec2 from(glm::round(glm::clamp(low, -1e6f, 1e6f))), to(glm::round(glm::clamp(high, -1e6f, 1e6f)));
    // Cut with the outer area, so a clip can shrink it but not enlarge it. Without overlap left
    // reaches or passes right, or bottom top, and DrawBatches skips the batch.
    clipped.Pixels = {glm::max(glm::ivec2(placing.Pixels), from),
                      glm::min(glm::ivec2(placing.Pixels.z, placing.Pixels.w), to)};
    return clipped;
}

void GraphicsDevice::Use(const Look& look, const Placing& placing) {
    Shader::Program& program = Shader::Program::For(look.Material);
    // Uniforms belong to the program and outlast a switch to another, so each Program remembers
    // what it was sent last. They are written to the program in use, hence glUseProgram comes
    // first.
    if (Now().Program != program.Id) {
        glUseProgram(Now().Program = program.Id);
        program.MaterialSet = nullptr;  // its values may have changed since
    }
    if (program.PlaceSet != placing.ToScreen)
        glUniformMatrix4fv(program.PlaceOnScreen, 1, false, &(program.PlaceSet = placing.ToScreen)[0][0]);

    const Material* material = look.Material;
    Vector4 tint = Multiplied(material ? placing.Tint * material->_color : placing.Tint);
    if (program.TintSet != tint) glUniform4fv(program.Tint, 1, &(program.TintSet = tint).x);

    const Texture* texture = look.Texture ? look.Texture : material ? material->_texture.get() : nullptr;
    if (!texture) texture = Now().White.get();
    Bind(*texture);

    // The base that Upload took off comes back here: a base of 1000 with an offset of 0.25 is sent
    // as 0.25. A clamped axis keeps its whole offset, since a shift by 1 shows there.
    Vector2 offset = look.TextureBase + (material ? material->_offset : Vector2(0, 0));
    // Whole repeats are dropped: small numbers stay exact.
    if (texture->_wrapX == Wrap::Repeat) offset.x -= std::floor(offset.x);
    if (texture->_wrapY == Wrap::Repeat) offset.y -= std::floor(offset.y);
    if (program.OffsetSet != offset) glUniform2fv(program.TextureOffset, 1, &(program.OffsetSet = offset).x);

    if (!material || material == program.MaterialSet) return;
    program.MaterialSet = material;
    for (const Shader::Program::Value& value : program.Values) {
        // Values that the material lacks are set to 0, otherwise those of the material before
        // would remain.
        const Material::Value* set = material->Find(value.Name);
        if (value.Type == GL_FLOAT)
            glUniform1f(value.Location, set ? set->Number.x : 0);
        else if (value.Type == GL_FLOAT_VEC4)
            glUniform4fv(value.Location, 1, set ? &set->Number.x : &Vector4(0)[0]);
    }
}

// ---- uploads ------------------------------------------------------------------------------------------

bool GraphicsDevice::HasSteps(const Texture& texture) { return texture._channels == 4 && !texture._isTarget; }

void GraphicsDevice::Bind(const Texture& texture) {
    texture._lastPicture = RenderPass::PictureNumber();
    // A picture filled by the worker is taken first, since it brings the handle that decides
    // whether the texture is new.
    Receive(texture);
    bool isNew = !texture._handle;
    if (isNew) glGenTextures(1, &texture._handle);
    if (Now().Texture == texture._handle && !texture._samplingIsOld) return;
    Now().Texture = texture._handle;
    glBindTexture(GL_TEXTURE_2D, texture._handle);
    // Filling needs the texture bound, and it marks the sampling as old, so that the settings
    // below are sent.
    if (isNew && !texture._isTarget) Fill(texture);

    if (!std::exchange(texture._samplingIsOld, false)) return;
    auto wrap = [](Wrap w) { return w == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE; };
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap(texture._wrapX));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap(texture._wrapY));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, HasSteps(texture) ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
}

// Of the texture that was just bound.
void GraphicsDevice::Fill(const Texture& texture) {
    ++Uploads;
    texture._samplingIsOld = true;
    // The handle stays after a failure, so the file is not tried again at each drawing until
    // Release drops the handle.
    try {
        texture._file.empty() ? SendWaiting(texture) : SendFile(texture);
    } catch (const std::exception& error) {
        Log::ErrorOnce("cannot read the picture {}: {}", texture._file, error.what());
    }
}

void GraphicsDevice::SendWaiting(const Texture& texture) {
    const bool isColored = texture._channels == 4;
    const int side = std::max(texture._pixelWidth, texture._pixelHeight);
    // A side of 1 gives 1 step, 2 gives 2, and 4 or more give 3: the full picture and two
    // halvings.
    const int steps = HasSteps(texture) ? std::min(int(std::bit_width(unsigned(side))), 1 + MostHalvings) : 1;
    glTexStorage2D(GL_TEXTURE_2D, steps, isColored ? GL_RGBA8 : GL_R8, texture._pixelWidth, texture._pixelHeight);
    // With one channel the length of a row need not be a multiple of four, which the device
    // assumes by default.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, texture._pixelWidth, texture._pixelHeight, isColored ? GL_RGBA : GL_RED,
                    GL_UNSIGNED_BYTE, texture._waiting.data());
    texture._waiting = std::vector<uint8_t>();  // and its memory
    if (steps > 1) glGenerateMipmap(GL_TEXTURE_2D);
    if (isColored) return;
    // The single channel answers for all four: 128 reads as about 0.5 in red, green, blue and
    // alpha, which is half-covering white already multiplied by alpha.
    for (GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
        glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
}

void GraphicsDevice::SendFile(const Texture& texture) {
    PictureRows picture(texture._file, ArtMemory::Detail());
    SendRows(picture);
    texture._pixelWidth = picture.Width(), texture._pixelHeight = picture.Height();
}

// ---- beside the frames ----

struct Texture::Coming {
    struct Filled {
        GLuint Handle;
        int Width, Height;
    };
    WorkerResult<Filled> Result;
};

namespace {
// Holds the second context for the length of a scope and lets go of it also when reading throws.
// If it cannot be had, the constructor throws and the destructor does not run.
struct SecondContextHere {
    SecondContextHere() {
        if (!Window::UseSecondContext(true)) throw std::runtime_error("the second context cannot be used");
    }
    ~SecondContextHere() { Window::UseSecondContext(false); }
};
}  // namespace

// Made to be asked repeatedly: the first call starts a job and answers false, later ones do so
// until the result is there, and then Bind takes it in. Without a second context the picture is
// read at once. Without a window the answer is true, though nothing was read.
bool GraphicsDevice::Order(const Texture& texture) {
    if (texture._handle || !IsReady()) return true;
    if (texture._coming) {
        if (!texture._coming->Result.IsReady()) return false;
        TakeOver(texture);
        return true;
    }
    if (!Window::HasSecondContext()) return TakeOver(texture), true;
    // File name and detail are copied, so the job does not depend on how long the texture lives.
    auto fill = [file = texture._file, detail = ArtMemory::Detail()] {
        PictureRows picture(file, detail);
        const SecondContextHere context;
        Texture::Coming::Filled filled{0, picture.Width(), picture.Height()};
        glGenTextures(1, &filled.Handle);
        glBindTexture(GL_TEXTURE_2D, filled.Handle);
        SendRows(picture);
        // The texture must be complete before its handle is passed to the other context. Its
        // sampling is set later by Bind.
        glFinish();
        return filled;
    };
    texture._coming = std::make_shared<Texture::Coming>(Texture::Coming{Worker::Run(std::move(fill))});
    return false;
}

// Waits for it if need be. One that failed is read anew by whoever binds it.
void GraphicsDevice::Receive(const Texture& texture) {
    const std::shared_ptr<Texture::Coming> coming = std::exchange(texture._coming, nullptr);
    if (!coming) return;
    try {
        const Texture::Coming::Filled& filled = coming->Result.Get();
        texture._handle = filled.Handle;
        texture._pixelWidth = filled.Width, texture._pixelHeight = filled.Height;
        texture._samplingIsOld = true;
        // Counted here and not in the job, which keeps the plain counter away from the worker.
        ++Uploads;
    } catch (const std::exception& error) {
        Log::WarningOnce("a picture was not read beside the frames: {}", error.what());
    }
}

void GraphicsDevice::TakeOver(const Texture& texture) {
    if (!IsReady()) return;
    ForgetState();
    const int64_t lastPicture = texture._lastPicture;
    Bind(texture);
    texture._lastPicture = lastPicture;  // it was not drawn
}

void GraphicsDevice::Release(const Texture& texture) {
    texture._waiting = std::vector<uint8_t>();
    // A picture still on its way is waited for and then deleted with the rest; otherwise its
    // handle would be lost.
    Receive(texture);
    if (!texture._handle || !IsReady()) return;
    glDeleteTextures(1, &texture._handle);
    texture._handle = 0;
    // The device may give the freed number to a new texture, which Bind would then take for the
    // one already bound.
    ForgetState();
}

void GraphicsDevice::Replace(const Texture& texture, int x, int y, int width, int height, const uint8_t* pixels) {
    ForgetState();
    // A texture not yet on the device is filled in full first, because a part can only be written
    // into existing storage.
    Bind(texture);
    ++Uploads;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, texture._channels == 4 ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE,
                    pixels);
    if (HasSteps(texture)) glGenerateMipmap(GL_TEXTURE_2D);
}

const Mesh::Buffers& GraphicsDevice::Upload(const Mesh& mesh) {
    if (!mesh._buffers) mesh._buffers = std::make_unique<Mesh::Buffers>();
    Mesh::Buffers& buffers = *mesh._buffers;
    if (buffers.Version == mesh._version) return buffers;
    buffers.Version = mesh._version;

    // Coordinates far from zero lose their fine steps on the way: whole repeats travel apart.
    buffers.TextureBase = mesh.Coordinates.empty() ? Vector2(0, 0) : glm::floor(mesh.Coordinates[0]);
    std::vector<Vertex>& corners = Now().MeshCorners;
    corners.resize(mesh.Vertices.size());
    for (size_t i = 0; i < corners.size(); ++i) {
        corners[i].Position = mesh.Vertices[i];
        // With a first coordinate of (1000.25, 3.5) the base is (1000, 3), and the corner receives
        // (0.25, 0.5). Missing coordinates count as zero.
        corners[i].Coordinate = i < mesh.Coordinates.size() ? mesh.Coordinates[i] - buffers.TextureBase : Vector2(0, 0);
        corners[i].Color = i < mesh.Colors.size() ? PackedColor(mesh.Colors[i]) : PackedColor();
    }
    std::vector<uint32_t>& indices = Now().MeshIndices;
    indices.clear();
    buffers.Parts.clear();
    for (const std::vector<uint32_t>& part : mesh.Triangles) {
        // Parts of 6 and 3 indices become {0, 6} and {6, 3}. An empty part is kept with count 0,
        // so the numbers of later parts still fit. Of 7 indices the last is dropped.
        uint32_t first = uint32_t(indices.size());
        // A triangle that names corners which are not there is left out.
        for (size_t i = 0; i + 2 < part.size(); i += 3)
            if (std::max({part[i], part[i + 1], part[i + 2]}) < corners.size())
                indices.insert(indices.end(), {part[i], part[i + 1], part[i + 2]});
        buffers.Parts.push_back({first, uint32_t(indices.size()) - first});
    }
    buffers.Fill(corners.data(), corners.size(), indices.data(), indices.size(),
                 mesh.IsDynamic ? DeviceBuffers::Use::Once : DeviceBuffers::Use::Often);
    return buffers;
}

const Recording::Buffers& GraphicsDevice::Upload(const Recording& recording) {
    Recording::Buffers& buffers = *recording._buffers;
    if (buffers.Version == recording._version) return buffers;
    buffers.Version = recording._version;
    DrawList& list = recording._list;
    // Arranged just when the version has changed, together with the upload, so that batches and
    // index buffer belong together.
    list.Arrange();
    buffers.Fill(list._corners.data(), list._cornerCount, list._indices.data(), list._indexCount,
                 DeviceBuffers::Use::Often);
    return buffers;
}

}  // namespace engine
