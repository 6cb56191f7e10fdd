#include "hazards/projectiles/ProjectileTriggerSpawner.h"
#include "level/BuiltPattern.h"
#include "level/objects/AwakeTrigger.h"
#include "level/objects/Props.h"
#include "level/selectors/SelectorBoulder.h"

namespace {
class SelectorTest : public BuiltPattern {
protected:
    using enum PatternObjectData::Tags;

    // A selector "Choice" among three boxes, which are at most 80 wide.
    void SetUp() override {
        BuiltPattern::SetUp();
        SceneObject* shelf = SceneObject::Create("templates");
        Choice = SceneObject::Create("Choice", shelf)->Add<SelectorBoulder>();
        Choice->TemplateId = "Choice";
        ObjectDatabaseController::Instance()->Objects.push_back(Choice);
        for (auto [id, tags] :
             {std::pair("easy beach", Easy | Beach), {"hard beach", Hard | Beach}, {"hard meadow", Hard | Vape}}) {
            auto* box = SceneObject::Create(id, shelf)->Add<ResizableObject>();
            box->TemplateId = id;
            box->MaxSize = {80, 1000};
            Choice->SelectableLevelObjects.push_back({id, box, tags});
        }
    }
    static Selector& SelectorOf(const Pattern& pattern, size_t index = 0) { return *All<Selector>(pattern).at(index); }

    SelectorBoulder* Choice = nullptr;
    std::shared_ptr<PatternData> Data = EmptyPattern();
};

TEST_F(SelectorTest, SpawnsWhatHasBothTheDifficultyAndTheTheme) {
    Add(*Data, "Choice");
    std::tuple<Difficulty, Theme, std::string> cases[] = {
        {Difficulty::Hard, Theme::Beach, "hard beach"},
        {Difficulty::Easy, Theme::Beach, "easy beach"},
        {Difficulty::Hard, Theme::Tutorial, "hard meadow"},
        {Difficulty::Easy, Theme::Vape, ""},
    };
    for (const auto& [difficulty, theme, id] : cases) {
        LevelObject* spawned = SelectorOf(Build(Data, {0, 0}, difficulty, theme)).Spawned();
        EXPECT_EQ(spawned ? spawned->TemplateId : "", id);
    }
}

TEST_F(SelectorTest, HandsOnItsPlaceSizeMirrorAndTriggerAndTakesTheObjectAlong) {
    std::string trigger = Add(*Data, "Other_AwakeTrigger").GUID;
    PatternObjectData& record = Add(*Data, "Choice");
    record.X = 300;
    record.Angle = 30;
    record.FlipX = true;
    for (auto [key, value] : {std::pair<const char*, JsonTree>("Width", 60), {"Height", 200}, {"TriggerID", trigger}})
        record.AdditionalData.Set(key, value);
    Pattern& pattern = Build(Data, {1000, 0}, Difficulty::Hard);
    Selector& selector = SelectorOf(pattern);
    Ref box = dynamic_cast<ResizableObject*>(selector.Spawned());

    EXPECT_EQ(box->Node().Position(), Vector2(1300, 0));
    EXPECT_EQ(box->Node().LocalScale().x, -1);
    EXPECT_EQ(selector.Node().LocalScale().x, 1);
    EXPECT_NEAR(DegreesToRadians * 120, std::atan2(box->Node().Up().y, box->Node().Up().x), 1e-4);
    EXPECT_EQ(box->Size(), Vector2(60, 200));
    EXPECT_TRUE(box->AwakeTrigger && !box->IsActivated && box->IsEnabled());
    selector.SetSize({500, 50});
    EXPECT_EQ(selector.Size(), Vector2(80, 50));
    pattern.Terminate();
    EXPECT_FALSE(box);
}

TEST_F(SelectorTest, WhatIsSavedWhileEditingReachesTheSpawnedObjectOfThatSelectorAlone) {
    Add(*Data, "Choice");
    Add(*Data, "Choice");
    auto& edited =
        dynamic_cast<SelectorBoulder&>(SelectorOf(Build(Data, {0, 0}, Difficulty::Hard, Theme::Vape, false)));
    edited.Impulse = {-70, 5};
    edited.Spawned()->PatternObjectData->AdditionalData.Set("Own", 3);
    edited.SetDifficultyForAll(Difficulty::Expert);
    edited.Save();

    Pattern& played = Build(PatternData::Clone(*Data), {0, 0}, Difficulty::Expert);
    const AdditionalData& settings = SelectorOf(played).Spawned()->PatternObjectData->AdditionalData;
    EXPECT_EQ(settings.Number("ImpulseX"), -70);
    EXPECT_EQ(settings.Integer("Own"), 3);
    EXPECT_FALSE(SelectorOf(played, 1).HasInstantiatedObject());
}

TEST_F(SelectorTest, TheWindIsFlippedAndItsBlowerMaskedAndATrapGetsItsRadius) {
    Add(*Data, "WindPushSelector");
    Add(*Data, "WindPushSelector").FlipX = true;
    Add(*Data, "WindPushSelector").AdditionalData.Set("MaskHeight", 0.5);
    Add(*Data, "SpawnerTriggerSelector").AdditionalData.Set("TriggerRadius", 90);
    Pattern& pattern = Build(Data);
    std::vector<AreaEffector*> winds = All<AreaEffector>(pattern);
    auto blower = [&](size_t index) { return SelectorOf(pattern, index).Spawned()->Node().Find("WindBaseSprite"); };
    EXPECT_EQ(winds.at(0)->Force, -winds.at(1)->Force);
    EXPECT_EQ(blower(0)->Position().x, -blower(1)->Position().x);
    auto mask = [&](size_t index) { return blower(index)->Find("Top/Mask")->LocalPosition().y; };
    EXPECT_EQ(mask(2), mask(0) / 2);
    EXPECT_EQ(All<ProjectileTriggerSpawner>(pattern).at(0)->TriggerCollider->Radius(), 90);
}

TEST_F(SelectorTest, OrderablePropsKeepTheOrderOfEachSprite) {
    SceneObject* tree = SceneObject::Create("tree");
    auto* props = tree->Add<OrderableProps>();
    auto* crown = SceneObject::Create("crown", tree)->Add<SpriteRenderer>();
    auto* trunk = SceneObject::Create("trunk", tree)->Add<SpriteRenderer>();
    trunk->Order = -4;
    props->PatternObjectData = std::make_shared<PatternObjectData>();
    props->PatternObjectData->AdditionalData.Set("crown_Order", "7");
    props->Initialize(true);
    props->Save();
    EXPECT_EQ(crown->Order, 7);
    EXPECT_EQ(props->PatternObjectData->AdditionalData.Integer("trunk_Order"), -4);
}
}  // namespace
