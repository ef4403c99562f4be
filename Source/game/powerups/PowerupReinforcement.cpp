#include "game/powerups/PowerupReinforcement.h"

#include "content/ProtoDescription.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/telemetry/BrackwenTelemetry.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoPowerupReinforcementConfig, Instance("powerup_reinforcement_config"),
           QZ_KEY(FeatureUnlockRequirement, "feature_requirement")
               .Required("Value for 'feature_unlock_requirement' must be defined.")
               .Validated(),
           QZ_KEY(CooldownTime, "cooldown_time"), QZ_KEY(ShouldCancel, "should_cancel"),
           QZ_KEY(ConsecutiveRollSkipsThreshold, "consecutive_roll_skips_threshold"))

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

void PowerupReinforcement::Describe(DescriptionOf<PowerupReinforcement>& type) {
    using Self = PowerupReinforcement;
    using Serialization::SerializedField;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("LastSeenTime", &Self::_lastSeenTime).Mark(SerializedField());
    type.Field("PopupCanceled", &Self::_popupCanceled).Mark(SerializedField());
    type.Field("ConsecutiveRollSkips", &Self::_consecutiveRollSkips).Mark(SerializedField());
    type.Field("SeenPopupCount", &Self::_seenPopupCount).Mark(SerializedField());
    type.Field("ReturnedToPowerupRollCount", &Self::_returnedToPowerupRollCount).Mark(SerializedField());
    type.Field("SkippedPowerupsRollCount", &Self::_skippedPowerupsRollCount).Mark(SerializedField());
    QZ_EACH(QZ_PROPERTY, ReadyToDisplay, NextDisplayTime, TimeRemaining)
}

Ref<ProtoPowerupReinforcementConfig> PowerupReinforcement::Config() const {
    return Sim()->ProtoResolver()->GetOrDefaultByID<ProtoPowerupReinforcementConfig>(
        HardCodedProtoIDs::PowerupReinforcementConfig);
}

SimTime PowerupReinforcement::NextDisplayTime() const {
    const auto config = Config();
    return config ? _lastSeenTime + config->CooldownTime : SimTime::MaxValue;
}

bool PowerupReinforcement::ReadyToDisplay() const {
    const auto config = Config();
    if (!config || _popupCanceled || TimeRemaining() >= SimTimeSpan()) return false;
    return !config->FeatureUnlockRequirement ||
           config->FeatureUnlockRequirement->CheckRequirements(New<MetaSimContext>(MetaSim()));
}

void PowerupReinforcement::SeenPowerupReinforcement(bool skippedPowerupsRoll) {
    ++_seenPopupCount;
    ++(skippedPowerupsRoll ? _skippedPowerupsRollCount : _returnedToPowerupRollCount);
    ResetTimer();
}

void PowerupReinforcement::IncrementConsecutiveRollSkipsCount() {
    if (_popupCanceled) return;
    ++_consecutiveRollSkips;
    const auto config = Config();
    _popupCanceled = config && config->ShouldCancel && _consecutiveRollSkips >= config->ConsecutiveRollSkipsThreshold;
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(SeenPowerupReinforcementCmd, "meta_sim_commands.seen_powerup_reinforcement", SkippedPowerupsRoll)
void SeenPowerupReinforcementCmd::Apply(MetaSimulation& sim) const {
    class PowerupReinforcement& reinforcement = *sim.PowerupReinforcement();
    reinforcement.SeenPowerupReinforcement(SkippedPowerupsRoll);
    BrackwenTelemetry::Emit(sim.TelemetryReceiver(), TelemetryType::PowerupRollReinforcement,
                            {{"seen_powerup_reinforcement_count", reinforcement.SeenPopupCount()},
                             {"returned_to_powerup_roll_count", reinforcement.ReturnedToPowerupRollCount()},
                             {"skipped_powerup_roll_count", reinforcement.SkippedPowerupsRollCount()}});
}

QZ_COMMAND(IncrementSkippedPowerupRollsCmd, "meta_sim_commands.increment_skipped_powerup_rolls")
void IncrementSkippedPowerupRollsCmd::Apply(MetaSimulation& sim) const {
    sim.PowerupReinforcement()->IncrementConsecutiveRollSkipsCount();
}

} // namespace Brackwen::Sim::Meta::Commands
