/*
 * Gives tests of the user interface a camera, a root canvas and a hand, without a scene of the
 * game. Elements hang below Root unless a parent is given, and Step moves the engine on by hand.
 * The destructor clears the loop, so that no object reaches the next test.
 */
#pragma once
#include <gmock/gmock.h>

#include "engine/Engine.h"
#include "engine/render/Window.h"
#include "engine/ui/Hand.h"
#include "foundation/Engine.h"
#include "support/GameContent.h"

// An empty canvas of 800 x 450 units, and a hand to touch it.
class CanvasScreen : public testing::Test {
protected:
    CanvasScreen() {
        UseGameContent();
        Window::Resize(1920, 1080);
        SceneObject::Create("Camera")->Add<Camera>();
        Root = SceneObject::Create("Canvas");
        Root->Add<Canvas>();
    }
    ~CanvasScreen() override { Loop::Clear(); }

    SceneObject* Element(std::string name, SceneObject* parent = nullptr, Vector2 place = {0, 0},
                         Vector2 size = {100, 100}) const {
        SceneObject* object = SceneObject::Create(std::move(name), parent ? parent : Root);
        Rectangle::Of(*object).SetSizeDelta(size);
        object->Rectangle()->SetAnchoredPosition(place);
        return object;
    }
    // Frames of a tenth of a second.
    static void Step(int count = 1) {
        while (count-- > 0) Loop::Frame(100'000'000);
    }
    static testing::Matcher<Vector2> IsAt(float x, float y) {
        // A hundredth of a unit is allowed, since layout computes in floats and exact equality
        // would fail on rounding.
        return testing::Truly([=](Vector2 place) { return glm::distance(place, Vector2(x, y)) < 0.01f; });
    }

    SceneObject* Root;
    Hand hand;
};
