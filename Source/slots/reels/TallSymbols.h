#pragma once
// Finds the pieces of symbols that are taller than one row. The pieces are numbered from the top: "TOWER_0" is above
// "TOWER_1", and so on.
//
//     const TallSymbols tall(symbol.SymbolNames, "_");
//     tall.IsTear(index)                          // whether the piece must have another piece above it
//     if (const auto* pieces = tall.PiecesOf(index)) …       // all pieces of the symbol, from top to bottom
#include "slots/strategies/Words.h"

namespace ZodaDerira2 {

class TallSymbols {
public:
    using Pieces = std::vector<int32_t>; // indexes into the list of symbol names

    TallSymbols() = default;
    TallSymbols(const Words& names, const std::string& separator);

    bool IsTear(int32_t symbol) const { return std::ranges::find(_tears, symbol) != _tears.end(); }
    const Pieces* PiecesOf(int32_t symbol) const; // null if the symbol isn't tall

private:
    std::vector<Pieces> _symbols;
    Pieces _tears;
};

} // namespace ZodaDerira2
