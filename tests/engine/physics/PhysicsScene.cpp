/*
 * Builds the objects of the physics tests and keeps the log of what they are told. The makers for
 * balls, boxes and ground all go through Object, which gives each object an Ear. The ears write
 * into one shared list, in the order in which the hooks are called, and Count searches it by name,
 * so objects with the same name are counted together.
 */
#include "engine/physics/PhysicsScene.h"

namespace engine {

std::vector<Heard>& Ear::All() {
    static std::vector<Heard> all;
    return all;
}

int Ear::Count(std::string_view object, std::string_view what) {
    return int(std::count_if(All().begin(), All().end(),
                             [&](const Heard& h) { return h.Object == object && h.What == what; }));
}

void Ear::Note(const char* what, Collider& other, const Contact* contact) {
    // Names are stored as strings, so an entry can still be read after its objects are destroyed.
    Heard heard{Node().Name(), what, other.Node().Name(), Physics::EndedByRemoval()};
    // A contact without points keeps the normal at zero, and a trigger hook, which has no contact,
    // also leaves the number of points at zero.
    if (contact && !contact->Points.empty()) heard.Normal = contact->Points[0].Normal;
    if (contact) heard.Points = int(contact->Points.size());
    All().push_back(heard);
    // Comes after the entry is stored, so whatever the answer does to the scene, the hook that
    // caused it is already in the log and precedes those it sets off.
    if (Answer) Answer(what, other);
}

SceneObject& PhysicsTest::Object(std::string name, Vector2 position, const std::function<void(SceneObject&)>& fill,
                                 SceneObject* parent) {
    SceneObject& object = *SceneObject::Create(std::move(name), parent);
    // Kept inactive while it is placed and filled, so its components wake together with their
    // settings made.
    object.SetActive(false);
    object.SetPosition(position);
    object.Add<Ear>();
    fill(object);
    object.SetActive(true);
    return object;
}

Rigidbody& PhysicsTest::Ball(std::string name, Vector2 position, float radius, bool isTrigger) {
    return *Object(std::move(name), position, [&](SceneObject& object) {
                object.Add<Rigidbody>();
                object.Add<CircleCollider>([&](CircleCollider& circle) {
                    circle.SetRadius(radius);
                    circle.SetTrigger(isTrigger);
                });
            }).Get<Rigidbody>();
}

SceneObject& PhysicsTest::Box(std::string name, Vector2 position, Vector2 size, bool isTrigger) {
    return Object(std::move(name), position, [&](SceneObject& object) {
        object.Add<BoxCollider>([&](BoxCollider& box) {
            box.SetSize(size);
            box.SetTrigger(isTrigger);
        });
    });
}

SceneObject& PhysicsTest::Ground(std::string name, std::vector<Vector2> points, Vector2 position) {
    return Object(std::move(name), position, [&](SceneObject& object) {
        object.Add<PolygonCollider>([&](PolygonCollider& polygon) { polygon.SetPoints(std::move(points)); });
    });
}

}  // namespace engine

using namespace engine;
COMPONENT(Ear, Component)
