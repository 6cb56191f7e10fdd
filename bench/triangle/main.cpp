// A bare program for the benchmarks: it opens a window like the game's and draws a triangle, until it is ended.
#include <SDL.h>
#include <epoxy/gl.h>

// The null in place of lengths makes GL read the source up to its closing zero.
static GLuint Compile(GLenum kind, const char* source) {
    GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    return shader;
}

int main(int, char**) {
    SDL_Init(SDL_INIT_VIDEO);
    // These attributes count for windows and contexts made after them, so all of them stand before
    // SDL_CreateWindow.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, 1);  // the game's edges are as smooth
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, 4);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 1280, 720, SDL_WINDOW_OPENGL);
    if (!window || !SDL_GL_CreateContext(window)) return 1;

    GLuint program = glCreateProgram();
    glAttachShader(program, Compile(GL_VERTEX_SHADER, R"(#version 300 es
        layout(location = 0) in vec2 place;
        void main() { gl_Position = vec4(place, 0, 1); })"));
    glAttachShader(program, Compile(GL_FRAGMENT_SHADER, R"(#version 300 es
        out lowp vec4 color;
        void main() { color = vec4(1, 0.5, 0, 1); })"));
    glLinkProgram(program);
    glUseProgram(program);

    // Pairs of x and y that the vertex shader passes on unchanged: bottom left, bottom right and
    // the middle of the top edge. The triangle so covers half of the window.
    const float corners[] = {-1, -1, 1, -1, 0, 1};
    GLuint buffer = 0;
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBufferData(GL_ARRAY_BUFFER, sizeof corners, corners, GL_STATIC_DRAW);
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 2, GL_FLOAT, false, 0, nullptr);
    glClear(GL_COLOR_BUFFER_BIT);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    SDL_GL_SwapWindow(window);
    // One frame is drawn, and then SDL_WaitEvent sleeps between events instead of drawing again.
    // The loop ends on SDL_QUIT, or when the waiting itself fails.
    for (SDL_Event event; SDL_WaitEvent(&event) && event.type != SDL_QUIT;) {
    }
}
