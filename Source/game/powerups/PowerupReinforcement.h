#pragma once
// Reminds players to roll powerups if they start a round without a roll. The reminder appears at most once per
// cooldown, and stops if the player keeps skipping the roll.
//
//     "powerup_reinforcement_config": {"feature_requirement": {"exp": "Sim.Player.Level >= 5"}, "cooldown_time": "1d",
//                                      "should_cancel": true, "consecutive_roll_skips_threshold": 3}
//
//     if (sim->PowerupReinforcement()->ReadyToDisplay()) …
#include "game/MetaSimContext.h"
#include "game/MetaSimObject.h"
#include "game/ProtoRequirement.h"
#include "game/commands/SimCommand.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Proto {

class ProtoPowerupReinforcementConfig final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPowerupReinforcementConfig>& type);

    Ref<ProtoRequirement<MetaSimContext>> FeatureUnlockRequirement;
    TimeSpan CooldownTime = TimeSpan::FromHours(24);
    bool ShouldCancel = false; // whether reminders stop after ConsecutiveRollSkipsThreshold rounds without a roll
    int32_t ConsecutiveRollSkipsThreshold = 0;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class PowerupReinforcement final : public MetaSimObject {
public:
    static void Describe(DescriptionOf<PowerupReinforcement>& type);

    SimTime NextDisplayTime() const;
    SimTimeSpan TimeRemaining() const { return NextDisplayTime() - Sim()->Now(); }
    bool ReadyToDisplay() const;

    void SeenPowerupReinforcement(bool skippedPowerupsRoll); // false if the player went back to the roll
    void ResetTimer() { _lastSeenTime = Sim()->Now(); }
    void IncrementConsecutiveRollSkipsCount();
    void ResetConsecutiveRollSkipsCount() { _consecutiveRollSkips = 0; }

    bool PopupCanceled() const noexcept { return _popupCanceled; }
    int32_t ConsecutiveRollSkips() const noexcept { return _consecutiveRollSkips; }
    int32_t SeenPopupCount() const noexcept { return _seenPopupCount; }
    int32_t ReturnedToPowerupRollCount() const noexcept { return _returnedToPowerupRollCount; }
    int32_t SkippedPowerupsRollCount() const noexcept { return _skippedPowerupsRollCount; }

private:
    Ref<ProtoPowerupReinforcementConfig> Config() const; // if null, the reminder is never shown

    SimTime _lastSeenTime;
    bool _popupCanceled = false;
    int32_t _consecutiveRollSkips = 0;
    int32_t _seenPopupCount = 0, _returnedToPowerupRollCount = 0, _skippedPowerupsRollCount = 0;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

// Sent when the player closes the reminder.
class SeenPowerupReinforcementCmd final : public MetaCommand {
public:
    explicit SeenPowerupReinforcementCmd(bool skippedPowerupsRoll = false) : SkippedPowerupsRoll(skippedPowerupsRoll) {}
    static void Describe(DescriptionOf<SeenPowerupReinforcementCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    bool SkippedPowerupsRoll;
};

// Sent when the player starts a round without a roll and no reminder is due.
class IncrementSkippedPowerupRollsCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<IncrementSkippedPowerupRollsCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
