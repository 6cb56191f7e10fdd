#pragma once
#include <cstddef>
#include <cstdint>
#include <vector>

namespace engine {

// How far each pixel of a letter lies from its edge.
class DistanceField {
public:
    static constexpr int Reach = 8;  // pixels; farther ones count as so far

    int Width = 0, Height = 0;    // of the letter's picture with Reach pixels all round
    std::vector<uint8_t> Pixels;  // top row first; 0 is Reach pixels outside, 255 as far inside

    // From the share of each pixel that the letter covers. The last letter's room is used again.
    void Compute(int width, int height, int stride, const uint8_t* coverage);

private:
    struct Edge {
        float NormalX, NormalY;  // towards the inside
        float Depth;             // of the pixel's middle
    };
    void FindEdges();
    void FindNearest();
    float DistanceAt(size_t pixel) const;
    void SmoothOutside();

    std::vector<uint8_t> _coverage;
    std::vector<Edge> _edges;       // set for edge pixels only
    std::vector<int16_t> _rows;     // down to the nearest edge pixel of the same column
    std::vector<int16_t> _columns;  // right to the column whose edge pixel is the nearest of all
};

}  // namespace engine
