/*
 * Registers a small family of components and reads, sets and calls their members through the
 * registry alone. A lookup yields the member and the owner it belongs to, which may be a base
 * class of the object, and the two must be used together. The last test walks through a component
 * as an inspector would, without knowing its class.
 */
#include <gmock/gmock.h>

#include "engine/core/Binding.h"
#include "engine/core/Component.h"
#include "engine/core/Loop.h"

using namespace engine;

namespace {
enum class Mood { Calm, Angry = 5, Furious = 5 };

class Creature : public Component {
public:
    float Speed = 3;
    std::vector<std::string> Names{"a"};
    Ref<Creature> Friend;
    Mood Feeling = Mood::Calm;
    int Bites = 0;

    void Bite(int times) { Bites += times; }
    int Legs() const { return _legs; }
    void SetLegs(int legs) { _legs = legs; }
    void OnFrame() override {}

private:
    // Gives the registration below access to private members such as _legs.
    REFLECTS(Creature);
    int _legs = 4;
};
class Dog : public Creature {
public:
    void OnLateFrame() override {}
};

struct Leash {
    float Length = 2;
};
class Guard : public Dog {
public:
    Vector2 Post{1, 2};
    std::shared_ptr<Leash> Chain = std::make_shared<Leash>();
    Vector2 PostAnnounced{0, 0};

    int Age() const { return _age; }
    bool IsAwake() const { return true; }

private:
    REFLECTS(Guard);
    void SetAge(int age) { _age = age; }
    void Bark() { ++Bites; }
    void PostValueChanged(Vector2 post) { PostAnnounced = post; }
    int _age = 1;
};
}  // namespace

// Angry and Furious are both 5. Either name can be parsed, but the value prints as the one listed
// first.
ENUMERATION(Mood, Calm, Angry, Furious)
COMPONENT(Creature, Component, Speed, (Names, Key("names")), Friend, Feeling, Bite, Legs, SetLegs, _legs)
COMPONENT(Dog, Creature)
RECORD(Leash, void, Length)
COMPONENT(Guard, Dog, (Post, InspectorMember("Stands at", 5, false)), (Chain, ShowNested), Age, (SetAge, Private),
          IsAwake, (Bark, Private, InspectorButton("Woof", 1, 255, 0, 0), InspectorButton("Grr", 2, 0, 0, 0)),
          PostValueChanged)

TEST(Registry, TellsMembersApartAndFindsInheritedOnes) {
    const ClassInfo* dog = Registry::FindClass("Dog");
    ASSERT_TRUE(dog);
    // The hooks add up along the inheritance: OnFrame comes from Creature, OnLateFrame from Dog.
    EXPECT_EQ(dog->Hooks, HookFrame | HookLateFrame);

    Dog rex;
    auto legs = dog->FindProperty("Legs", &rex);
    ASSERT_TRUE(legs);
    int value = 3;
    // Values pass as untyped pointers, so the variable must have exactly the member's type, here
    // int.
    legs.Item->Set(legs.Owner, &value);
    EXPECT_EQ(rex.Legs(), 3);

    auto bite = dog->FindOperation("Bite", &rex);
    ASSERT_TRUE(bite);
    bite.Item->Call(bite.Owner, &value);
    EXPECT_EQ(rex.Bites, 3);

    auto names = dog->FindField("Names", &rex);
    // Key changes the name in JSON; the lookup still goes by the name in C++.
    EXPECT_EQ(names.Item->JsonKey(), "names");
    EXPECT_EQ(names.Item->Type->Count(names.Item->Address(names.Owner)), 1u);
    EXPECT_TRUE(dog->FindField("_legs", &rex).Item->Marks.Private);
}

TEST(Registry, PrintsTheFirstDeclaredOfTwoNamesAndNumbersWithoutOne) {
    EXPECT_EQ(NameOf(Mood::Furious), "Angry");
    EXPECT_EQ(NameOf(Mood(7)), "7");
    EXPECT_EQ(EnumerationOf<Mood>().Parse("Furious"), 5);
}

TEST(Registry, ListsAndCallsAllOfAComponentForWhoDoesNotKnowItsClass) {
    Guard* guard = SceneObject::Create("guard")->Add<Guard>();
    const ClassInfo& type = guard->Node().Components()[0]->Class();
    // The registry works with untyped pointers, so the object is first turned into a pointer to
    // its own class.
    void* owner = type.FromObject(guard);
    std::vector<std::string> rows;
    // Fields of base classes come first, which the expected rows rely on: those of Creature stand
    // before those of Guard.
    type.ForEachField(owner, [&](const Field& field, void* declaring) {
        const FieldMarks& marks = field.Marks;
        rows.push_back(fmt::format("{}{}", marks.DisplayName.empty() ? field.Name : marks.DisplayName,
                                   marks.Private   ? " (private)"
                                   : marks.CanEdit ? ""
                                                   : " (fixed)"));
        if (!marks.ShowNested) return;
        std::type_index actual = typeid(void);
        // Also stores the type of the held record in actual, by which its class is then found.
        void* record = field.Type->GetShared(field.Address(declaring), actual);
        Registry::FindClass(actual)->ForEachField(record, [&](const Field& inner, void* holder) {
            // The cast holds because Length, the one field of Leash, is a float.
            rows.push_back(fmt::format("  {} {}", inner.Name, *static_cast<float*>(inner.Address(holder))));
        });
    });
    type.ForEachProperty(owner, [&](const Property& property, void*) {
        rows.push_back(fmt::format("{}{}", property.Name, property.HasPublicSetter ? "" : " (fixed)"));
    });
    type.ForEachOperation(owner, [&](const Operation& operation, void*) {
        // An operation can have several buttons: Bark yields both Woof and Grr.
        for (const FieldMarks::Button& button : operation.Marks.Buttons)
            rows.push_back(fmt::format("[{}]", button.DisplayName));
    });
    EXPECT_THAT(rows, testing::ElementsAre("Speed", "Names", "Friend", "Feeling", "_legs (private)",
                                           "Stands at (fixed)", "Chain", "  Length 2", "IsEnabled", "Legs",
                                           "Age (fixed)", "IsAwake (fixed)", "[Woof]", "[Grr]"));

    Guard* second = guard->Node().Add<Guard>();
    EXPECT_TRUE(CallByName(guard->Node(), "Bark"));
    // The call goes to both Guards on the node, and each counts one bite.
    EXPECT_EQ(guard->Bites + second->Bites, 2);
    EXPECT_TRUE(CallByName(guard->Node(), "PostValueChanged", Vector2(3, 4)));
    EXPECT_EQ(guard->PostAnnounced, Vector2(3, 4));
    // A name that no component has is reported by the result and is not an error.
    EXPECT_FALSE(CallByName(guard->Node(), "SpeedValueChanged", 1.f));

    auto angles = SceneObject::Class().FindProperty("localEulerAngles", &guard->Node());
    Vector3 turned(0, 0, 90);
    // The z of the three angles is the rotation in the plane.
    angles.Item->Set(angles.Owner, &turned);
    EXPECT_EQ(guard->Node().Rotation(), 90);
    Loop::Clear();
}
