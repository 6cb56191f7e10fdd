/*
 * Draws small scenes into a window in memory and compares single pixels with colours worked out by
 * hand. A test builds its objects, lets Draw run a frame and read the picture, then asks At for a
 * place in units. At looks at the picture of the last Draw, so a change to the scene shows only
 * after another one. The helpers make meshes and textures whose content is the same in each run.
 */
#include "engine/core/Time.h"
#include "engine/data/Resources.h"
#include "engine/render/DrawList.h"
#include "engine/render/MaskedSprite.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "PictureTest.h"
#include "support/Allocations.h"

using namespace engine;

namespace {

class Renderers : public PictureTest {
protected:
    // Coordinates and corners of a rectangle that runs clockwise.
    static void Fill(Mesh& mesh, Rect place, Vector2 texture) {
        mesh.Clear();
        for (Vector2 corner :
             {place.Min, Vector2(place.Min.x, place.Max().y), place.Max(), Vector2(place.Max().x, place.Min.y)}) {
            mesh.Vertices.push_back(Vector3(corner, 0));
            // A coordinate is the corner divided by the size that one repeat covers, so a corner
            // at 200 with a texture of 64 gets 3.125.
            mesh.Coordinates.push_back(corner / texture);
        }
        mesh.Triangles = {{0, 1, 2, 0, 2, 3}};
        mesh.Changed();
    }
    static std::shared_ptr<Texture> Noise(int size) {
        std::vector<uint8_t> pixels(size_t(size * size) * 4, 255);
        // Every fourth byte is alpha and stays 255. The rest depends on nothing but the index, so
        // two calls with one size give equal pictures.
        for (size_t i = 0; i < pixels.size(); ++i)
            if (i % 4 != 3) pixels[i] = uint8_t((i * 2654435761u) >> 13);
        auto texture = Texture::Create(size, size, pixels.data(), {size, size});
        texture->SetWrap(Wrap::Repeat, Wrap::Repeat);
        return texture;
    }
    // Upright stripes from left to right, of some pixels each, so that they have plain colours inside.
    static std::shared_ptr<Texture> Striped(std::initializer_list<Color> colors, Vector2 size) {
        constexpr int PixelsEach = 4;
        std::vector<uint8_t> pixels;
        // One row of pixels: three colours give 12 by 1, and over a width of 6 units each stripe
        // is 2 units wide.
        for (Color color : colors)
            for (int i = 0; i < PixelsEach; ++i)
                for (float channel : {color.R, color.G, color.B, color.A}) pixels.push_back(uint8_t(channel * 255));
        return Texture::Create(int(colors.size()) * PixelsEach, 1, pixels.data(), size);
    }
};

// Moves evenly in each step, as a body would.
class Runner : public Component {
public:
    void OnPhysicsStep() override { Node().MoveInWorld({400 / 60.f, 0}); }
};
class Follower : public Component {
public:
    static constexpr int LateOrder = Camera::LateOrder;
    Ref<SceneObject> Target;
    void OnLateFrame() override { Node().SetPosition(Target->Position()); }
};

// Shows a recording through a clip.
class Panel : public Renderer {
public:
    engine::Recording Picture;
    Color Shade = White;
    Rect Bounds() const override { return {{-50, -50}, {100, 100}}; }
    void Draw(DrawList& list) override {
        list.SetFrame(Node().DrawnMatrix());
        list.SetTint(Shade);
        // The clip is given in the frame set above: it lets through 10 units to the right of the
        // node.
        list.PushClip({{0, 0}, {10, 100}});
        list.Add(Picture);
        list.PopClip();
        list.SetTint(White);
    }
};

}  // namespace

COMPONENT(Panel, Renderer)
COMPONENT(Runner, Component)
COMPONENT(Follower, Component, Target)

