#include "slots/model/PlainModels.h"

namespace ZodaDerira2::ModelStrategies {

QZ_MODEL(NudgeModelStrategy, AModelStrategy, PossibleNudge)
QZ_MODEL(SymbolTransferModelStrategy, AModelStrategy, ColumnLocks)
QZ_MODEL(SkellimoorFeatureModelStrategy, AModelStrategy, PossibleSkellimoorOverlay)
QZ_MODEL(SymbolLocksModelStrategy, AModelStrategy, PossibleSymbolLocks)
QZ_MODEL(SubsymbolSpinModelStrategy, AModelStrategy, SubSymbols)
QZ_MODEL(BoostSubsymbolSpinModelStrategy, AModelStrategy, BoostSubSymbolOverlay)
QZ_MODEL(MultiplierSetModelStrategy, AModelStrategy, MultiplierSet)
QZ_MODEL(PossibleMultiplierWinModelStrategy, AModelStrategy, PossibleWinMultiplier)
QZ_MODEL(OlmendraMultiplierModelStrategy, AModelStrategy, PossibleMultipliers)
QZ_MODEL(TotalWonSoFarModelStrategy, AModelStrategy, TotalWonSoFar)
QZ_MODEL(PossibleWinLevelModelStrategy, AModelStrategy, PossibleWinLevel)
QZ_MODEL(SymbolOrFreeSpinPickModelStrategy, AModelStrategy, Primary, Alternates)
QZ_MODEL(SymbolOrFreeSpinPickResponseModelStrategy, AModelStrategy)
QZ_MODEL(MysteryChoiceModelStrategy, AModelStrategy, MysteryChoice)
QZ_RECORD(SymbolOrFreeSpinPickGameChoiceDTO, Sym, FS)
QZ_RECORD(SingleMysteryModelStrategy, Multipliers, FreeSpins)

} // namespace ZodaDerira2::ModelStrategies
