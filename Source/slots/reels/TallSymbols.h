#pragma once
// Symbols that are taller than one row consist of pieces: "TOWER_0" is above "TOWER_1", and so on.
//
//     const TallSymbols tall(symbol.SymbolNames, "_");
//     tall.IsTear(index)                          // a piece that must have another one above it
//     if (const auto* pieces = tall.PiecesOf(index)) …       // of the whole symbol, the top one first
#include "slots/strategies/Words.h"

namespace ZodaDerira2 {

class TallSymbols {
public:
    using Pieces = std::vector<int32_t>; // indexes in the list of names

    TallSymbols() = default;
    TallSymbols(const Words& names, const std::string& separator);

    bool IsTear(int32_t symbol) const { return std::ranges::find(_tears, symbol) != _tears.end(); }
    const Pieces* PiecesOf(int32_t symbol) const; // null if it isn't tall

private:
    std::vector<Pieces> _symbols;
    Pieces _tears;
};

} // namespace ZodaDerira2