TEST_F(Renderers, DrawByOrderThenDepthThenCreation) {
    auto square = Plain({20, 20});
    SpriteRenderer* low = Place(square, {0, 0}, Red);
    SpriteRenderer* high = Place(square, {0, 0}, Green);
    Draw();
    EXPECT_EQ(At(0, 0), 0x00FF00u);  // the younger
    low->Node().SetDepth(-1);
    Draw();
    EXPECT_EQ(At(0, 0), 0xFF0000u);  // the nearer
    high->Order = 1;
    Draw();
    EXPECT_EQ(At(0, 0), 0x00FF00u);  // the higher order, whatever the depth
    high->Order = 0;
    // Depth puts it behind the other now, and at 1000 it is far outside the view, which ends at
    // 160.
    low->Node().SetDepth(1);
    low->Node().SetPosition({1000, 0});
    Draw();
    EXPECT_FALSE(low->WasSeen());
    EXPECT_TRUE(high->WasSeen());
    low->Node().SetPosition({0, 0});
    Draw();
    EXPECT_EQ(At(0, 0), 0x00FF00u);  // back in view, at its old place in the order
}

TEST_F(Renderers, PassBehindAndBeforeACanvas) {
    Canvas* hud = SceneObject::Create("hud")->Add<Canvas>();
    hud->Order = 200;
    hud->Tint = Blue;  // its own affair
    auto panel = SceneObject::Create("panel", &hud->Node())->Add<Image>();
    // The canvas is 450 units high and, at 320 by 180, 800 wide, so the panel hides whatever is
    // drawn before it.
    panel->Rectangle().SetSizeDelta({800, 450});
    panel->SetColor(Blue);
    Place(Plain({20, 20}), {-40, 0}, Red)->Order = 199;
    Place(Plain({20, 20}), {40, 0}, Red)->Order = 201;
    Loop::Frames(1);
    Draw();
    EXPECT_EQ(At(-40, 0), 0x0000FFu);
    EXPECT_EQ(At(40, 0), 0xFF0000u);
}

TEST_F(Renderers, ShowBodiesBetweenStepsAndSteadyOnTheScreen) {
    SpriteRenderer* ball = Place(Plain({10, 10}), {0, 0}, Red);
    ball->Node().SetSmooth(true);
    ball->Node().Add<Runner>();
    Eye->Node().Add<Follower>([&](Follower& follower) { follower.Target = &ball->Node(); });
    Loop::Frames(30);
    // A tenth of the speed leaves about ten frames to a step. A step is 400 / 60 units, so a
    // smooth ball is drawn 400 / 600, or 0.67, further in each frame.
    Time::SetScale(0.1f);
    Loop::Frames(10);
    float last = ball->Node().DrawnMatrix()[3].x;
    for (int i = 0; i < 60; ++i) {
        Draw();
        float now = ball->Node().DrawnMatrix()[3].x;
        EXPECT_NEAR(now - last, 400 / 600.f, 0.01f);
        // The camera goes with the ball, so the edges must stay at -5 and 5 on the screen in each
        // frame.
        EXPECT_EQ(At(-4, 0), 0xFF0000u);
        EXPECT_EQ(At(4, 0), 0xFF0000u);
        EXPECT_EQ(At(-6, 0), 0u);
        EXPECT_EQ(At(6, 0), 0u);
        last = now;
    }
    Time::SetScale(1);
}

TEST_F(Renderers, ShowTiltsOfAllAboveInThePictureOnly) {
    SceneObject* card = SceneObject::Create("card");
    card->SetTilt({0, 60});
    SpriteRenderer* picture = Place(Plain({40, 40}), {0, 0}, Red);
    picture->Node().SetParent(card);
    Draw();
    // Turned by 60 degrees about the upright axis, the square is 40 * cos 60 = 20 wide, from -10
    // to 10, and still 40 high.
    EXPECT_EQ(At(8, 18), 0xFF0000u);
    EXPECT_EQ(At(12, 0), 0u);
    EXPECT_EQ(picture->Bounds(), (Rect{{-20, -20}, {40, 40}}));
}

TEST_F(Renderers, ReportSizesInUnitsHoweverFineThePictureIs) {
    auto band = Resources::Load<Texture>("world/meadow/band");
    ASSERT_TRUE(band);
    EXPECT_EQ(band->Size(), Vector2(160, 44));
    EXPECT_GT(band->PixelSize().x, band->Width());
    EXPECT_EQ(band->WrapX(), Wrap::Repeat);
    EXPECT_EQ(band->WrapY(), Wrap::Clamp);

    const std::vector<uint8_t> white(768 * 192 * 4, 255);
    // Three pixels to a unit: it must cover 64 rows on the screen, from -32 to 31, and not 192.
    Place(Texture::Create(768, 192, white.data(), {256, 64}), {0, 0});
    Draw();
    for (float y : {-32.f, 31.f}) EXPECT_EQ(At(0, y), 0xFFFFFFu);
    for (float y : {-33.f, 32.f}) EXPECT_EQ(At(0, y), 0u);

    // A small one lies on a page with others.
    auto crate = Resources::Load<Sprite>("world/crate");
    ASSERT_TRUE(crate);
    EXPECT_LT(crate->Area.Size.x, 1);
    EXPECT_EQ(crate->Size, Resources::Load<Texture>("world/crate")->Size());
    EXPECT_EQ(Resources::Load<SpriteAtlas>("world")->Find("crate"), crate);
}

