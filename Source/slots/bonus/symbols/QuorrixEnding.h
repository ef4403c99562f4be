#pragma once
// Strategies for the end of the feature in QuorrixBalls.h: they show the number of remaining spins, detect the end of
// the last spin, and then celebrate the win of each ball.
//
//     "End": {"Type": "EvaluateQuorrixEndStrategy"}
//     "wait End EvaluateEndState OnFinalSpin"                          changes the machine's state after the last spin
//
//     "Left": {"Type": "QuorrixRespinMessageStrategy", "Tags": {"MessageObject": "LeftText"}}
//     "call Left DecrementAmount", "wait Left ShowMessage"             "2 Spins Remaining"
//
//     "Pay": {"Type": "QuorrixAnimateEndingChoreographyStrategy", "Tags": {"EndingText": "Total"},
//             "MetaData": {"SymbolsToAnimate": ["BALL", "BALLMINOR"]}, "Strategies": {"OverlayControllerStrategy": "Over"}}
//     "wait Pay ShowEndingChoreography"                                each ball's clip runs "call Pay UpdateTotalText"
#include "slots/animation/AnimationControllerStrategy.h"
#include "slots/bonus/OverlayControllerStrategy.h"
#include "slots/controls/MessageStrategy.h"
#include "slots/symbols/SymbolAnimations.h"

namespace ZodaDerira2::Strategies {

class EvaluateQuorrixEndStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<EvaluateQuorrixEndStrategy>& type);

private:
    Routine EvaluateEndState(Words words); // the name of the event to send; later calls may omit it
    std::string _finalSpinEvent = "OnFinalSpin";
};
class TansoliEvaluateQuorrixEndStrategy final : public EvaluateQuorrixEndStrategy {
public:
    static void Describe(DescriptionOf<TansoliEvaluateQuorrixEndStrategy>& type);
};

class QuorrixRespinMessageStrategy final : public MessageStrategy {
public:
    static void Describe(DescriptionOf<QuorrixRespinMessageStrategy>& type);
    QuorrixRespinMessageStrategy() { MessageText = "Free Spins Remaining"; }
    void Created() override {
        On(CoreEvents::NETWORK_REQUEST_FAILED, &QuorrixRespinMessageStrategy::Handle_NETWORK_REQUEST_FAILED);
    }
    Routine Init() override { return AnimateRespinCount ? WaitAFrame() : MessageStrategy::Init(); }
    Routine ShowMessage() override;
    Routine HideMessage() override;

private:
    static Routine WaitAFrame() { co_await NextFrame(); }
    int32_t RemainingRespins() const { return Values().Get<int32_t>("RespinsRemaining"); }
    void UpdateMessage();
    void DecrementAmount();
    void Handle_NETWORK_REQUEST_FAILED();

    bool AnimateRespinCount = false; // if true, sends an event such as "RESPIN_COUNT2" instead of showing text
    bool _isRequestPending = false;  // the last spin was counted, but its request may still fail
};

class QuorrixAnimateEndingChoreographyStrategy final : public AnimateSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<QuorrixAnimateEndingChoreographyStrategy>& type);
    void Created() override;

private:
    Routine InitAnimators() { co_await NextFrame(); } // does nothing; called by sequences
    Routine ShowEndingChoreography();
    Routine AnimateReelSetSymbols();
    Routine AnimateOverlaySymbols();
    Routine PlayPayAnimation(Handle<SlotSymbolStrategy> symbol);
    // Returns the ball's look, or null if the symbol isn't a visible ball.
    SceneObject* FindBall(const SlotSymbolStrategy& symbol) const;

    void UpdateTotalText(); // adds the win of the next ball
    void ResetTotalText();
    void SetTotalText();

    Words SymbolsToAnimate;
    std::string SymbolPayGrandAnimationName = "Voskel_Ball_PayGrand",
                SymbolPayMajorAnimationName = "Voskel_Ball_PayMajor",
                SymbolPayMinorAnimationName = "Voskel_Ball_PayMinor",
                SymboPayPromptAnimationName = "Voskel_Ball_PayPrompt";
    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
    Handle<Strategies::OverlayControllerStrategy> OverlayControllerStrategy;
    Handle<SceneObject> EndingText;

    Handle<AnimationControllerStrategy> _animationController; // animates one ball after the other
    size_t _paidBalls = 0;
    int64_t _total = 0;
};

} // namespace ZodaDerira2::Strategies
