#include <gtest/gtest.h>

#include "engine/core/Component.h"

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
    REFLECTS(Creature);
    int _legs = 4;
};
class Dog : public Creature {
public:
    void OnLateFrame() override {}
};
}  // namespace

ENUMERATION(Mood, Calm, Angry, Furious)
COMPONENT(Creature, Component, Speed, (Names, Key("names")), Friend, Feeling, Bite, Legs, SetLegs, (_legs, Private))
COMPONENT(Dog, Creature)

TEST(Registry, TellsMembersApartAndFindsInheritedOnes) {
    const ClassInfo* dog = Registry::FindClass("Dog");
    ASSERT_TRUE(dog);
    EXPECT_EQ(dog->Hooks, HookFrame | HookLateFrame);

    Dog rex;
    auto legs = dog->FindProperty("Legs", &rex);
    ASSERT_TRUE(legs);
    int value = 3;
    legs.Item->Set(legs.Owner, &value);
    EXPECT_EQ(rex.Legs(), 3);

    auto bite = dog->FindOperation("Bite", &rex);
    ASSERT_TRUE(bite);
    bite.Item->Call(bite.Owner, &value);
    EXPECT_EQ(rex.Bites, 3);

    auto names = dog->FindField("Names", &rex);
    EXPECT_EQ(names.Item->JsonKey(), "names");
    EXPECT_EQ(names.Item->Type->Count(names.Item->Address(names.Owner)), 1u);
    EXPECT_TRUE(dog->FindField("_legs", &rex).Item->Marks.Private);
}

TEST(Registry, PrintsTheFirstDeclaredOfTwoNamesAndNumbersWithoutOne) {
    EXPECT_EQ(NameOf(Mood::Furious), "Angry");
    EXPECT_EQ(NameOf(Mood(7)), "7");
    EXPECT_EQ(EnumerationOf<Mood>().Parse("Furious"), 5);
}
