#include "engine/ui/text/DistanceField.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr int Reach = DistanceField::Reach;
constexpr int16_t None = Reach + 1;  // no edge pixel near enough

// How deep the middle of a pixel lies inside, when an edge with this normal (0 <= y <= x, length 1)
// leaves so much of it covered. Exact for straight edges.
float DepthOf(float x, float y, float coverage) {
    float corner = y / (2 * x);  // the share that is covered when the edge has passed one corner
    if (coverage < corner) return std::sqrt(2 * x * y * coverage) - (x + y) / 2;
    if (coverage > 1 - corner) return (x + y) / 2 - std::sqrt(2 * x * y * (1 - coverage));
    return (coverage - 0.5f) * x;
}

}  // namespace

void DistanceField::Compute(int width, int height, int stride, const uint8_t* coverage) {
    Width = width + 2 * Reach;
    Height = height + 2 * Reach;
    size_t size = size_t(Width) * size_t(Height);
    _coverage.assign(size, 0);
    for (int y = 0; y < height; ++y)
        std::copy_n(coverage + y * stride, width, &_coverage[size_t((y + Reach) * Width + Reach)]);
    _rows.assign(size, None);
    _columns.resize(size);
    _edges.resize(size);
    Pixels.resize(size);
    FindEdges();
    FindNearest();

    for (int y = 0, i = 0; y < Height; ++y)
        for (int x = 0; x < Width; ++x, ++i) {
            float distance = std::min(DistanceAt(size_t(i)), float(Reach));
            Pixels[size_t(i)] = uint8_t(128 + (_coverage[size_t(i)] > 127 ? distance : -distance) * (127.f / Reach));
        }
    SmoothOutside();
}

float DistanceField::DistanceAt(size_t pixel) const {
    int right = _columns[pixel];
    if (right == None) return Reach;
    int down = _rows[pixel + size_t(right)];
    const Edge& edge = _edges[pixel + size_t(right + down * Width)];
    // The edge passes that pixel as a short straight line.
    float depth = edge.Depth - float(right) * edge.NormalX - float(down) * edge.NormalY;
    float beside = std::abs(float(right) * edge.NormalY - float(down) * edge.NormalX) - 0.75f;
    return beside > 0 ? std::sqrt(depth * depth + beside * beside) : std::abs(depth);
}

// An outline runs here. Where the nearest edge changes, its distance jumps by up to a third of a pixel,
// which would show as bumps on large letters.
void DistanceField::SmoothOutside() {
    constexpr uint8_t Outside = 110;            // more than a pixel
    std::vector<uint16_t> rows(Pixels.size());  // three pixels of a row, the middle one twice
    for (size_t i = 1; i + 1 < Pixels.size(); ++i) rows[i] = uint16_t(Pixels[i - 1] + 2 * Pixels[i] + Pixels[i + 1]);
    size_t width = size_t(Width);
    for (size_t i = width; i + width < Pixels.size(); ++i) {
        int smooth = (rows[i - width] + 2 * rows[i] + rows[i + width] + 8) / 16;
        Pixels[i] = Pixels[i] < Outside ? uint8_t(smooth) : Pixels[i];
    }
}

void DistanceField::FindEdges() {
    for (int y = 1; y < Height - 1; ++y)
        for (int x = 1; x < Width - 1; ++x) {
            int i = y * Width + x;
            const uint8_t* c = &_coverage[size_t(i)];
            int here = *c;
            bool isEdge = here != 0 && (here != 255 || !c[-1] || !c[1] || !c[-Width] || !c[Width]);
            if (!isEdge) continue;
            constexpr float Straight = 1.41421356f;
            auto at = [&](int dx, int dy) { return float(c[dy * Width + dx]); };
            float normalX = at(1, -1) - at(-1, -1) + at(1, 1) - at(-1, 1) + Straight * (at(1, 0) - at(-1, 0));
            float normalY = at(-1, 1) - at(-1, -1) + at(1, 1) - at(1, -1) + Straight * (at(0, 1) - at(0, -1));
            float length = std::sqrt(normalX * normalX + normalY * normalY);
            if (length < 1) normalX = length = 1, normalY = 0;  // a line thinner than the pixel
            normalX /= length, normalY /= length;
            float major = std::abs(normalX), minor = std::abs(normalY);
            if (major < minor) std::swap(major, minor);
            _edges[size_t(i)] = {normalX, normalY, DepthOf(major, minor, float(here) / 255)};
            _rows[size_t(i)] = 0;
        }
}

// Nearest in two steps, along the columns and then along the rows: linear in the number of pixels.
void DistanceField::FindNearest() {
    for (int y = 1; y < Height; ++y)
        for (int x = 0; x < Width; ++x) {
            int16_t& here = _rows[size_t(y * Width + x)];
            int16_t above = int16_t(_rows[size_t((y - 1) * Width + x)] - 1);
            if (here == None && above >= -Reach && above <= 0) here = above;
        }
    for (int y = Height - 2; y >= 0; --y)
        for (int x = 0; x < Width; ++x) {
            int16_t& here = _rows[size_t(y * Width + x)];
            int16_t below = int16_t(_rows[size_t((y + 1) * Width + x)] + 1);
            if (below < None && below > 0 && below < std::abs(here)) here = below;
        }

    // Squares of distances, with the column in the lower bits so that the smallest names it.
    constexpr int Bits = 32;
    static_assert((2 * None * None) * Bits < 32768 && 2 * Reach < Bits);
    std::vector<int16_t> squares(size_t(Width + 2 * Reach), int16_t(None * None * Bits));
    std::vector<int16_t> best(size_t(Width), 0);
    for (int y = 0; y < Height; ++y) {
        const int16_t* rows = &_rows[size_t(y * Width)];
        for (int x = 0; x < Width; ++x) squares[size_t(x + Reach)] = int16_t(rows[x] * rows[x] * Bits);
        std::fill(best.begin(), best.end(), int16_t(None * None * Bits));
        for (int right = -Reach; right <= Reach; ++right) {
            const int16_t* from = &squares[size_t(Reach + right)];
            int16_t more = int16_t(right * right * Bits + right + Reach);
            int16_t* to = best.data();
            for (int x = 0; x < Width; ++x) to[x] = std::min<int16_t>(to[x], int16_t(from[x] + more));
        }
        int16_t* columns = &_columns[size_t(y * Width)];
        for (int x = 0; x < Width; ++x)
            columns[x] = best[size_t(x)] >= None * None * Bits ? None : int16_t(best[size_t(x)] % Bits - Reach);
    }
}

}  // namespace engine
