#include "core/numbers/FixedPointNumber.h"

#include "runtime/numbers/Decimal.h"

#include <cmath>

namespace Qz::Core::Math {

static constexpr double cOne = static_cast<double>(FixedPointNumber::OneL);

static double AwayFromZero(double value) { return value >= 0 ? std::ceil(value) : std::floor(value); }

static bool IsInRange(FixedPointNumber number) {
    return number >= FixedPointNumber::MinValue && number <= FixedPointNumber::MaxValue;
}

FixedPointNumber FixedPointNumber::Create(double number) noexcept {
    return CreateRaw(SaturateTo<int64_t>(AwayFromZero(number * cOne)));
}

FixedPointNumber FixedPointNumber::Create(float number) noexcept {
    return CreateRaw(SaturateTo<int64_t>(AwayFromZero(number * static_cast<float>(OneL))));
}

FixedPointNumber FixedPointNumber::Create(const Decimal& number) {
    Decimal raw = number * OneL;
    return CreateRaw(static_cast<int64_t>(raw.IsNegative() ? Decimal::Floor(raw) : Decimal::Ceiling(raw)));
}

bool FixedPointNumber::TryCreate(double number, FixedPointNumber& result) noexcept {
    FixedPointNumber created = Create(number);
    bool isValid = !std::isnan(number) && IsInRange(created);
    result = isValid ? created : Zero;
    return isValid;
}

bool FixedPointNumber::TryCreate(const Decimal& number, FixedPointNumber& result) {
    result = Zero;
    if (Decimal::Abs(number) > MaxValueToLong + 1) return false;
    FixedPointNumber created = Create(number);
    if (!IsInRange(created)) return false;
    result = created;
    return true;
}

Decimal FixedPointNumber::ToDecimal() const { return Decimal(m_rawValue) / OneL; }

bool operator==(FixedPointNumber a, const Decimal& b) {
    constexpr int64_t cBeyondAll = int64_t{1} << 34; // above every FixedPointNumber; prevents an overflow below
    return Decimal::Abs(b) < cBeyondAll && b * FixedPointNumber::OneL == a.Raw();
}

} // namespace Qz::Core::Math
