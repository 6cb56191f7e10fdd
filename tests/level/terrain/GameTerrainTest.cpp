#include "level/BuiltPattern.h"
#include "level/terrain/Floor.h"
#include "level/terrain/PatternLinks.h"
#include "level/terrain/Polygons.h"
#include "level/terrain/TerrainObject.h"

namespace {
using Polygons::Outline;

double AreaOf(const Outline& outline) {
    double area = 0;
    for (size_t i = 2; i < outline.size(); ++i)
        area -= Polygons::Cross(outline[i - 1] - outline[0], outline[i] - outline[0]) / 2;
    return area;
}

// Convex, clockwise, and together as large as the outline.
void ExpectCovered(const Outline& outline, const std::vector<Outline>& pieces) {
    double area = 0;
    for (const Outline& piece : pieces) {
        area += std::abs(AreaOf(piece));
        for (size_t i = 0, n = piece.size(); i < n; ++i) {
            Vector2 in = Normalized(piece[(i + 1) % n] - piece[i]),
                    out = Normalized(piece[(i + 2) % n] - piece[(i + 1) % n]);
            EXPECT_LE(Polygons::Cross(in, out), 0.01f);
        }
    }
    EXPECT_NEAR(area, AreaOf(outline), AreaOf(outline) * 0.001);
}

std::vector<Outline> TrianglesOf(const Outline& outline) {
    std::vector<Vector2> corners = Polygons::CutEars(outline);
    std::vector<Outline> triangles;
    for (size_t i = 0; i < corners.size(); i += 3) triangles.push_back({corners[i], corners[i + 1], corners[i + 2]});
    return triangles;
}

class GameTerrainTest : public BuiltPattern {
protected:
    using enum TerrainSide;

