#include "slots/model/BitMask.h"

#include <bitset>

namespace ZodaDerira2 {

void BitMask::Describe(DescriptionOf<BitMask>& type) {
    using Self = BitMask;
    QZ_EACH(QZ_METHOD, IsSet, LeastSignificantBit, GetBits, IsEmpty, ToString)
}

std::string BitMask::ToString() const {
    const std::string bits = std::bitset<32>(bitmask).to_string();
    return bits.substr(IsEmpty() ? 31 : bits.find('1'));
}

} // namespace ZodaDerira2
