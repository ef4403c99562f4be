#include "engine/math/Hues.h"

#include <gtest/gtest.h>

using namespace Qz::Engine;

TEST(HuesTest, LerpHueTakesTheShorterDirection) {
    const Color red{1, 0, 0, 1}, black{0, 0, 0, 1}, grey{0.5f, 0.5f, 0.5f, 1};
    const struct {
        Color from, to, half;
    } cases[] = {{red, {1, 1, 0, 0}, {1, 0.5f, 0, 0.5f}}, // orange
                 {red, {1, 0, 1, 1}, {1, 0, 0.5f, 1}},    // rose; the longer way leads to green
                 {black, red, {0.5f, 0, 0, 1}},
                 {red, grey, {0.75f, 0.375f, 0.375f, 1}}};
    for (const auto& [from, to, half] : cases)
        for (const Color& seen : {LerpHue(from, to, 0.5f), LerpHue(to, from, 0.5f)}) {
            EXPECT_NEAR(seen.r, half.r, 0.001);
            EXPECT_NEAR(seen.g, half.g, 0.001);
            EXPECT_NEAR(seen.b, half.b, 0.001);
            EXPECT_NEAR(seen.a, half.a, 0.001);
        }
}
