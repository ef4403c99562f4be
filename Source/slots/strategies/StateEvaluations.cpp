#include "slots/strategies/StateEvaluations.h"

#include "slots/model/SymbolModels.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AStateEvaluation, AViewStrategy, (), (Evaluate, CleanUp, EvaluateInternal))
QZ_STRATEGY(FreeSpinStateEvaluation, AStateEvaluation, (), ())
QZ_STRATEGY(AutoSpinStateEvaluation, AStateEvaluation, (), ())
QZ_STRATEGY(PossibleColumnLockStateEvaluation, AStateEvaluation, (), ())
QZ_STRATEGY(RevealOutcomeStateEvaluation, AStateEvaluation, (), ())
QZ_STRATEGY(OverlayStateEvaluation, RevealOutcomeStateEvaluation, (), (CheckState))

void AStateEvaluation::ReadWords(const Words& words) {
    StateTo = Word(words, 0, StateTo);
    TriggerObject = Word(words, 1, TriggerObject);
}

Routine AStateEvaluation::ChangeStateIf(bool isTrue) {
    if (isTrue) DispatchEvent(CoreEvents::CHANGE_STATE, StateTo);
    co_await NextFrame();
}

Routine AStateEvaluation::Evaluate(Words words) {
    ReadWords(words);
    co_await ChangeStateIf(EvaluateInternal());
}

bool PossibleColumnLockStateEvaluation::EvaluateInternal() {
    const auto model = Model<ReelColumnLockModelStrategy>();
    return model && std::ranges::any_of(model->PossibleColumnLocks, [](const auto& locks) { return !locks.empty(); });
}

void RevealOutcomeStateEvaluation::ReadWords(const Words& words) {
    StateTo = Word(words, 0, StateTo);
    AuxObject = Word(words, 1, AuxObject);
}

bool RevealOutcomeStateEvaluation::EvaluateInternal() {
    if (AuxObject.empty()) {
        QzLogger::LogError("Slots", "BaseStateEvaluation Evaluate Requires Aux name to operate");
        return false;
    }
    const Words names = RevealOutcomesModelStrategy::FirstOutcomeOf(Game()).Aux;
    return std::ranges::find(names, AuxObject) != names.end();
}

std::optional<size_t> OverlayStateEvaluation::CountOverlays() const {
    const auto model = Model<OverlayModelStrategy>();
    if (model && AuxObject == "ExpandingSymbolOverlay") return model->processedOverlay.ExpandingSymbolOverlay.size();
    if (model && AuxObject == "StickySymbolOverlay") return model->processedOverlay.StickySymbolOverlay.size();
    return std::nullopt;
}

Routine OverlayStateEvaluation::CheckState(Words words) {
    ReadWords(words);
    co_await ChangeStateIf(CountOverlays().has_value());
}

} // namespace ZodaDerira2::Strategies
