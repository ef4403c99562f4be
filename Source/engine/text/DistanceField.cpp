#include "engine/text/DistanceField.h"

#include <cmath>

namespace Qz::Engine {

namespace {

constexpr float cFar = 1e10f;

// Computes the squared distance from each pixel of a row or column to the nearest pixel with the value 0. Uses the
// algorithm of Felzenszwalb and Huttenlocher: the result is the lower envelope of a parabola at each pixel.
class LinePass {
public:
    explicit LinePass(int longest) : _values(longest), _bounds(longest + 1), _lowest(longest) {}

    void Run(float* line, int count, int stride) {
        for (int i = 0; i < count; ++i) _values[i] = line[i * stride];
        int last = 0;
        _lowest[0] = 0;
        _bounds[0] = -1e20f;
        _bounds[1] = 1e20f;
        for (int i = 1; i < count; ++i) {
            float intersection = IntersectionOf(_lowest[last], i);
            while (intersection <= _bounds[last]) intersection = IntersectionOf(_lowest[--last], i);
            _lowest[++last] = i;
            _bounds[last] = intersection;
            _bounds[last + 1] = 1e20f;
        }
        for (int i = 0, at = 0; i < count; ++i) {
            while (_bounds[at + 1] < static_cast<float>(i)) ++at;
            const auto offset = static_cast<float>(i - _lowest[at]);
            line[i * stride] = _values[_lowest[at]] + offset * offset;
        }
    }

private:
    float IntersectionOf(int a, int b) const {
        return (_values[b] - _values[a] + static_cast<float>(b * b - a * a)) / static_cast<float>(2 * (b - a));
    }

    std::vector<float> _values, _bounds;
    std::vector<int> _lowest;
};

void ComputeDistances(std::vector<float>& field, int width, int height) {
    LinePass pass(std::max(width, height));
    for (int x = 0; x < width; ++x) pass.Run(&field[x], height, width);
    for (int y = 0; y < height; ++y) pass.Run(&field[static_cast<size_t>(y) * width], width, 1);
}

} // namespace

Bitmap MakeDistanceField(const uint8_t* coverage, int width, int height, int pitch, int spread) {
    Bitmap result(width + 2 * spread, height + 2 * spread);
    std::vector<float> outside(result.pixels.size(), cFar), inside(result.pixels.size(), 0);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const size_t at = static_cast<size_t>(y + spread) * result.width + x + spread;
            const uint8_t part = coverage[y * pitch + x];
            const float off = 0.5f - static_cast<float>(part) / 255; // pixels that are half covered lie on the edge
            outside[at] = part == 255 ? 0 : part == 0 ? cFar : std::pow(std::max(0.0f, off), 2.0f);
            inside[at] = part == 255 ? cFar : part == 0 ? 0 : std::pow(std::max(0.0f, -off), 2.0f);
        }
    ComputeDistances(outside, result.width, result.height);
    ComputeDistances(inside, result.width, result.height);
    for (size_t i = 0; i < result.pixels.size(); ++i) {
        const float distance = (std::sqrt(outside[i]) - std::sqrt(inside[i])) / static_cast<float>(spread);
        result.pixels[i] = static_cast<uint32_t>(std::clamp(127.5f - distance * 127.5f, 0.0f, 255.0f)) << 24;
    }
    return result;
}

} // namespace Qz::Engine
