#include "level/terrain/Contour.h"

#include <gmock/gmock.h>

#include "engine/core/Loop.h"
#include "level/curves/CurveObject.h"
#include "level/patterns/TerrainSpriteData.h"

namespace {
class ContourTest : public testing::Test {
protected:
    using enum SurfaceType;

    void SetUp() override {
        const uint8_t pixel[4] = {};
        for (float width : {256.f, 128.f, 256.f, 128.f})
            Look.Floors.push_back({Texture::Create(1, 1, pixel, {width, 64})});
    }
    void TearDown() override { Loop::Clear(); }

    Contour Band(const std::vector<std::pair<Vector2, SurfaceType>>& nodes, bool loop = false,
                 WPath::CurveType curve = WPath::CurveType::HermiteInterpolation) {
        WPath& path = *SceneObject::Create("path")->Add<WPath>();
        path.SetLoop(loop);
        for (auto [position, surface] : nodes) {
            WPath::PathNode node{.LocalPosition = position, .Curve = curve};
            Contour::SetNodeSurface(node, surface);
            path.Nodes().push_back(std::make_shared<WPath::PathNode>(node));
        }
        path.Refresh();
        std::vector<Vector2> points = SamplePath(path);
        return Contour::Build({path, points, TerrainSide::Bottom, 1, true}, Look);
    }
    static std::vector<SurfaceType> Surfaces(const Contour& band) {
        std::vector<SurfaceType> surfaces;
        for (const SegmentInfo& segment : band.Segments) surfaces.push_back(segment.SurfaceType);
        return surfaces;
    }
    static float EndOf(const Contour& band, size_t segment) {
        return band.Mesh.UVs[band.Segments[segment].VertexEndIndex].x;
    }

    TerrainSpriteData Look;
    const std::vector<std::pair<Vector2, SurfaceType>> Lawn{
        {{0, 0}, Ceiling}, {{600, 0}, Floor}, {{1200, 0}, Floor}, {{1800, 0}, Ceiling}, {{2400, 0}, Ceiling}};
};

TEST_F(ContourTest, PutsTransitionsInAndEndsEachStretchOnAWholeRepeat) {
    Contour band = Band(Lawn);
    ASSERT_THAT(Surfaces(band), testing::ElementsAre(Ceiling, TransitionIn, Floor, TransitionOut, Ceiling));
    for (auto [segment, end] : {std::pair(0, 3), {1, 2}, {2, 4}, {3, 1}})
        EXPECT_NEAR(EndOf(band, size_t(segment)), end, 1e-4) << segment;
    EXPECT_NEAR(band.EndU, 600 / 256.f, 1e-3) << "the last one is not stretched";
    EXPECT_EQ(band.Mesh.Vertices[band.Segments[1].VertexStartIndex], Vector3(600, -32, 0));
    EXPECT_EQ(band.Mesh.Vertices[band.Segments[3].VertexEndIndex].x, 1800);
    EXPECT_EQ(band.Mesh.Triangles.Capacity(), band.Mesh.Triangles.Count());
}

TEST_F(ContourTest, MirrorsTheOtherTransitionOrFallsBackOnTheCeiling) {
    Look.Floors[3].Texture = nullptr;
    Contour band = Band(Lawn);
    EXPECT_EQ(band.Segments[3].Texture, Look.Floors[1].Texture);
    EXPECT_EQ(band.Mesh.UVs[band.Segments[3].VertexStartIndex].x, 1);
    EXPECT_NEAR(EndOf(band, 3), 0, 1e-4);

    Look.Floors.resize(2);
    EXPECT_EQ(Band(Lawn).Segments[2].Texture, Look.Floors[0].Texture);
}

TEST_F(ContourTest, BeginsAsItEndsAndClosesALoopOnAWholeRepeat) {
    EXPECT_EQ(Surfaces(Band({{{0, 0}, Floor}, {{900, 0}, Ceiling}})).front(), TransitionIn);
    Contour loop = Band({{{0, 0}, Ceiling}, {{0, 200}, Ceiling}, {{200, 200}, Ceiling}, {{200, 0}, Ceiling}}, true);
    EXPECT_NEAR(EndOf(loop, 0), std::ceil(loop.EndU), 1e-4);
}

TEST_F(ContourTest, PullsTheInnerEdgeTogetherUnderAPeakButNotUnderAValley) {
    auto innerPoints = [&](float height) {
        Contour band = Band({{{-40, 0}, Floor},
                             {{-10, height}, Floor},
                             {{0, height * 1.1f}, Floor},
                             {{10, height}, Floor},
                             {{40, 0}, Floor}},
                            false, WPath::CurveType::Linear);
        return std::pair(band.Mesh.Vertices[8], band.Mesh.Vertices[16]);
    };
    EXPECT_EQ(innerPoints(80).first, innerPoints(80).second);
    EXPECT_NE(innerPoints(-80).first, innerPoints(-80).second);
}

TEST_F(ContourTest, StretchesOneEndToANeighboursPhase) {
    SegmentInfo segment{0, 1};
    std::vector<Vector2> uvs{{0, 0}, {3.5f, 1}};
    segment.StretchStartToFit(uvs, 2.25f);
    EXPECT_THAT(uvs, testing::ElementsAre(Vector2(-0.75f, 0), Vector2(3.5f, 1)));
    uvs = {{0, 0}, {2.2f, 1}};
    segment.StretchEndToFit(uvs, -0.25f);
    EXPECT_FLOAT_EQ(uvs[1].x, 2.75f);
    uvs = {{0, 0}, {0, 1}};
    segment.StretchEndToFit(uvs, 0.5f);
    EXPECT_EQ(uvs[1].x, 0) << "without length";
}
}  // namespace