    static void AddGround(PatternData& pattern, TerrainSide side, const std::vector<Vector2>& points,
                          bool loop = false) {
        AddCurve(pattern, "Terrain", points, loop).AdditionalData.Set("Side", int(side));
    }
    static TerrainObject& BuildGround(TerrainSide side, const std::vector<Vector2>& points, bool loop = false) {
        auto data = EmptyPattern();
        AddGround(*data, side, points, loop);
        return *Build(data).Node().GetInChildren<TerrainObject>();
    }
    static const Mesh& BandOf(const GameTerrain& terrain) {
        return *terrain.Node().Find("MeshTop")->Get<MeshRenderer>()->Mesh;
    }
    // Of the band's texture where the curve passes a place in the world.
    static float UAt(const GameTerrain& terrain, Vector2 place) {
        const Mesh& band = BandOf(terrain);
        for (size_t i = 0; i < band.Vertices.size(); ++i)
            if (glm::distance(terrain.Node().ToWorld(band.Vertices[i]), place) < 0.01f) return band.Coordinates[i].x;
        return NAN;
    }
    static bool IsSolid(Vector2 place) { return Physics::ColliderAt(place, LayerMask::Of({"Terrain"})); }
};

TEST_F(GameTerrainTest, EveryShippedOutlineIsCutIntoPiecesThatCoverIt) {
    for (const auto& pattern : Shipped())
        for (const auto& record : pattern->GetTerrains()) {
            SCOPED_TRACE(pattern->Name);
            WPath& path = *SceneObject::Create("path")->Add<WPath>();
            path.Data = CurveObject::FromPatternObjectData(*record);
            path.Refresh();
            Outline outline = SamplePath(path);
            auto side = TerrainSide(*record->AdditionalData.Integer("Side"));
            if (!path.Loop())
                for (Vector2 point : ClosingPoints(side, outline, 1000)) outline.push_back(point);

            Polygons::ConvexPieces cut = Polygons::GenerateCollision(outline);
            EXPECT_FALSE(cut.IsBudgetExhausted);
            ExpectCovered(outline, cut.Pieces);
            ExpectCovered(outline, TrianglesOf(outline));
        }
}

TEST_F(GameTerrainTest, AConvexOutlineStaysWholeAndAnExhaustedBudgetLeavesNoHole) {
    Outline hill, waves;
    for (float x = 0; x < 300; x += 10) {
        hill.push_back({x, 100 * std::sin(x / 100)});
        waves.push_back({x, 40 * std::sin(x / 20)});
    }
    for (Outline* outline : {&hill, &waves}) outline->insert(outline->end(), {{290, -500}, {0, -500}});
    EXPECT_THAT(Polygons::GenerateCollision(hill).Pieces, testing::ElementsAre(hill));
    for (int budget : {0, 7, 20}) {
        Polygons::ConvexPieces cut = Polygons::GenerateCollision(waves, budget);
        EXPECT_TRUE(cut.IsBudgetExhausted);
        ExpectCovered(waves, cut.Pieces);
    }
}

TEST_F(GameTerrainTest, EachSideIsSolidWhereItSaysWhicheverWayItIsDrawn) {
    struct Case {
        TerrainSide Side;
        Vector2 End, Solid;  // the curve runs from -End to End
    } cases[] = {
        {Left, {0, 100}, {-900, 0}},
        {Right, {0, 100}, {900, 0}},
        {Top, {100, 0}, {0, 900}},
        {Bottom, {100, 0}, {0, -900}},
        {TopLeftOut, {100, 100}, {-900, 900}},
        {TopRightOut, {100, -100}, {900, 900}},
        {BottomLeftOut, {100, -100}, {-900, -900}},
        {BottomRightOut, {100, 100}, {900, -900}},
        {TopLeftIn, {100, 100}, {-50, 50}},
        {TopRightIn, {100, -100}, {50, 50}},
        {BottomLeftIn, {100, -100}, {-50, -50}},
        {BottomRightIn, {100, 100}, {50, -50}},
    };
    for (auto [side, end, solid] : cases)
        for (float way : {1.f, -1.f}) {
            SCOPED_TRACE(NameOf(side));
            TerrainObject& ground = BuildGround(side, {-end * way, end * way});
            EXPECT_TRUE(IsSolid(solid));
            EXPECT_FALSE(IsSolid(-solid));
            ground.FlipHorizontal();
            EXPECT_TRUE(IsSolid({-solid.x, solid.y}));
            ground.FlipVertical();
            EXPECT_TRUE(IsSolid(-solid));
            EXPECT_FALSE(IsSolid(solid));
            Destroy(ground.Node().Root());
        }
}

TEST_F(GameTerrainTest, LoadsWithoutNodesWithOneAndWithRepeatedOnes) {
    int errors = Log::ErrorCount();
    EXPECT_FALSE(BuildGround(Bottom, {}).GameTerrain->IsOn());
    EXPECT_FALSE(BuildGround(Bottom, {{0, 0}}).GameTerrain->IsOn());
    for (Vector2 uv : BandOf(*BuildGround(Bottom, {{0, 0}, {0, 0}}, true).GameTerrain).Coordinates)
        EXPECT_TRUE(std::isfinite(uv.x));
    BuildGround(TerrainSide(99), {{0, 0}, {50, 0}});
    Loop::Frames(1);
    EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(GameTerrainTest, AGenerationEndsWhenItIsOvertakenAndLeavesNothingBehind) {
    GameTerrain& terrain = *BuildGround(Bottom, {{0, 0}, {100, -50}, {200, 0}}).GameTerrain;
    AssetCounts assets = CountAssets();
    size_t colliders = terrain.Node().GetAllInChildren<Collider>().size();
    Steps<> overtaken = terrain.GenerateRoutine();
    for (int i = 0; i < 3; ++i) overtaken.Next();
    terrain.Generate();
    EXPECT_FALSE(overtaken.Next());
    EXPECT_EQ(terrain.Node().GetAllInChildren<Collider>().size(), colliders);
    EXPECT_EQ(CountAssets(), assets);

    Steps<> orphaned = terrain.GenerateRoutine();
    for (int i = 0; i < 3; ++i) orphaned.Next();
    Destroy(terrain.Node().Root());
    Loop::Frames(1);
    EXPECT_FALSE(orphaned.Next());
    EXPECT_EQ(CountAssets().Meshes, assets.Meshes - 2);
}

TEST_F(GameTerrainTest, PatternsAreJoinedFloorToFloorAndCeilingToCeilingWithoutAJumpInTheBand) {
    auto first = EmptyPattern(), second = EmptyPattern();
    AddGround(*first, Top, {{0, 400}, {1000, 400}});
    AddGround(*first, Bottom, {{0, 0}, {1000, 0}});
    AddGround(*second, Bottom, {{300, 200}, {400, 200}, {350, 150}}, true);
    AddGround(*second, Bottom, {{1000, 0}, {0, 0}});
    AddGround(*second, Top, {{0, 400}, {1000, 400}});
    Pattern &before = Build(first), &after = Build(second, {1200, 0});
    ConnectPatternTerrainToPreviousPatternRoutine(after, before).Drain();

    std::vector<GameTerrain*> old = All<GameTerrain>(before), built = All<GameTerrain>(after);
    ASSERT_EQ(built.size(), 5u);
    EXPECT_TRUE(before.GetTerrains().empty());
    EXPECT_TRUE(IsSolid({1100, -1}) && IsSolid({1100, 401}));
    EXPECT_FALSE(IsSolid({1100, 1}) || IsSolid({1100, 399}));
    for (auto [y, from, link, to] :
         {std::tuple(0.f, old[1], built[3], built[1]), {400.f, old[0], built[4], built[2]}}) {
        EXPECT_NEAR(std::remainder(UAt(*from, {1000, y}) - UAt(*link, {1000, y}), 1), 0, 1e-4);
        EXPECT_NEAR(std::remainder(UAt(*link, {1200, y}) - UAt(*to, {1200, y}), 1), 0, 1e-4);
        float repeatsPerUnit = std::abs(UAt(*from, {1000, y}) - UAt(*from, {0, y})) / 1000;
        EXPECT_NEAR(std::abs(UAt(*link, {1200, y}) - UAt(*link, {1000, y})) / 200, repeatsPerUnit, 1e-5);
    }
}

TEST_F(GameTerrainTest, ASmallBodySlidesOverShippedHillsAndTheirJointWithoutCatching) {
    auto shipped = Shipped();
    auto hills = *std::ranges::find(shipped, "Hills", &PatternData::Name);
    std::erase_if(hills->Objects, [](const auto& object) { return object->TemplateId.ends_with("Selector"); });
    Vector2 way = hills->GetExitConnections()[0]->Position() - hills->GetEntryConnection()->Position();
    Pattern &first = Build(hills), &second = Build(hills, way + Vector2(100, 0));
    ConnectPatternTerrainToPreviousPatternRoutine(second, first).Drain();

    SceneObject* slider = SceneObject::Create("slider");
    slider->SetPosition(Vector2(20, 5.4f));
    auto* body = slider->Add<Rigidbody>();
    auto* circle = slider->Add<CircleCollider>();
    circle->SetRadius(5);
    circle->SetMaterial(std::make_shared<PhysicsMaterial>(0, 0));
    body->SetVelocity({300, 0});
    auto energy = [&] {
        return glm::dot(body->Velocity(), body->Velocity()) / 2 - Physics::Gravity().y * slider->Position().y;
    };
    for (int frame = 0; frame < 1500 && slider->Position().x < way.x + 400; ++frame) {
        float before = energy();
        Loop::Frames(1);
        ASSERT_GT(energy(), before * 0.97f) << "at " << slider->Position().x;
    }
    EXPECT_GT(slider->Position().x, way.x + 399);
}

TEST_F(GameTerrainTest, APlainFloorIsAChainOfCollidersThatShareTheirJoints) {
    SceneObject* object = SceneObject::Create("floor");
    Floor& floor = *object->Add<Floor>();
    floor.Curve = object->Add<WPath>();
    floor.MeshFilterTop = object->Add<MeshRenderer>();
    floor.MeshFilterFill = object->Add<MeshRenderer>();
    floor.CollidersParent = object;
    for (float x = 0; x <= 20; ++x) {
        WPath::PathNode node{.LocalPosition = {x, x}, .Curve = WPath::CurveType::Linear};
        floor.Curve->Nodes().push_back(std::make_shared<WPath::PathNode>(node));
    }
    floor.Generate();
    floor.Generate();

    ASSERT_EQ(object->ChildCount(), 2);
    EXPECT_EQ(object->Find("Collider0")->Get<PolygonCollider>()->Points().size(), 20u);
    EXPECT_EQ(object->Find("Collider1")->Get<PolygonCollider>()->Points(),
              (Outline{{17, 17}, {18, 18}, {19, 19}, {20, 20}, {20, -10}, {17, -10}}));
    EXPECT_EQ(floor.MeshFilterFill->Mesh->Vertices[7], Vector3(2, -8.5f, 0)) << "the mean of the first two, less 10";
}
}  // namespace
