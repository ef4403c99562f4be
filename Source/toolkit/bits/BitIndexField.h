#pragma once
// A set of numbers from 0 to 31, stored as a bit mask.
//
//     BitIndexField matched = BitIndexField().Set(0).Set(5);
//     for (int32_t index : matched) …                          // 0, then 5
#include "toolkit/bits/BitIndices.h"

namespace Qz::Core::Bitwise {

class BitIndexField {
public:
    constexpr BitIndexField(uint32_t value = 0) : _value(value) {}

    constexpr uint32_t Value() const { return _value; }
    constexpr int32_t Count() const { return std::popcount(_value); }
    constexpr bool IsSet(int32_t index) const { return (_value & BitOf(index)) != 0; }
    constexpr BitIndexField Set(int32_t index) const { return _value | BitOf(index); }
    constexpr BitIndexField Clear(int32_t index) const { return _value & ~BitOf(index); }

    constexpr auto begin() const { return BitIndices(_value).begin(); }
    constexpr auto end() const { return BitIndices(_value).end(); }

    bool operator==(const BitIndexField&) const = default;
    constexpr int32_t GetHashCode() const { return static_cast<int32_t>(_value); }

private:
    static constexpr uint32_t BitOf(int32_t index) { return 1u << (index & 31); }

    uint32_t _value;
};

} // namespace Qz::Core::Bitwise
