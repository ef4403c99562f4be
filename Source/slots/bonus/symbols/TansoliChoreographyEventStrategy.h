#pragma once
// Shows a logo before a machine continues with a different bet, then sends an event for the tier of that bet, such as
// "BetTier03". The bet control and the spin button are locked in the meantime.
//
//     "Intro": {"Type": "TansoliChoreographyEventStrategy", "Tags": {"IntroObject": "Logo"},
//               "Strategies": {"UIBetsicleAdapterStrategy": "Bet", "SpinButtonStrategy": "Button"}}
//     "Scenes": {"Type": "DA2ChoreographyEventHandlerStrategy", "Strategies": {"ChoreographyEventStrategies": ["Intro"]},
//                "MetaData": {"EventToStrategyMapping": ["BonusBet:TansoliChoreographyEventStrategy"]}}
//
// The data of the event "BonusBet" is the new bet as an int64_t.
#include "slots/animation/Choreography.h"
#include "slots/controls/bets/UIBetsicleAdapterStrategy.h"
#include "slots/controls/spin/SpinButtonStrategy.h"

namespace ZodaDerira2::Strategies {

class TansoliChoreographyEventStrategy final : public AGE2ChoreographyEventStrategy {
public:
    static void Describe(DescriptionOf<TansoliChoreographyEventStrategy>& type);
    void ExecuteChoreography(const Value& data) override { StartRoutine(ExecuteChoreographyWait(data)); }
    Routine ExecuteChoreographyWait(Value data) override;
    void Destroyed() override { ShowIntro(false); } // the stage may end while the logo is visible

private:
    void Lock();
    void Unlock();
    void ShowIntro(bool isShown);
    std::string TierEvent() const;

    Handle<Strategies::UIBetsicleAdapterStrategy> UIBetsicleAdapterStrategy;
    Handle<Strategies::SpinButtonStrategy> SpinButtonStrategy;
    Handle<SceneObject> IntroObject;
    float IntroDelay = 0.25f, ExitDelay = 4.9f; // seconds before the logo appears, and seconds until it disappears
    int32_t MaxBetTier = 13;
    std::string IntroSoundName = "QuorrixLogo_WithoutVO";
    int64_t _bet = 0;
    bool _isIntroShown = false;
};

} // namespace ZodaDerira2::Strategies
