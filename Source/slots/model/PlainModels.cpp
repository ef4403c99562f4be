#include "slots/model/PlainModels.h"

namespace ZodaDerira2::ModelStrategies {

QZ_REPLY(NudgeModelStrategy, AModelStrategy, PossibleNudge)
QZ_REPLY(SymbolTransferModelStrategy, AModelStrategy, ColumnLocks)
QZ_REPLY(SkellimoorFeatureModelStrategy, AModelStrategy, PossibleSkellimoorOverlay)
QZ_REPLY(SymbolLocksModelStrategy, AModelStrategy, PossibleSymbolLocks)
QZ_REPLY(SubsymbolSpinModelStrategy, AModelStrategy, SubSymbols)
QZ_REPLY(BoostSubsymbolSpinModelStrategy, AModelStrategy, BoostSubSymbolOverlay)
QZ_REPLY(MultiplierSetModelStrategy, AModelStrategy, MultiplierSet)
QZ_REPLY(PossibleMultiplierWinModelStrategy, AModelStrategy, PossibleWinMultiplier)
QZ_REPLY(OlmendraMultiplierModelStrategy, AModelStrategy, PossibleMultipliers)
QZ_REPLY(TotalWonSoFarModelStrategy, AModelStrategy, TotalWonSoFar)
QZ_REPLY(PossibleWinLevelModelStrategy, AModelStrategy, PossibleWinLevel)
QZ_REPLY(SymbolOrFreeSpinPickModelStrategy, AModelStrategy, Primary, Alternates)
QZ_REPLY(SymbolOrFreeSpinPickResponseModelStrategy, AModelStrategy)
QZ_REPLY(MysteryChoiceModelStrategy, AModelStrategy, MysteryChoice)
QZ_RECORD(SymbolOrFreeSpinPickGameChoiceDTO, Sym, FS)
QZ_RECORD(SingleMysteryModelStrategy, Multipliers, FreeSpins)

} // namespace ZodaDerira2::ModelStrategies