TEST_F(Renderers, KeepAFillingSharpFarFromTheOrigin) {
    auto material = std::make_shared<Material>(Shader::Find("Kelvanor/UnlitTextureTiled"));
    material->SetMainTexture(Noise(64));
    MeshRenderer* pieces[2];
    for (MeshRenderer*& piece : pieces)
        (piece = SceneObject::Create("ground")->Add<MeshRenderer>())->Material = material;
    // Two pieces that meet at x, their picture fixed to the world.
    auto shoot = [&](float x, float cameraX) {
        for (int side : {0, 1}) {
            float left = x - 200 + 200 * float(side);
            pieces[side]->Node().SetPosition({left, 0});
            Fill(pieces[side]->OwnMesh(), {{0, -100}, {200, 200}}, {64, 64});
            // Shifts the coordinates by the piece's own place, so that both pieces agree on the
            // picture where they meet.
            for (Vector2& at : pieces[side]->OwnMesh().Coordinates) at.x += left / 64;
        }
        Eye->Node().SetPosition({x + cameraX, 0});
        Loop::Frames(1);
        return Draw();
    };
    for (float cameraX : {0.f, 0.25f, 7.5f}) {
        // 64 * 4700 is a whole number of repeats, so both pictures should show the same part of
        // the noise. near is a copy, which the second shot does not overwrite.
        std::vector<uint8_t> near = shoot(0, cameraX), far = shoot(64 * 4700.f, cameraX);  // 300,800 units out
        int largest = 0;
        for (size_t i = 0; i < near.size(); ++i) largest = std::max(largest, std::abs(near[i] - far[i]));
        EXPECT_LE(largest, 12) << cameraX;
    }
    // Guards against a blank picture, which would pass the comparisons above and below.
    EXPECT_NE(At(0, 0), At(10, 3));
    // In the last shot the camera stood 7.5 right of the seam, which puts it at -7.5. One repeat
    // on, at x + 64, lies the inside of the second piece.
    for (float x = -10; x < -5; ++x) EXPECT_EQ(At(x, 0), At(x + 64, 0));  // the seam lies among these
}

TEST_F(Renderers, CopyMeshesAndMaterialsOnTheFirstWrite) {
    auto first = SceneObject::Create("first")->Add<MeshRenderer>();
    first->Mesh = std::make_shared<Mesh>();
    first->Material = Material::Create("Sprite");
    // The clone starts with the mesh and material of first. OwnMesh and OwnMaterial give it
    // copies, so the writes below leave first as it was.
    auto second = Clone(first);
    Fill(second->OwnMesh(), {{0, 0}, {50, 50}}, {1, 1});
    second->OwnMaterial().SetMainColor(Green);
    EXPECT_TRUE(first->Mesh->Vertices.empty());
    EXPECT_EQ(first->Material->MainColor(), White);
    EXPECT_EQ(&second->OwnMesh(), second->Mesh.get());  // only once

    auto third = Clone(second);  // of one that has its own
    second->OwnMaterial().SetMainColor(Red);
    second->Node().SetPosition({-60, 0});
    Draw();
    EXPECT_EQ(At(10, 10), 0x00FF00u);
    EXPECT_EQ(At(-50, 10), 0xFF0000u);
    EXPECT_EQ(third->Mesh->Vertices.size(), 4u);
}

TEST_F(Renderers, KeepAllValuesWhenTheShaderIsReplaced) {
    Material material(Shader::Find("Character"));
    const char* names[] = {"_TintColor", "_Tint", "_DarkTintCutoff", "_DarkLumCutoff", "_BrightLumCutoff"};
    for (int i = 0; i < 5; ++i) material.SetVector(names[i], Vector4(0.1f * float(i + 1)));
    auto texture = Plain({1, 1});
    material.SetMainTexture(texture);
    material.SetShader(Shader::Find("Sprite"));
    material.SetShader(Shader::Find("Character"));
    for (int i = 0; i < 5; ++i) EXPECT_EQ(material.Vector(names[i]), Vector4(0.1f * float(i + 1)));
    EXPECT_EQ(material.MainTexture(), texture);
}

