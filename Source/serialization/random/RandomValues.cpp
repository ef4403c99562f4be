#include "serialization/random/RandomValues.h"

#include "runtime/text/Utf.h"

#include <cmath>
#include <numbers>

namespace Qz::Serialization::Random {

Weight GetGaussianDistributionFromVariance(double mean, double variance) {
    if (variance <= 0) return [mean](double value) { return value == mean ? 1.0 : 0.0; };
    const double divisor = variance + variance;
    const double factor = 1 / std::sqrt(std::numbers::pi * divisor);
    return [=](double value) { return factor * std::exp(-((value - mean) * (value - mean) / divisor)); };
}

namespace {

bool IsWhiteSpace(char16_t c) {
    return c == u' ' || (c >= 0x09 && c <= 0x0D) || c == 0x85 || c == 0xA0 || c == 0x1680 ||
           (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

// Calls `draw` until it returns a printable character. Returns `fallback` after too many attempts.
template<class Draw> char16_t DrawPrintable(const Draw& draw, char16_t fallback) {
    for (int32_t attempt = 0; attempt < MAX_ATTEMPTS; ++attempt)
        if (const char16_t c = draw(); StringGenerator::IsPrintable(c)) return c;
    return fallback;
}

} // namespace

bool StringGenerator::IsPrintable(char16_t c) {
    const bool isControl = c < 0x20 || (c >= 0x7F && c <= 0x9F);
    const bool isSurrogate = c >= 0xD800 && c <= 0xDFFF;
    return !isControl && !isSurrogate;
}

StringGenerator::StringGenerator(char16_t min, char16_t max, std::function<bool(char16_t)> allowed,
                                 std::function<double(char16_t)> getProbability, char16_t fallback)
    : _generator(
          [=, allowed = std::move(allowed)](LCGRandom& random) {
              const auto draw = [&] {
                  const auto c = static_cast<char16_t>(random.Range(min, max));
                  return !allowed || allowed(c) ? c : u'\0';
              };
              return DrawPrintable(draw, fallback);
          },
          std::move(getProbability), fallback),
      _fallback(fallback) {}

StringGenerator::StringGenerator(Distribution<char16_t> generator, char16_t fallback)
    : _generator(std::move(generator)), _fallback(fallback) {}

StringGenerator::StringGenerator(char16_t start)
    : StringGenerator(
          start, 0xFFFF, [](char16_t c) { return c == u' ' || !IsWhiteSpace(c); },
          [weigh = GetGaussianDistribution(48, 10000)](char16_t c) { return weigh(c); }, u' ') {}

std::string StringGenerator::Next(LCGRandom& random, int32_t size) const {
    std::u16string text;
    for (int32_t i = 0; i < size; ++i) text += DrawPrintable([&] { return _generator.Next(random); }, _fallback);
    return ToUtf8(text);
}

} // namespace Qz::Serialization::Random
