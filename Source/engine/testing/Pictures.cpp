#include "engine/testing/Pictures.h"

#include "engine/render/PixelFiles.h"
#include "runtime/io/Files.h"

#include <cmath>
#include <filesystem>
#include <iostream>

namespace Qz::Engine {

static constexpr int cBlock = 8;
static constexpr float cTolerance = 8; // drivers differ by up to 5.6; a shift by half a pixel causes 20

static std::array<float, 3> MeanOf(const Bitmap& bitmap, int left, int top) {
    std::array<float, 3> sum{};
    const int right = std::min(left + cBlock, bitmap.width), bottom = std::min(top + cBlock, bitmap.height);
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x)
            for (size_t i = 0; i < 3; ++i) sum[i] += static_cast<float>(bitmap.At(x, y) >> (8 * i) & 0xff);
    for (float& each : sum) each /= static_cast<float>((right - left) * (bottom - top));
    return sum;
}

Difference Compare(const Bitmap& a, const Bitmap& b) {
    if (a.width != b.width || a.height != b.height) return {255};
    Difference found;
    for (int y = 0; y < a.height; y += cBlock)
        for (int x = 0; x < a.width; x += cBlock) {
            const auto one = MeanOf(a, x, y), other = MeanOf(b, x, y);
            for (size_t i = 0; i < 3; ++i)
                if (const float difference = std::abs(one[i] - other[i]); difference > found.most)
                    found = {difference, x, y};
        }
    return found;
}

bool LooksLike(const std::string& expectedPath, const Bitmap& actual) {
    const bool replacesExpected = std::getenv("QZ_KEEP_PICTURES");
    if (!replacesExpected && FileExists(expectedPath)) {
        const Difference difference = Compare(ReadPng(expectedPath), actual);
        if (difference.most <= cTolerance) return true;
        std::cerr << expectedPath << " differs by " << difference.most << " of 255 at " << difference.x << ", "
                  << difference.y << ".\n";
    }
    const std::filesystem::path expected(expectedPath),
        path = replacesExpected ? expected : "seen" / expected.filename();
    std::filesystem::create_directories(path.parent_path());
    WritePng(path, actual);
    std::cerr << (replacesExpected ? "Kept " : "See ") << std::filesystem::absolute(path).lexically_normal().string()
              << ".\n";
    return replacesExpected;
}

} // namespace Qz::Engine
