#include "engine/testing/Pictures.h"

#include "engine/render/PixelFiles.h"
#include "runtime/io/Files.h"

#include <cmath>
#include <filesystem>
#include <iostream>

namespace Qz::Engine {

static constexpr int cBlock = 8;
static constexpr float cTolerance = 8; // drivers differ by up to 5.6; a shift by half a pixel makes 20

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
                if (const float off = std::abs(one[i] - other[i]); off > found.most) found = {off, x, y};
        }
    return found;
}

bool LooksLike(const std::string& kept, const Bitmap& seen) {
    const bool keeps = std::getenv("QZ_KEEP_PICTURES");
    if (!keeps && FileExists(kept)) {
        const Difference difference = Compare(ReadPng(kept), seen);
        if (difference.most <= cTolerance) return true;
        std::cerr << kept << " differs by " << difference.most << " of 255 at " << difference.x << ", " << difference.y
                  << ".\n";
    }
    const std::filesystem::path kepts(kept), path = keeps ? kepts : "seen" / kepts.filename();
    std::filesystem::create_directories(path.parent_path());
    WritePng(path, seen);
    std::cerr << (keeps ? "Kept " : "See ") << std::filesystem::absolute(path).lexically_normal().string() << ".\n";
    return keeps;
}

} // namespace Qz::Engine
