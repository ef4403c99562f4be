#include "slots/SlotTypes.h"
#include "slots/model/BetModels.h"
#include "slots/model/CommonModel.h"
#include "slots/model/FreeSpinModels.h"
#include "slots/model/JackpotModels.h"
#include "slots/model/PlainModels.h"
#include "slots/model/SpinModels.h"
#include "slots/model/SymbolModels.h"
#include "slots/model/SymbolValueModels.h"
#include "slots/model/WinModels.h"

namespace ZodaDerira2 {

using namespace ModelStrategies;

void RegisterModelTypes() {
    Types::Register({
        &TypeOf<BoostTierModelStrategy>(),
        &TypeOf<ChargeTierModelStrategy>(),
        &TypeOf<CostDescriptionModelStrategy>(),
        &TypeOf<BonusAccumulatorModelStrategy>(),
        &TypeOf<BonusAccumulatorOnUpdateModelStrategy>(),
        &TypeOf<AccumulationPerBonusSymbolStrategy>(),
        &TypeOf<CommonModelStrategy>(),
        &TypeOf<CommonGutsModelStrategy>(),
        &TypeOf<FreeSpinStateModelStrategy>(),
        &TypeOf<BoostedFreeSpinStateModelStrategy>(),
        &TypeOf<SuperFreeSpinStateModelStrategy>(),
        &TypeOf<AccumulatedFreeSpinStateModelStrategy>(),
        &TypeOf<FreeSpinStageCountModelStrategy>(),
        &TypeOf<ZanbaraPaylineBasedFreeSpinModelStrategy>(),
        &TypeOf<RespinModelStrategy>(),
        &TypeOf<RespinTotalWinningsModelStrategy>(),
        &TypeOf<NTierProgressiveModelStrategy>(),
        &TypeOf<NTierProgressiveWinModelStrategy>(),
        &TypeOf<GameCentricProgressiveJackpotModelStrategy>(),
        &TypeOf<GameCentricPossibleProgressiveWinModelStrategy>(),
        &TypeOf<GameCentricProgressiveWinnersModelStrategy>(),
        &TypeOf<PossibleGameCentricJackpotInfoModelStrategy>(),
        &TypeOf<ProgressiveModelStrategy>(),
        &TypeOf<NudgeModelStrategy>(),
        &TypeOf<SymbolTransferModelStrategy>(),
        &TypeOf<SkellimoorFeatureModelStrategy>(),
        &TypeOf<SymbolLocksModelStrategy>(),
        &TypeOf<SubsymbolSpinModelStrategy>(),
        &TypeOf<BoostSubsymbolSpinModelStrategy>(),
        &TypeOf<MultiplierSetModelStrategy>(),
        &TypeOf<PossibleMultiplierWinModelStrategy>(),
        &TypeOf<OlmendraMultiplierModelStrategy>(),
        &TypeOf<TotalWonSoFarModelStrategy>(),
        &TypeOf<PossibleWinLevelModelStrategy>(),
        &TypeOf<SymbolOrFreeSpinPickModelStrategy>(),
        &TypeOf<SymbolOrFreeSpinPickResponseModelStrategy>(),
        &TypeOf<MysteryChoiceModelStrategy>(),
        &TypeOf<SpinModelStrategy>(),
        &TypeOf<IndependentReelsSpinModelStrategy>(),
        &TypeOf<RecoveryReelsModelStrategy>(),
        &TypeOf<SpinMetaDataModelStrategy>(),
        &TypeOf<SymbolRemapsToWildModelStrategy>(),
        &TypeOf<TransformSymbolModelStrategy>(),
        &TypeOf<TransformSymbolSourceTargetPairModelStrategy>(),
        &TypeOf<TransformSymbolArrayModelStrategy>(),
        &TypeOf<TransformSymbolPerReelModelStrategy>(),
        &TypeOf<TransformSymbolRemapsModelStrategy>(),
        &TypeOf<TransformSymbolIndexRemapsModelStrategy>(),
        &TypeOf<SymbolWildMultiplierModelStrategy>(),
        &TypeOf<BackgroundNudgeModelStrategy>(),
        &TypeOf<OverlayModelStrategy>(),
        &TypeOf<ReelColumnLockModelStrategy>(),
        &TypeOf<RevealOutcomesModelStrategy>(),
        &TypeOf<SymbolMultiplierModelStrategy>(),
        &TypeOf<CurrentMultiplierModelStrategy>(),
        &TypeOf<MultipliersStruckModelStrategy>(),
        &TypeOf<SymbolValueModelStrategy>(),
        &TypeOf<QuorrixSymbolValueModelStrategy>(),
        &TypeOf<QuorrixEndGameSymbolValueModelStrategy>(),
        &TypeOf<QuorrixRespinsStateModelStrategy>(),
        &TypeOf<QuorrixSymbolLocksModelStrategy>(),
        &TypeOf<PaylineModelStrategy>(),
        &TypeOf<ZanbaraPaylineModelStrategy>(),
        &TypeOf<BoostedPaylinesModelStrategy>(),
        &TypeOf<WaysModelStrategy>(),
        &TypeOf<ZanbaraWaysModelStrategy>(),
        &TypeOf<ScatterPayModelStrategy>(),
        &TypeOf<ZanbaraScatterPayModelStrategy>(),
    });
}

} // namespace ZodaDerira2
