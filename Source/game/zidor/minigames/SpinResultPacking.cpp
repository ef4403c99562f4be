#include "game/zidor/minigames/SpinResultPacking.h"

#include "content/Names.h"
#include "core/logging/QzLogger.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

namespace {

constexpr size_t cStopBits = 8, cCountBits = 6, cLineBits = 6, cPayBits = 5, cKindBits = 2;
constexpr size_t cHeadBits = 5 * cStopBits + cCountBits, cWinBits = cLineBits + cPayBits + cKindBits;

class BitsWriter {
public:
    explicit BitsWriter(size_t bytes) { _bytes.resize(bytes); }

    void Write(int64_t value, size_t bits) {
        if (value < 0 || value >> bits != 0) throw ArgumentOutOfRangeException("value");
        for (size_t bit = bits; bit-- > 0; ++_next)
            _bytes[_next / 8] |= static_cast<uint8_t>((value >> bit & 1) << _next % 8);
    }
    Array<uint8_t> TakeBytes() { return std::move(_bytes); }

private:
    Array<uint8_t> _bytes;
    size_t _next = 0;
};

class BitsReader {
public:
    explicit BitsReader(const Array<uint8_t>& bytes) : _bytes(bytes) {}

    int32_t Read(size_t bits) {
        int32_t value = 0;
        for (; bits > 0; --bits, ++_next) value = value << 1 | (_bytes.at(_next / 8) >> _next % 8 & 1);
        return value;
    }

private:
    const Array<uint8_t>& _bytes;
    size_t _next = 0;
};

int64_t IndexOf(int32_t value, const Array<int32_t>& values, std::string_view name) {
    const auto found = std::ranges::find(values, value);
    if (found != values.end()) return found - values.begin();
    QzLogger::LogError("Slots",
                       "Error parsing BVC data: result data contains a value for payline {0} ({1}) that is not present "
                       "in the list of payline {0} values defined in proto.",
                       name, value);
    return 0;
}

} // namespace

Array<uint8_t> PackSpinResult(const BrisvaneChips_SpinResultEntry& result, const Array<int32_t>& kinds,
                              const Array<int32_t>& pays) {
    BitsWriter writer((cHeadBits + cWinBits * result.PLW.size()) / 8 + 1);
    for (const int32_t stop : result.ReelIndices) writer.Write(stop, cStopBits);
    writer.Write(std::ssize(result.PLW), cCountBits);
    for (const PaylineWinEntry& win : result.PLW) {
        const int64_t kind = IndexOf(win.PaylineKind, kinds, "kind");
        writer.Write(win.PaylineID, cLineBits);
        writer.Write(IndexOf(win.PaylinePay, pays, "pay"), cPayBits);
        writer.Write(kind, cKindBits);
    }
    return writer.TakeBytes();
}

BrisvaneChips_SpinResultEntry UnpackSpinResult(const Array<uint8_t>& packed, const Array<int32_t>& kinds,
                                               const Array<int32_t>& pays) {
    BitsReader reader(packed);
    BrisvaneChips_SpinResultEntry result;
    for (int32_t& stop : result.ReelIndices) stop = reader.Read(cStopBits);
    result.PLW.resize(static_cast<size_t>(reader.Read(cCountBits)));
    for (PaylineWinEntry& win : result.PLW) {
        win.PaylineID = reader.Read(cLineBits);
        win.PaylinePay = pays.at(static_cast<size_t>(reader.Read(cPayBits)));
        win.PaylineKind = kinds.at(static_cast<size_t>(reader.Read(cKindBits)));
    }
    return result;
}

} // namespace Brackwen::Sim::Proto
