#pragma once
#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"

// Short ways to set up a physics scene, and ears for what its objects are told.
namespace engine {

struct Heard {
    std::string Object, What, Other;
    bool ByRemoval = false;
    Vector2 Normal{0, 0};
    int Points = 0;
};

// Notes every contact and trigger hook, and may answer it.
class Ear : public Component {
public:
    static std::vector<Heard>& All();
    static int Count(std::string_view object, std::string_view what);  // without stays: begin, end, enter, exit
    std::function<void(std::string_view what, Collider& other)> Answer;

    void OnTriggerEntered(Collider& other) override { Note("enter", other); }
    void OnTriggerStaying(Collider& other) override { Note("inside", other); }
    void OnTriggerExited(Collider& other) override { Note("exit", other); }
    void OnContactBegan(const Contact& contact) override { Note("begin", *contact.Other, &contact); }
    void OnContactStaying(const Contact& contact) override { Note("stay", *contact.Other, &contact); }
    void OnContactEnded(const Contact& contact) override { Note("end", *contact.Other, &contact); }

private:
    void Note(const char* what, Collider& other, const Contact* contact = nullptr);
};

class PhysicsTest : public testing::Test {
protected:
    PhysicsTest() { Ear::All().clear(); }
    ~PhysicsTest() override {
        Time::SetScale(1);
        Physics::SetGravity({0, -300});
        Loop::Clear();
    }

    // An object with an ear, made active last, so that it appears at its place.
    static SceneObject& Object(std::string name, Vector2 position, const std::function<void(SceneObject&)>& fill,
                               SceneObject* parent = nullptr);
    static Rigidbody& Ball(std::string name, Vector2 position, float radius = 5, bool isTrigger = false);
    static SceneObject& Box(std::string name, Vector2 position, Vector2 size, bool isTrigger = false);
    static SceneObject& Ground(std::string name, std::vector<Vector2> points, Vector2 position = {0, 0});
    static void Steps(int count) { Loop::Frames(count); }
};

}  // namespace engine
