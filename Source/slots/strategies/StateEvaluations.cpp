#include "slots/strategies/StateEvaluations.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AStateEvaluation, AViewStrategy, (), (Evaluate, CleanUp))
QZ_STRATEGY(FreeSpinStateEvaluation, AStateEvaluation, (), ())
QZ_STRATEGY(AutoSpinStateEvaluation, AStateEvaluation, (), ())

void AStateEvaluation::TakeWords(const Words& words) {
    StateTo = Word(words, 0, StateTo);
    TriggerObject = Word(words, 1, TriggerObject);
}

Routine AStateEvaluation::Evaluate(Words words) {
    TakeWords(words);
    if (IsTrue()) DispatchEvent(CoreEvents::CHANGE_STATE, StateTo);
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
