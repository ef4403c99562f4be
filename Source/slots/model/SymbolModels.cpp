#include "slots/model/SymbolModels.h"

#include "runtime/text/Strings.h"
#include "slots/game/SlotGame.h"
#include "slots/model/SpinModels.h"

namespace ZodaDerira2::ModelStrategies {

QZ_REPLY(SymbolRemapsToWildModelStrategy, AModelStrategy, SymbolIDAsWild, CurrentSymbolsAsWild)
QZ_REPLY(TransformSymbolModelStrategy, AModelStrategy, TransformSymbolTargetIndex, TransformSymbolTargetSymbolIndex,
         processedTransformTargetSymoblIndex)
QZ_REPLY(TransformSymbolSourceTargetPairModelStrategy, TransformSymbolModelStrategy, TransformSymbolRemaps)
QZ_REPLY(TransformSymbolArrayModelStrategy, AModelStrategy, TransformSymbolTargetIndex,
         TransformSymbolTargetSymbolIndex, processedTransformTargetSymoblIndex)
QZ_REPLY(TransformSymbolPerReelModelStrategy, AModelStrategy, PerColumnTransform)
QZ_REPLY(TransformSymbolRemapsModelStrategy, AModelStrategy, TransformSymbolRemaps)
QZ_REPLY(TransformSymbolIndexRemapsModelStrategy, AModelStrategy, TransformSymbolIndexRemaps)
QZ_REPLY(SymbolWildMultiplierModelStrategy, AModelStrategy, WildMultipliersAtIndexPosition)
QZ_REPLY(BackgroundNudgeModelStrategy, AModelStrategy, ReelsBySymbolIndexAbove, ReelsBySymbolIndexBelow)
QZ_RECORD(ReelMultiplier, reel, mulitplier)
QZ_RECORD(ReelLock, reel, lockRows)
QZ_RECORD(ProcessedOverlayState, ExpandingSymbolOverlay, StickySymbolOverlay, ExpandingSymbolReelsEnabled,
          StickySymbolReelsEnabled)
QZ_REPLY_AND(OverlayModelStrategy, AModelStrategy,
             (PerReelPossibleCoinLocksPossibleMultiplier, CenterReelHorseLockRows), (processedOverlay))
void ReelColumnLockModelStrategy::Describe(DescriptionOf<ReelColumnLockModelStrategy>& type) {
    using Self = ReelColumnLockModelStrategy;
    type.Base<AModelStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, PossibleColumnLocks)
    type.Method("GetOverlayReels", &Self::GetOverlayReels);
    type.Method("GetOverlayReelIndexMultiplier", &Self::GetOverlayReelIndexMultiplier);
}
QZ_RECORD(RevealOutcome, PerReelRowIndicesForOverlay, PossibleMultiplier, Aux)
QZ_REPLY(RevealOutcomesModelStrategy, AModelStrategy, PossibleWildFeature)
QZ_RECORD(SingleMultiplierModelStrategy, ReelIndex, RowIndex, Multiplier)
QZ_REPLY_AND(SymbolMultiplierModelStrategy, AModelStrategy, (PossibleMultipliers), (processedMultipliers))
QZ_REPLY(CurrentMultiplierModelStrategy, AModelStrategy, CurrentMultiplier)
QZ_REPLY(MultipliersStruckModelStrategy, AModelStrategy, MultipliersStruck)

void SymbolRemapsToWildModelStrategy::ProcessData() {
    if (!SymbolIDAsWild && CurrentSymbolsAsWild.empty()) return;
    const auto names = Game().Models.Get<SpinMetaDataModelStrategy>();
    const Words symbols = names ? names->SymbolsAtIndexPosition : Words();
    const auto wild = std::ranges::find_if(symbols, [](const auto& name) { return EqualsIgnoringCase(name, "wild"); });

    using Remaps = Dictionary<int32_t, int32_t>;
    const Value* stored = Game().Values.Find("SymbolRemaps"); // a script may have replaced the dictionary with a table
    Remaps remaps = stored && stored->Is<Remaps>() ? stored->As<Remaps>() : Remaps();
    if (wild != symbols.end()) {
        const auto wildIndex = static_cast<int32_t>(wild - symbols.begin());
        if (SymbolIDAsWild) remaps[*SymbolIDAsWild] = wildIndex;
        for (const int32_t symbol : CurrentSymbolsAsWild) remaps[symbol] = wildIndex;
    }
    Game().Values.Set("SymbolRemaps", remaps);
}

