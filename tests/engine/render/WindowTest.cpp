/*
 * Clears parts of a window in memory with OpenGL itself and checks that reading it back starts at
 * the top row, three bytes to a pixel.
 */
#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/render/Window.h"

using namespace engine;

TEST(Window, DrawsIntoMemoryWithoutADisplay) {
    ASSERT_TRUE(Window::Open(Window::Kind::InMemory));
    Vector2 before = Window::PixelSize();
    Window::Resize(30, 20);
    EXPECT_EQ(Window::PixelSize(), Vector2(30, 20));
    Loop::Frames(1);  // or a picture that is still due would be drawn over ours
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 19, 30, 1);  // the top row
    glClearColor(1, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);

    std::vector<uint8_t> rgb = Window::ReadRgb();
    ASSERT_EQ(rgb.size(), 30u * 20 * 3);
    // OpenGL counts rows from the bottom, so row 19 of 20 is read first; pixel 30 starts the
    // second.
    EXPECT_EQ(rgb[29 * 3], 255);
    EXPECT_EQ(rgb[30 * 3], 0);
    Window::Resize(int(before.x), int(before.y));
}
