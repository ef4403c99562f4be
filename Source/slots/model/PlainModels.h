#pragma once
// Models that only store parts of replies for strategies and scripts. Models declared with `true` are cleared by every
// reply. The others are kept until a reply replaces them.
//
//     const auto nudge = game.Models.Get<NudgeModelStrategy>();         // nudge->PossibleNudge[reel]
#include "runtime/numbers/Decimal.h"
#include "slots/model/AModelStrategy.h"

#define QZ_PLAIN_MODEL(NAME, CLEARED, ...)                                                                             \
    class NAME final : public AModelStrategy {                                                                         \
    public:                                                                                                            \
        static void Describe(DescriptionOf<NAME>& type);                                                               \
        bool IsClearedByReplies() const override { return CLEARED; }                                                   \
        __VA_ARGS__;                                                                                                   \
    };

namespace ZodaDerira2::ModelStrategies {

using Numbers = std::vector<int32_t>;
using NumberRows = std::vector<Numbers>;

// For each reel, a list with the number of symbols by which it is nudged, or an empty list.
QZ_PLAIN_MODEL(NudgeModelStrategy, true, NumberRows PossibleNudge)
QZ_PLAIN_MODEL(SymbolTransferModelStrategy, true, NumberRows ColumnLocks)
QZ_PLAIN_MODEL(SkellimoorFeatureModelStrategy, true, NumberRows PossibleSkellimoorOverlay)
QZ_PLAIN_MODEL(SymbolLocksModelStrategy, false, NumberRows PossibleSymbolLocks)
QZ_PLAIN_MODEL(SubsymbolSpinModelStrategy, false, NumberRows SubSymbols)
QZ_PLAIN_MODEL(BoostSubsymbolSpinModelStrategy, false, NumberRows BoostSubSymbolOverlay)

QZ_PLAIN_MODEL(MultiplierSetModelStrategy, false, Numbers MultiplierSet)
QZ_PLAIN_MODEL(PossibleMultiplierWinModelStrategy, false, Numbers PossibleWinMultiplier)
QZ_PLAIN_MODEL(OlmendraMultiplierModelStrategy, false, NumberRows PossibleMultipliers)
QZ_PLAIN_MODEL(TotalWonSoFarModelStrategy, false, Decimal TotalWonSoFar)
QZ_PLAIN_MODEL(PossibleWinLevelModelStrategy, false, std::vector<std::string> PossibleWinLevel)

struct SymbolOrFreeSpinPickGameChoiceDTO {
    static void Describe(DescriptionOf<SymbolOrFreeSpinPickGameChoiceDTO>& type);
    Numbers Sym, FS; // symbols, and numbers of free spins
};
QZ_PLAIN_MODEL(SymbolOrFreeSpinPickModelStrategy, false, std::optional<SymbolOrFreeSpinPickGameChoiceDTO> Primary;
               std::vector<SymbolOrFreeSpinPickGameChoiceDTO> Alternates)
QZ_PLAIN_MODEL(SymbolOrFreeSpinPickResponseModelStrategy, false)

struct SingleMysteryModelStrategy {
    static void Describe(DescriptionOf<SingleMysteryModelStrategy>& type);
    Numbers Multipliers;
    int32_t FreeSpins = 0;
};
QZ_PLAIN_MODEL(MysteryChoiceModelStrategy, false, std::optional<SingleMysteryModelStrategy> MysteryChoice)

} // namespace ZodaDerira2::ModelStrategies
