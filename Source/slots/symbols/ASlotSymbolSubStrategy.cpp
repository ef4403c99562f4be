#include "slots/symbols/ASlotSymbolSubStrategy.h"

#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ASlotSymbolSubStrategy, AViewStrategy, (ObjectName, SymbolNames),
            (AddToSymbolNames, RemoveFromSymbolNames, SwapEffect))

bool ASlotSymbolSubStrategy::AppliesTo(const SlotSymbolStrategy& symbol) const {
    return (!SymbolNames.empty() && SymbolNames.front() == AllSymbolsName) ||
           std::ranges::find(SymbolNames, symbol.CurrentSymbolName) != SymbolNames.end();
}

void ASlotSymbolSubStrategy::AddToSymbolNames(const Words& names) {
    for (const std::string& name : names)
        if (std::ranges::find(SymbolNames, name) == SymbolNames.end()) SymbolNames.push_back(name);
}
void ASlotSymbolSubStrategy::RemoveFromSymbolNames(const Words& names) {
    std::erase_if(SymbolNames, [&](const auto& n) { return std::ranges::find(names, n) != names.end(); });
}

} // namespace ZodaDerira2::Strategies
