#include "toolkit/bits/BitFields.h"

#include "runtime/Exception.h"

#include <cstdio>

namespace Qz::Core::Bitwise {

void HandleBitEncoder::VerifyBitIndex(int32_t advanceBitCount) const {
    const int64_t advanced = int64_t{_bitIndex} + advanceBitCount;
    if (advanced <= Bits::cBitCount<uint64_t>) return;
    ArgumentOutOfRangeException failure("bitIndex", "bitIndex is or will be greater than to Bits.kInt64BitCount");
    failure.Data()["ActualValue"] = std::to_string(advanced);
    throw failure;
}

std::string HandleBitEncoder::ToString() const {
    char text[64];
    std::snprintf(text, sizeof text, "[%016llX @ %d]", static_cast<unsigned long long>(_handle), _bitIndex);
    return text;
}

} // namespace Qz::Core::Bitwise
