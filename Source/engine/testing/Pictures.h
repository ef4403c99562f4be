#pragma once
// Compares rendered pictures with stored ones. Small differences between processors and drivers are ignored, but a
// changed letter or shade of colour isn't.
//
//     EXPECT_TRUE(LooksLike("Tests/pictures/lobby.png", seen));
//
// If the pictures differ, the new one is written to seen/lobby.png in the current folder, and the reason to the
// console. If the environment variable QZ_KEEP_PICTURES is set, the new picture replaces the stored one. Check the new
// picture first.
#include "engine/render/Bitmap.h"

namespace Qz::Engine {

// The largest difference between the mean colours of corresponding blocks of 8 x 8 pixels, from 0 to 255, and its
// position in pixels.
struct Difference {
    float most = 0;
    int x = 0, y = 0;
};
Difference Compare(const Bitmap& a, const Bitmap& b); // 255 if the sizes differ

bool LooksLike(const std::string& expectedPath, const Bitmap& actual);

} // namespace Qz::Engine
