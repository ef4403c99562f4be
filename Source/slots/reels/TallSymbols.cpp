#include "slots/reels/TallSymbols.h"

namespace ZodaDerira2 {

TallSymbols::TallSymbols(const Words& names, const std::string& separator) {
    const auto indexOf = [&](const std::string& name) {
        return static_cast<int32_t>(std::ranges::find(names, name) - names.begin());
    };
    const auto count = static_cast<int32_t>(names.size());
    for (int32_t i = 0; i < count; ++i) {
        const std::string& name = names[static_cast<size_t>(i)];
        const size_t end = name.find_last_of(separator);
        if (end == std::string::npos) continue;
        const auto number = TryParse<int32_t>(name.substr(end + 1));
        if (!number) continue;
        const std::string base = name.substr(0, name.find_last_not_of(separator, end) + 1);
        if (*number > 0) _tears.push_back(i);
        if (PiecesOf(i)) continue;
        Pieces pieces;
        for (int32_t piece; (piece = indexOf(base + separator + std::to_string(pieces.size()))) < count;)
            pieces.push_back(piece);
        if (!pieces.empty()) _symbols.push_back(std::move(pieces));
    }
}

const TallSymbols::Pieces* TallSymbols::PiecesOf(int32_t symbol) const {
    const auto found = std::ranges::find_if(
        _symbols, [&](const Pieces& pieces) { return std::ranges::find(pieces, symbol) != pieces.end(); });
    return found == _symbols.end() ? nullptr : &*found;
}

} // namespace ZodaDerira2
