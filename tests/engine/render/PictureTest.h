#pragma once
#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderers.h"
#include "engine/render/Window.h"

namespace engine {

// A world drawn into memory, one pixel for each unit, with the camera at the origin.
class PictureTest : public testing::Test {
protected:
    static constexpr int Width = 320, Height = 180;

    void SetUp() override {
        Clock::Replace(std::make_shared<ManualClock>());  // in no time, every picture is there when it is first seen
        ASSERT_TRUE(Window::Open(Window::Kind::InMemory));
        Window::Resize(Width, Height);
        Eye = SceneObject::Create("camera")->Add<Camera>();
        Eye->Size = Height / 2.f;
    }
    void TearDown() override { Loop::Clear(); }

    // The next frame's picture.
    const std::vector<uint8_t>& Draw() {
        Loop::Frames(1);
        return _rgb = Window::ReadRgb();
    }
    // A pixel of it, 0xRRGGBB; the place as the camera at the origin sees it.
    uint32_t At(float x, float y) const {
        int column = int(std::floor(x)) + Width / 2, row = Height / 2 - 1 - int(std::floor(y));
        const uint8_t* pixel = &_rgb.at(size_t(row * Width + column) * 3);
        return uint32_t(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
    }

    static std::shared_ptr<Texture> Plain(Vector2 size, Color color = White) {
        PackedBytes pixel{uint8_t(color.R * 255), uint8_t(color.G * 255), uint8_t(color.B * 255),
                          uint8_t(color.A * 255)};
        return Texture::Create(1, 1, pixel.data(), size);
    }
    static SpriteRenderer* Place(std::shared_ptr<Texture> texture, Vector2 position, Color tint = White) {
        return SceneObject::Create("sprite")->Add<SpriteRenderer>([&](SpriteRenderer& sprite) {
            sprite.Node().SetPosition(position);
            sprite.Sprite = Sprite::Of(texture);
            sprite.Tint = tint;
        });
    }

    Camera* Eye = nullptr;

private:
    using PackedBytes = std::array<uint8_t, 4>;
    std::vector<uint8_t> _rgb;
};

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};

}  // namespace engine
