#include "engine/core/Application.h"
#include "engine/core/Loop.h"
#include "engine/render/Window.h"

using namespace engine;

int main() {
    if (!Window::Open(Window::Kind::OnDisplay)) return 1;
    while (!Application::IsQuitting()) {
        Loop::Frames(1);
        Window::Present();
    }
    Loop::Clear();
    Window::Close();
}