TEST_F(Renderers, CompileEveryShaderAndShowAMissingOneInPink) {
    auto square = Plain({30, 30}, Green);
    for (const std::string& name : Resources::List(typeid(Shader))) {
        // The sprites share one place and depth, where the youngest is drawn on top, so the pixel
        // shows the shader just added.
        Place(square, {0, 0})->Material = Material::Create(name);
        Draw();
        EXPECT_NE(At(0, 0), 0xFF00CCu) << name;
    }
    Place(square, {0, 0})->Material = Material::Create("NoSuchShader");
    Draw();
    EXPECT_EQ(At(0, 0), 0xFF00CCu);
}

TEST_F(Renderers, KeepBordersWhenSlicedAndRepeatTheMiddleWhenTiled) {
    // Red border of 2 units at the left, then green, then blue.
    SpriteRenderer* band = Place(Striped({Red, Green, Blue}, {6, 2}), {0, 0});
    // The borders go to a copy, so the sprite that Sprite::Of gave stays without them.
    band->Sprite = std::make_shared<Sprite>(*band->Sprite);
    band->Sprite->Borders = {2, 0, 0, 0};
    band->Size = {22, 10};
    band->Mode = DrawMode::Sliced;
    Draw();
    // Of 22 units, from -11 to 11, the border keeps 2, up to -9. Green and blue share the other 20
    // and change at 1.
    EXPECT_EQ(At(-10, 0), 0xFF0000u);
    EXPECT_EQ(At(-8, 0), 0x00FF00u);
    EXPECT_EQ(At(-1, 0), 0x00FF00u);
    EXPECT_EQ(At(2, 0), 0x0000FFu);
    band->Mode = DrawMode::Tiled;
    band->FlipX = true;
    Draw();
    // Flipped, the border lies from 9 to 11. Leftward from there green and blue, 4 units together,
    // repeat five times: green from 7 to 9, blue from 5 to 7, and so on.
    EXPECT_EQ(At(10, 0), 0xFF0000u);
    for (float x : {8.f, 4.f, 0.f, -4.f, -8.f}) EXPECT_EQ(At(x, 0), 0x00FF00u) << x;
    for (float x : {6.f, 2.f, -2.f, -6.f, -10.f}) EXPECT_EQ(At(x, 0), 0x0000FFu) << x;
}

TEST_F(Renderers, HideWhatOfAPictureLiesBelowItsMask) {
    const uint8_t greenOnRed[] = {0, 255, 0, 255, 0, 255, 0, 255, 255, 0, 0, 255, 255, 0, 0, 255};
    auto* masked = SceneObject::Create("masked")->Add<MaskedSprite>();
    masked->Sprite = Sprite::Of(Texture::Create(1, 4, greenOnRed, {20, 80}));
    masked->Mask = SceneObject::Create("mask", &masked->Node());
    // The cut is at -30 along the sprite's own upright axis, which the turn brings to x = 30 on
    // the screen. The 50 sideways makes no difference.
    masked->Mask->SetLocalPosition(Vector2(50, -30));
    masked->Node().SetRotation(90);  // its lower end points to the right
    Draw();
    EXPECT_EQ(At(-35, 0), 0x00FF00u);
    EXPECT_EQ(At(28, 0), 0xFF0000u);
    EXPECT_EQ(At(32, 0), 0u);
}

TEST_F(Renderers, ScrollAPictureByItsMaterial) {
    auto texture = Striped({Red, Green}, {20, 20});
    texture->SetWrap(Wrap::Repeat, Wrap::Clamp);
    SpriteRenderer* strip = Place(texture, {0, 0});
    Draw();
    EXPECT_EQ(At(-5, 0), 0xFF0000u);
    // Both offsets end in a half, which swaps the two stripes when the texture repeats; -100.5
    // does so across many repeats and below zero.
    for (float offset : {0.5f, -100.5f}) {
        strip->OwnMaterial().SetMainTextureOffset({offset, 0});
        Draw();
        EXPECT_EQ(At(-5, 0), 0x00FF00u);
        EXPECT_EQ(At(5, 0), 0xFF0000u);
    }
}