template<class M> static void ChooseTarget(M& model) {
    auto& target = model.processedTransformTargetSymoblIndex;
    if (model.TransformSymbolTargetSymbolIndex) target = model.TransformSymbolTargetSymbolIndex;
    if (model.TransformSymbolTargetIndex) target = model.TransformSymbolTargetIndex;
}
void TransformSymbolModelStrategy::ProcessData() { ChooseTarget(*this); }
void TransformSymbolArrayModelStrategy::ProcessData() { ChooseTarget(*this); }
void TransformSymbolSourceTargetPairModelStrategy::ProcessData() {
    TransformSymbolModelStrategy::ProcessData();
    if (TransformSymbolRemaps.size() > 1) processedTransformTargetSymoblIndex = TransformSymbolRemaps.back();
}

void OverlayModelStrategy::ProcessData() {
    processedOverlay = {};
    int32_t reel = 0;
    for (const NumberRows& locks : PerReelPossibleCoinLocksPossibleMultiplier) {
        if (!locks.empty()) {
            processedOverlay.ExpandingSymbolOverlay.push_back({reel, locks[0].empty() ? 1 : locks[0][0]});
            processedOverlay.ExpandingSymbolReelsEnabled.SetBit(reel);
        }
        ++reel;
    }
    if (!CenterReelHorseLockRows.empty()) {
        processedOverlay.StickySymbolOverlay.push_back({ProcessedOverlayState::CENTER_REEL, CenterReelHorseLockRows});
        processedOverlay.StickySymbolReelsEnabled.SetBit(ProcessedOverlayState::CENTER_REEL);
    }
}

bool ReelColumnLockModelStrategy::IsLocked(int32_t reelIndex) const {
    const auto reel = static_cast<size_t>(reelIndex);
    return reel < PossibleColumnLocks.size() && !PossibleColumnLocks[reel].empty();
}
Numbers ReelColumnLockModelStrategy::GetOverlayReels(const std::optional<Numbers>& range) const {
    Numbers reels;
    for (int32_t reel = 0; reel < std::ssize(PossibleColumnLocks); ++reel)
        if (IsLocked(reel) && (!range || std::ranges::find(*range, reel) != range->end())) reels.push_back(reel);
    return reels;
}
int32_t ReelColumnLockModelStrategy::GetOverlayReelIndexMultiplier(int32_t reelIndex, int32_t multiplierIndex) const {
    const auto reel = static_cast<size_t>(reelIndex), index = static_cast<size_t>(multiplierIndex);
    const bool isThere = reel < PossibleColumnLocks.size() && index < PossibleColumnLocks[reel].size();
    return isThere ? PossibleColumnLocks[reel][index] : 0;
}

RevealOutcome RevealOutcomesModelStrategy::FirstOutcomeOf(const SlotGame& game) {
    const auto model = game.Models.Get<RevealOutcomesModelStrategy>();
    return model && !model->PossibleWildFeature.empty() ? model->PossibleWildFeature[0] : RevealOutcome();
}
void RevealOutcomesModelStrategy::ProcessData() {
    if (!PossibleWildFeature.empty() && !PossibleWildFeature[0].PossibleMultiplier.empty())
        Game().Values.Set("ReavealOutcomePossibleMultiplier",
                          static_cast<float>(PossibleWildFeature[0].PossibleMultiplier[0]));
}

void SymbolMultiplierModelStrategy::ProcessData() {
    processedMultipliers.clear();
    for (const NumberRows& group : PossibleMultipliers)
        for (const Numbers& entry : group) {
            SingleMultiplierModelStrategy& multiplier = processedMultipliers.emplace_back();
            if (entry.size() > 2) multiplier = {.ReelIndex = entry[1], .RowIndex = entry[2], .Multiplier = entry[0]};
        }
}

void CurrentMultiplierModelStrategy::ProcessData() {
    if (CurrentMultiplier) Game().Values.Set("WinMultiplier", *CurrentMultiplier);
}
void MultipliersStruckModelStrategy::ProcessData() {
    if (MultipliersStruck.empty() || MultipliersStruck[0] <= 0) return;
    const auto before = Game().Values.Get<int32_t>("WinMultiplier");
    Game().Values.Set("WinMultiplier", MultipliersStruck[0] + (before == 0 ? 1 : before));
}

} // namespace ZodaDerira2::ModelStrategies
