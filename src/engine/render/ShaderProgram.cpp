// Shaders as the graphics device runs them: what a file of content/shaders says, and what stands around it.
#include <epoxy/gl.h>

#include "engine/core/Log.h"
#include "engine/render/GraphicsDevice.h"

namespace engine {

namespace {

// #version has to be the first thing in the joined text, so it directly follows the opening
// bracket. VERTEX is defined here and not in FragmentStart, which lets one source tell by #ifdef
// which stage it is built for.
constexpr const char* VertexStart = R"(#version 300 es
#define VERTEX
precision highp float;
uniform mat4 PlaceOnScreen;
uniform vec2 TextureOffset;
uniform vec4 Tint;
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 coordinate;
layout(location = 2) in vec4 color;
out vec2 Coordinate;
out vec4 Tinted;
)";
constexpr const char* VertexEnd = R"(
void main() {
    vec3 place = position;
    vec2 at = coordinate;
#ifdef FORMS
    Form(place, at);
#endif
    Coordinate = at + TextureOffset;
    Tinted = color * Tint;
    gl_Position = PlaceOnScreen * vec4(place, 1);
}
)";
constexpr const char* FragmentStart = R"(#version 300 es
precision highp float;
uniform sampler2D _MainTexture;
in vec2 Coordinate;
in vec4 Tinted;
out vec4 Pixel;
// Drawn small, a picture stays sharp until it would flicker.
vec4 Picture(vec2 at) { return texture(_MainTexture, at, -0.5); }
)";
constexpr const char* PlainPaint = "vec4 Paint(vec2 at, vec4 color) { return Picture(at) * color; }\n";
// Uses neither the picture nor the tint, so it stays opaque whatever the material asks for.
constexpr const char* PinkPaint = "vec4 Paint(vec2 at, vec4 color) { return vec4(1, 0, 0.8, 1); }\n";
constexpr const char* FragmentEnd = "void main() { Pixel = Paint(Coordinate, Tinted); }\n";

// Answers 0, logged, when the text does not compile; Link then goes on without that stage.
GLuint CompileStage(GLenum kind, std::initializer_list<const char*> parts, const std::string& name) {
    GLuint stage = glCreateShader(kind);
    std::vector<const char*> texts(parts);
    glShaderSource(stage, GLsizei(texts.size()), texts.data(), nullptr);
    glCompileShader(stage);
    GLint worked = 0;
    glGetShaderiv(stage, GL_COMPILE_STATUS, &worked);
    if (worked) return stage;
    char message[2000] = "";
    glGetShaderInfoLog(stage, sizeof message, nullptr, message);
    Log::Error("The shader {} has a fault: {}", name, message);
    glDeleteShader(stage);
    return 0;
}

}  // namespace

// The built-in programs are static and may outlive the device; then there is nothing left to
// delete them from.
Shader::Program::~Program() {
    if (Id && GraphicsDevice::IsReady()) glDeleteProgram(Id);
}

// Both stages come from one source, but the vertex stage gets it only when the text "#define
// FORMS" is found in it, written exactly so. If a stage is missing, linking fails and the answer
// is false.
bool Shader::Program::Link(const std::string& source, const char* paint, const std::string& name) {
    bool movesCorners = source.find("#define FORMS") != std::string::npos;
    GLuint vertex = CompileStage(GL_VERTEX_SHADER, {VertexStart, movesCorners ? source.c_str() : "", VertexEnd}, name);
    GLuint fragment = CompileStage(GL_FRAGMENT_SHADER, {FragmentStart, source.c_str(), paint, FragmentEnd}, name);
    Id = glCreateProgram();
    if (vertex) glAttachShader(Id, vertex);
    if (fragment) glAttachShader(Id, fragment);
    glLinkProgram(Id);
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint worked = 0;
    glGetProgramiv(Id, GL_LINK_STATUS, &worked);
    if (worked) FindValues();
    return worked;
}

void Shader::Program::FindValues() {
    PlaceOnScreen = glGetUniformLocation(Id, "PlaceOnScreen");
    TextureOffset = glGetUniformLocation(Id, "TextureOffset");
    Tint = glGetUniformLocation(Id, "Tint");
    glUseProgram(Id);
    GLint count = 0;
    glGetProgramiv(Id, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char name[100];
        GLint size;
        GLenum type;
        glGetActiveUniform(Id, GLuint(i), sizeof name, nullptr, &size, &type, name);
        // Only names that begin with _ are a material's own: _Glow would be kept, while Tint has
        // its field above.
        if (name[0] != '_' || std::string_view(name) == "_MainTexture") continue;
        Values.push_back({name, glGetUniformLocation(Id, name), type});
    }
}

// An empty source is the mark of a failed link: For reads it and does not try again.
void Shader::Link() const {
    _program = std::make_unique<Program>();
    if (!_program->Link(_source, "", Name())) _source.clear();
}

// No material or a plain shader gives the plain program; a material without shader or source gives
// the pink one. Any other shader is linked when it is first asked for.
Shader::Program& Shader::Program::For(const Material* material) {
    static Program plain, pink;
    auto ready = [](Program& program, const char* paint) -> Program& {
        if (!program.Id) program.Link("", paint, "built in");
        return program;
    };
    const Shader* shader = material ? material->Shader().get() : nullptr;
    if (!material || (shader && shader->_isPlain)) return ready(plain, PlainPaint);
    if (!shader || shader->_source.empty()) return ready(pink, PinkPaint);
    if (!shader->_program) shader->Link();
    // Asked again, because Link may just have emptied it.
    return shader->_source.empty() ? ready(pink, PinkPaint) : *shader->_program;
}

}  // namespace engine
