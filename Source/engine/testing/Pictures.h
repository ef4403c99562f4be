#pragma once
// Compares what is seen with pictures that were kept. Other processors and drivers draw a little differently; that
// stays below what a player could see, and a letter or a shade of colour stands out.
//
//     EXPECT_TRUE(LooksLike("Tests/pictures/lobby.png", seen));
//
// If it doesn't, what was seen is written to seen/lobby.png, below the folder that the test runs in, and the reason to
// the console. With QZ_KEEP_PICTURES=1 in the environment it becomes the kept picture: look at it first.
#include "engine/render/Bitmap.h"

namespace Qz::Engine {

// By how much the mean colour of any block of 8 x 8 pixels differs at most, 0 to 255; where that is, in pixels.
struct Difference {
    float most = 0;
    int x = 0, y = 0;
};
Difference Compare(const Bitmap& a, const Bitmap& b); // 255 if their sizes differ

bool LooksLike(const std::string& kept, const Bitmap& seen);

} // namespace Qz::Engine
