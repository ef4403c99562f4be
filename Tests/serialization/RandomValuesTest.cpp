#include "serialization/random/RandomValues.h"

using namespace Qz;
using namespace Qz::Serialization::Random;

TEST(RandomValues, AreDrawnByWeight) {
    Ref<LCGRandom> random = New<LCGRandom>(5);
    int32_t drawn = 0;
    auto next = [&](double weight) {
        drawn = 0;
        return Distribution<int32_t>([&](LCGRandom&) { return ++drawn; }, [=](int32_t n) { return n % 2 * weight; }, -1)
            .Next(*random);
    };
    EXPECT_EQ(next(0), -1);
    EXPECT_EQ(drawn, MAX_ATTEMPTS);
    EXPECT_EQ(next(1), 1);
    EXPECT_EQ(next(1e-300), 1); // no number is accepted, so the most probable one is returned: the first odd number
    EXPECT_EQ(drawn, MAX_ATTEMPTS);

    EXPECT_DOUBLE_EQ(GetGaussianDistribution(0, 1)(0), 0.3989422804014327);
    EXPECT_EQ(GetGaussianDistributionFromVariance(5, 0)(5), 1);
    EXPECT_EQ(GetGaussianDistributionFromVariance(5, 0)(5.000001), 0);
}

TEST(RandomValues, GenerateStrings) {
    Ref<LCGRandom> random = New<LCGRandom>(5);
    EXPECT_EQ(StringGenerator(u'A', u'A', {}, {}, u'?').Next(*random, 3), "AAA");
    EXPECT_EQ(StringGenerator(0, 9, {}, {}, u'?').Next(*random, 3), "???");
    EXPECT_EQ(StringGenerator(u'!').Next(*random, -3), "");
    EXPECT_FALSE(StringGenerator(u'!').Next(*random, 2).empty());
}