TEST_F(Renderers, DrawNoTrailFromAPlaceBeforeClear) {
    auto trail = SceneObject::Create("orb")->Add<TrailRenderer>();
    trail->StartWidth = 20;
    Loop::Frames(2);
    trail->Node().SetPosition({-100, 0});
    Draw();
    EXPECT_NE(At(-60, 0), 0u);
    // Moved first, then cleared, so the new trail begins at 100. A point kept from -100 would draw
    // a band across the origin.
    trail->Node().SetPosition({100, 0});
    trail->Clear();
    Draw();
    EXPECT_EQ(At(0, 0), 0u);
    // The orb stands still for these frames, and its bounds must stay numbers even if the trail
    // runs out of points.
    Loop::Frames(60);
    EXPECT_FALSE(std::isnan(trail->Bounds().Size.x));
}

TEST_F(Renderers, DrawARecordingWhereItIsPutTintedAndClipped) {
    auto* panel = SceneObject::Create("panel")->Add<Panel>();
    panel->Picture.Start().AddRectangle({{0, 0}, {20, 20}}, {1, 1, 0, 1});
    panel->Node().SetPosition({-30, 0});
    Draw();
    EXPECT_EQ(At(-25, 5), 0xFFFF00u);
    EXPECT_EQ(At(-15, 5), 0u);  // clipped
    panel->Shade = Red;
    panel->Node().SetPosition({30, 0});
    Draw();
    EXPECT_EQ(At(35, 5), 0xFF0000u);
}

TEST_F(Renderers, AskForNoMemoryInSteadyPlay) {
    auto texture = Noise(16);
    auto material = Material::Create("Character");
    for (int i = 0; i < 40; ++i) {
        SpriteRenderer* runner = Place(texture, {i * 8 - 300, i});
        runner->Node().Add<Runner>();
        if (i % 4 == 0) runner->Material = material;
        if (i % 10 == 0) runner->Node().Add<TrailRenderer>();
    }
    auto ball = SceneObject::Create("ball")->Add<MeshRenderer>();
    auto string = SceneObject::Create("string")->Add<LineRenderer>();
    string->Points = {{0, 0}, {50, 10}, {90, -20}};
    SceneObject::Create("smoke")->Add<ParticleSystem>(
        [](ParticleSystem& smoke) { smoke.Looping = true, smoke.Rate = 100; });
    Fill(ball->OwnMesh(), {{0, 0}, {50, 50}}, {1, 1});
    auto play = [&] {
        for (int i = 0; i < 5; ++i) {
            ball->OwnMesh().Vertices[0].x -= 1;
            ball->OwnMesh().Changed();
            ball->OwnMaterial().SetFloat("_Tint", float(i));
            Loop::Frames(1);
            Window::Present();
        }
    };
    // Sixty frames first, in which buffers can grow to the size they need and what is made once
    // gets made.
    for (int i = 0; i < 12; ++i) play();
    int64_t before = CountAllocations();
    play();
    EXPECT_EQ(CountAllocations(), before);
}

TEST_F(Renderers, DrawTheSamePictureTwiceAndLeaveNothingBehind) {
    Draw();  // the first picture of all makes what stays
    AssetCounts before = CountAssets();
    std::vector<uint8_t> first;
    for (int round : {0, 1}) {
        auto texture = Noise(32);
        for (int i = 0; i < 50; ++i) {
            SpriteRenderer* one = Place(texture, {i * 7 - 170, i % 9 * 15 - 60});
            one->Node().SetRotation(float(i) * 13);
            if (i % 3 == 0) one->OwnMaterial().SetMainColor({1, 0.5f, 0.5f, 0.7f});
        }
        // Otherwise the test's own reference would keep the texture alive, and the count after
        // Loop::Clear would be too high.
        texture = nullptr;
        if (round)
            EXPECT_EQ(Draw(), first);
        else
            first = Draw();
        Loop::Clear();
        EXPECT_EQ(CountAssets(), before);
        // The camera went with Loop::Clear, so Eye has to be set again for the second round.
        Eye = SceneObject::Create("camera")->Add<Camera>();
        Eye->Size = Height / 2.f;
    }
}
