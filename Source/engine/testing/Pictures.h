#pragma once
// Compares what is drawn with stored pictures. Other processors and drivers draw a little differently. Differences that
// a player couldn't see are ignored, but a changed letter or shade of colour isn't.
//
//     EXPECT_TRUE(LooksLike("Tests/pictures/lobby.png", seen));
//
// If it doesn't, the new picture is written to seen/lobby.png, below the folder that the test runs in, and the reason
// to the console. With QZ_KEEP_PICTURES=1 in the environment, the new picture replaces the stored one: look at it
// first.
#include "engine/render/Bitmap.h"

namespace Qz::Engine {

// The largest difference in the mean colour of a block of 8 x 8 pixels, 0 to 255, and where it is, in pixels.
struct Difference {
    float most = 0;
    int x = 0, y = 0;
};
Difference Compare(const Bitmap& a, const Bitmap& b); // 255 if their sizes differ

bool LooksLike(const std::string& kept, const Bitmap& seen);

} // namespace Qz::Engine
