/*
 * Checks how background layers, strips and generators respond to a moving camera. The fixture adds
 * a camera to the managers, and layers from NewLayer are bound to it. The tests then move the
 * camera, let frames pass and compare positions, because the background catches up only as the
 * Loop runs.
 */
#include "level/BuiltPattern.h"
#include "level/background/BackgroundElementGenerator.h"
#include "level/background/BackgroundUVMoveElement.h"
#include "level/background/PanningLayer.h"
#include "simulation/run/GameCamera.h"

namespace {
class BackgroundTest : public BuiltPattern {
protected:
    void SetUp() override {
        BuiltPattern::SetUp();
        Eye = SceneObject::Create("camera");
        Eye->Add<Camera>();
        Eye->Add<GameCamera>();
    }
    // The ratio is set before Init, so Init already finds the layer's final value.
    BackgroundLayer& NewLayer(float ratio) {
        auto* layer = SceneObject::Create("layer")->Add<BackgroundLayer>();
        layer->ParallaxRatio = ratio;
        layer->Init(Eye->Get<GameCamera>());
        return *layer;
    }

    SceneObject* Eye = nullptr;
};

TEST_F(BackgroundTest, ALayerFollowsItsShareOnAnAxisWithParallaxAndPansByItself) {
    BackgroundLayer& layer = NewLayer(0.25f);
    Eye->SetPosition(Vector2(8, 4));
    Loop::Frames(1);
    // A ratio of 0.25 turns the camera's x of 8 into 2, while y has no parallax here and follows
    // in full.
    EXPECT_EQ(layer.Node().Position(), Vector2(2, 4));
    layer.Node().Add<PanningLayer>()->Init({PanningLayer::PanType::Left, 30});
    Loop::Frames(60);
    // Panning left at 30 a second for 60 frames takes the layer from 2 to -28 with the camera at
    // rest.
    EXPECT_NEAR(layer.Node().Position().x, -28, 0.01);
}

TEST_F(BackgroundTest, InEveryWorldTheStripsShowNeitherEdgeNorJumpAtTopSpeed) {
    // A speed of 1000 a second, as the distance covered in one of 60 frames.
    constexpr float Step = 1000 / 60.f;
    for (int theme = 0; theme < ThemeManager::ThemeCount; ++theme) {
        Eye->SetPosition(Vector2(0, 200));
        Background* background = Clone(ThemeManager::Instance()->GetBackground(Theme(theme)));
        background->Init(Eye->Get<GameCamera>());
        Loop::Frames(2);
        for (auto* strip : background->Node().GetAllInChildren<BackgroundUVMoveElement>()) {
            SpriteRenderer& picture = *strip->SpriteRenderer;
            // The part of the picture that is in the middle of the view.
            auto seen = [&] {
                // The texture offset is a fraction of the picture's width, so it is multiplied by
                // that width to give scene units. A strip may move its object, its texture or
                // both, and `seen` adds the two up.
                float scrolled = picture.Material->MainTextureOffset().x * picture.Sprite->Width();
                return Eye->Position().x - picture.Bounds().Min.x + scrolled;
            };
            ASSERT_EQ(picture.Size.y, picture.Sprite->Height()) << picture.Sprite->Name();
            for (int frame = 0; frame < 5; ++frame) {
                float before = seen();
                Eye->MoveInWorld({Step, 3});
                Loop::Frames(1);
                // The picture should slip by the part of the step that the layer does not follow:
                // at a ratio of 0.25 that is about 12.5 of 16.67. A jump at a seam would show up
                // as a far larger difference.
                ASSERT_NEAR(seen() - before, Step * (1 - strip->Layer->ParallaxRatio), 0.8) << picture.Sprite->Name();
                // Keeps at least 800 of picture on either side of the camera: one 2000 wide may be
                // off centre by 200 at most.
                ASSERT_NEAR(picture.Bounds().Center().x, Eye->Position().x, picture.Size.x / 2 - 800);
            }
        }
        Destroy(&background->Node());
    }
}

TEST_F(BackgroundTest, PicturesAreMadeOutOfSightAndUsedAgain) {
    SceneObject* model = SceneObject::Create("model");
    auto* element = model->Add<BackgroundElement>();
    element->SpriteRenderer = SceneObject::Create("picture", model)->Add<SpriteRenderer>();
    element->SpriteRenderer->Sprite = std::make_shared<Sprite>();
    element->SpriteRenderer->Sprite->Size = {200, 100};
    element->AnchorY = BackgroundElement::AnchoringY::Top;
    BackgroundLayer& layer = NewLayer(0);
    auto* generator = layer.Node().Add<BackgroundSpritesElementGenerator>();
    generator->BackgroundLayer = &layer;
    generator->ElementTemplate = element;
    // Equal limits take the chance out of the gap, so pictures 200 wide start exactly 500 apart.
    generator->MinXDistanceBetweenElement = generator->MaxXDistanceBetweenElement = 300;
    Loop::Frames(10);
    // The element's origin is its top left corner, so the centre of a 200 by 100 picture lies at
    // (100, -50).
    EXPECT_EQ(layer.Node().Child(0)->Child(0)->LocalPosition(), Vector2(100, -50));

    for (int frame = 0; frame < 1000; ++frame) {
        Eye->MoveInWorld({20, 0});
        Loop::Frames(1);
        float next = layer.Node().Children().back()->Position().x + 500;
        // The next picture may be due at most one camera step of 20 inside the right edge.
        ASSERT_GT(next, Eye->Get<GameCamera>()->Right() - 20) << "it would appear in view";
    }
    // The camera covers 20000, enough for 40 pictures, so a total of 15 in the layer and the pool
    // proves that they are reused.
    EXPECT_LE(layer.Node().ChildCount() + PoolManager::Instance()->InactiveRoot->ChildCount(), 15);
}

TEST_F(BackgroundTest, StarsTwinkleInTheirRegionAndGoBackWhenTheyAreOut) {
    BackgroundLayer& layer = NewLayer(1);
    auto* generator = layer.Node().Add<BackgroundStarGenerator>();
    generator->BackgroundLayer = &layer;
    generator->Star = SceneObject::Create("star")->Add<Star>();
    generator->SpawnRegionSize = {800, 200};
    Loop::Frames(1000);
    // The number depends on chance, hence the wide margin.
    EXPECT_NEAR(layer.Node().ChildCount(), 100, 50);
    for (SceneObject* star : layer.Node().Children()) {
        EXPECT_LE(std::abs(star->LocalPosition().y), 100);
        // CleanElements takes away stars that are switched off, so this stands in for their
        // burning out.
        star->SetActive(false);
    }
    generator->CleanElements();
    EXPECT_EQ(layer.Node().ChildCount(), 0);
}
}  // namespace
