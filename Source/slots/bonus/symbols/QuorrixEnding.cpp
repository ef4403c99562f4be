#include "slots/bonus/symbols/QuorrixEnding.h"

#include "core/localization/Translated.h"
#include "slots/model/SymbolValueModels.h"
#include "slots/scene/NumberTexts.h"

namespace ZodaDerira2::Strategies {

using namespace ModelStrategies;

QZ_STRATEGY(EvaluateQuorrixEndStrategy, AViewStrategy, (), (EvaluateEndState))
QZ_STRATEGY(TansoliEvaluateQuorrixEndStrategy, EvaluateQuorrixEndStrategy, (), ())
QZ_STRATEGY(QuorrixRespinMessageStrategy, MessageStrategy, (AnimateRespinCount), (UpdateMessage, DecrementAmount))
QZ_STRATEGY(QuorrixAnimateEndingChoreographyStrategy, AnimateSymbolSubStrategy,
            (SymbolsToAnimate, SymbolPayGrandAnimationName, SymbolPayMajorAnimationName, SymbolPayMinorAnimationName,
             SymboPayPromptAnimationName, ReelSetStrategy, OverlayControllerStrategy, EndingText),
            (InitAnimators, ShowEndingChoreography, AnimateReelSetSymbols, AnimateOverlaySymbols, UpdateTotalText,
             ResetTotalText, SetTotalText),
            "AnimationName", "AudioName")

Routine EvaluateQuorrixEndStrategy::EvaluateEndState(Words words) {
    _finalSpinEvent = Word(words, 0, _finalSpinEvent);
    const auto balls = Model<QuorrixSymbolValueModelStrategy>();
    const auto end = Model<QuorrixEndGameSymbolValueModelStrategy>();
    if (balls && end && !balls->Balls.empty() && !end->OnEndWin.empty())
        DispatchEvent(CoreEvents::CHANGE_STATE, _finalSpinEvent);
    co_await NextFrame();
}

void QuorrixRespinMessageStrategy::UpdateMessage() {
    if (AnimateRespinCount) return;
    const int32_t count = RemainingRespins();
    MessageText = count > 1    ? Translated("{0} Spins Remaining", count)
                  : count == 1 ? Translated("1 Spin Remaining")
                               : Translated("Last Spin");
}

void QuorrixRespinMessageStrategy::DecrementAmount() {
    Values().Set("RespinsRemaining", RemainingRespins() - 1);
    _isRequestPending = true;
    UpdateMessage();
}

// Adds the failed spin to the remaining spins again, because the player can press the spin button again.
void QuorrixRespinMessageStrategy::Handle_NETWORK_REQUEST_FAILED() {
    if (!std::exchange(_isRequestPending, false)) return;
    Values().Set("RespinsRemaining", RemainingRespins() + 1);
    UpdateMessage();
    StartRoutine(ShowMessage());
}

Routine QuorrixRespinMessageStrategy::HideMessage() {
    _isRequestPending = false;
    return AnimateRespinCount ? WaitAFrame() : MessageStrategy::HideMessage();
}

Routine QuorrixRespinMessageStrategy::ShowMessage() {
    if (!AnimateRespinCount) return MessageStrategy::ShowMessage();
    DispatchEvent("RESPIN_COUNT" + std::to_string(RemainingRespins()));
    return WaitAFrame();
}

void QuorrixAnimateEndingChoreographyStrategy::Created() {
    _animationController = &Owner().Add<AnimationControllerStrategy>();
}

SceneObject* QuorrixAnimateEndingChoreographyStrategy::FindBall(const SlotSymbolStrategy& symbol) const {
    SceneObject* look = symbol.RowIndex >= 0 ? symbol.ShownObject() : nullptr;
    const bool isBall = std::ranges::find(SymbolsToAnimate, symbol.CurrentSymbolName) != SymbolsToAnimate.end();
    return look && isBall && look->IsActive() ? look : nullptr;
}

Routine QuorrixAnimateEndingChoreographyStrategy::PlayPayAnimation(Handle<SlotSymbolStrategy> symbol) {
    SceneObject* look = symbol ? FindBall(*symbol) : nullptr;
    if (!look) co_return;
    const std::string& name = symbol->CurrentSymbolName;
    _animationController->AnimationObjectList = {look};
    co_await _animationController->PlayGroup({name == "BALLGRAND"   ? SymbolPayGrandAnimationName
                                              : name == "BALLMAJOR" ? SymbolPayMajorAnimationName
                                              : name == "BALLMINOR" ? SymbolPayMinorAnimationName
                                                                    : SymboPayPromptAnimationName});
}

Routine QuorrixAnimateEndingChoreographyStrategy::AnimateReelSetSymbols() {
    const auto reels = ReelSetStrategy ? ReelSetStrategy->SlotReelStrategies : std::vector<Handle<SlotReelStrategy>>();
    const std::vector<int32_t> order = ReelSetStrategy ? ReelSetStrategy->StopSpinReelOrder : std::vector<int32_t>();
    for (const int32_t reel : order)
        if (reel >= 0 && reel < std::ssize(reels))
            for (const auto& symbol : std::vector(reels[static_cast<size_t>(reel)]->SlotSymbolStrategies))
                co_await PlayPayAnimation(symbol);
}

Routine QuorrixAnimateEndingChoreographyStrategy::AnimateOverlaySymbols() {
    if (!OverlayControllerStrategy) co_return;
    for (const auto& symbol : std::vector(OverlayControllerStrategy->OverlaySymbolStrategies))
        co_await PlayPayAnimation(symbol);
}

Routine QuorrixAnimateEndingChoreographyStrategy::ShowEndingChoreography() {
    ResetTotalText();
    if (!OverlayControllerStrategy) {
        co_await AnimateReelSetSymbols();
        co_await NextFrame();
        co_return;
    }
    // Only the balls of the overlay pay. The balls on the reels below them become inactive.
    if (ReelSetStrategy)
        for (const auto& reel : ReelSetStrategy->SlotReelStrategies)
            for (const auto& symbol : reel->SlotSymbolStrategies)
                if (const SceneObject* look = FindBall(*symbol))
                    if (auto* animator = look->Get<Animator>()) animator->SetTrigger("Inactive");
    co_await AnimateOverlaySymbols();
}

void QuorrixAnimateEndingChoreographyStrategy::UpdateTotalText() {
    const auto end = Model<QuorrixEndGameSymbolValueModelStrategy>();
    if (end && !end->OnEndWin.empty() && _paidBalls < end->Balls.size()) {
        const QuorrixSymbolValues& ball = end->Balls[_paidBalls];
        if (ball.PotentialBonusValue.size() > 1) _total += ball.PotentialBonusValue[1];
        if (ball.PotentialBonusValue.empty() && !ball.PotentialChips.empty()) _total += ball.PotentialChips[0];
    }
    SetTotalText();
    ++_paidBalls;
}

void QuorrixAnimateEndingChoreographyStrategy::ResetTotalText() {
    _paidBalls = 0;
    _total = 0;
}

void QuorrixAnimateEndingChoreographyStrategy::SetTotalText() {
    auto* const text = EndingText ? EndingText->Get<Label>() : nullptr;
    if (text) text->_text = FormatNumber(_total);
}

} // namespace ZodaDerira2::Strategies
