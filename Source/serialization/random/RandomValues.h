#pragma once
// Random values with a given distribution, for tests that serialize a lot of data.
//
//     Distribution<int32_t> ages([](LCGRandom& random) { return random.Range(0, 99); },
//                                [bell = GetGaussianDistribution(40, 15)](int32_t age) { return bell(age); }, 40);
//     int32_t age = ages.Next(*random);
//     std::string name = StringGenerator(u'A', u'Z', {}, {}, u'?').Next(*random, 8);
#include "core/random/LCGRandom.h"

#include <functional>
#include <string>

namespace Qz::Serialization::Random {

using Core::LCGRandom;
using Weight = std::function<double(double value)>;

// Returns the density function of the normal distribution. If the variance is 0, the mean has the weight 1 and all
// other values have the weight 0.
Weight GetGaussianDistributionFromVariance(double mean, double variance);
inline Weight GetGaussianDistribution(double mean, double standardDeviation) {
    return GetGaussianDistributionFromVariance(mean, standardDeviation * standardDeviation);
}

inline constexpr int32_t MAX_ATTEMPTS = 1000;

template<class T> class Distribution {
public:
    // A value from `getNext` is accepted with the probability that `getProbability` returns for it, or always if
    // `getProbability` is empty.
    Distribution(std::function<T(LCGRandom&)> getNext, std::function<double(const T&)> getProbability, T fallbackValue)
        : _getNext(std::move(getNext)), _getProbability(std::move(getProbability)),
          _fallbackValue(std::move(fallbackValue)) {}

    // Returns the next accepted value. After too many attempts, returns the most probable value so far, or the fallback
    // value if all had a probability of 0.
    T Next(LCGRandom& random) const {
        T best = _fallbackValue;
        double bestProbability = 0;
        for (int32_t attempt = 0; attempt < MAX_ATTEMPTS; ++attempt) {
            T value = _getNext(random);
            const double probability = _getProbability ? _getProbability(value) : 1;
            if (!(probability > 0)) continue;
            if (probability >= 1 || probability >= random.Double()) return value;
            if (probability <= bestProbability) continue;
            bestProbability = probability;
            best = std::move(value);
        }
        return best;
    }

private:
    std::function<T(LCGRandom&)> _getNext;
    std::function<double(const T&)> _getProbability;
    T _fallbackValue;
};

// Generates strings of printable characters.
class StringGenerator {
public:
    // Generates characters from `min` to `max` that `allowed` accepts. `allowed` may be empty.
    StringGenerator(char16_t min, char16_t max, std::function<bool(char16_t)> allowed,
                    std::function<double(char16_t)> getProbability, char16_t fallback);
    StringGenerator(Distribution<char16_t> generator, char16_t fallback);
    // Generates characters from `start` upwards, mostly near the digits. The only white space among them is ' '.
    explicit StringGenerator(char16_t start);

    std::string Next(LCGRandom& random, int32_t size) const; // `size` is in UTF-16 units

    static bool IsPrintable(char16_t c);

private:
    Distribution<char16_t> _generator;
    char16_t _fallback;
};

} // namespace Qz::Serialization::Random
