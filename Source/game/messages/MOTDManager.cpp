#include "game/messages/MOTDManager.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoMOTD, Instance("motd_config"), QZ_KEY(FeatureUnlockRequirement, "feature_requirement").Validated(),
           QZ_KEY(Messages, "messages").Resolved(), QZ_KEY(SuppressionIntervalHours, "suppression_interval_hours"),
           QZ_KEY(SurfaceIntervalHours, "surface_interval_hours"), QZ_KEY(Enabled, "enabled"))

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

void MOTDManager::Describe(DescriptionOf<MOTDManager>& type) {
    using Self = MOTDManager;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _messagesToHide, _seenMessages, _nextDisplayTime, _isSuppressed)
    QZ_EACH(QZ_PROPERTY, IsSuppressed, HasFullMessageToDisplay, IsEnabled, MeetsRequirements, IsTimeToShow,
            HasMiniMessagesToDisplay)
    type.Property("FullMOTDMessages", &Self::FullMessages);
    type.Property("MiniMOTDMessages", &Self::MiniMessages);
}

Ref<ProtoMOTD> MOTDManager::Config() const {
    return Sim()->ProtoResolver()->GetOrDefaultByID<ProtoMOTD>(HardCodedProtoIDs::MOTD);
}
bool MOTDManager::IsEnabled() const {
    const Ref<ProtoMOTD> config = Config();
    return config && config->Enabled;
}
bool MOTDManager::MeetsRequirements() const {
    const Ref<ProtoMOTD> config = Config();
    return config && (!config->FeatureUnlockRequirement ||
                      config->FeatureUnlockRequirement->CheckRequirements(New<MetaSimContext>(MetaSim())));
}
bool MOTDManager::IsTimeToShow() const { return Sim()->Now().ToDateTime() >= _nextDisplayTime; }

std::vector<MOTDManager::Message> MOTDManager::MessagesToDisplay(bool isMini) const {
    std::vector<Message> messages;
    const Ref<ProtoMOTD> config = Config();
    if (!config) return messages;
    const DateTime now = Sim()->Now().ToDateTime();
    for (const Message& message : config->Messages) {
        if (!message || message->IsMiniBanner != isMini) continue;
        const int32_t* views = _seenMessages.Find(message);
        const DateTime* hiddenSince = _messagesToHide.Find(message);
        const bool isOutsideDates = message->StartDate >= now || message->EndDate <= now;
        const bool isHidden = hiddenSince && now <= *hiddenSince + TimeSpan::FromDays(1);
        if (!isOutsideDates && !isHidden && (!views || *views < message->MaxNumViews)) messages.push_back(message);
    }
    return messages;
}

void MOTDManager::UpdateSuppressionTime() {
    const Ref<ProtoMOTD> config = Config();
    if (!config) return;
    const int32_t hours = _isSuppressed ? config->SuppressionIntervalHours : config->SurfaceIntervalHours;
    _nextDisplayTime = Sim()->Now().ToDateTime() + TimeSpan::FromHours(hours);
}

void MOTDManager::ToggleSuppression() {
    _isSuppressed = !_isSuppressed;
    UpdateSuppressionTime();
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(MOTDMessageSeenCmd, "meta_sim_commands.motd_seen_message", MessageProto)
void MOTDMessageSeenCmd::Apply(MetaSimulation& sim) const {
    if (MessageProto) sim.MOTDManager()->MessageSeen(MessageProto); // null if the content has no such message
}

QZ_COMMAND(MOTDSuppressionStatusChangedCmd, "meta_sim_commands.motd_suppression_changed", UpdateOnly)
void MOTDSuppressionStatusChangedCmd::Apply(MetaSimulation& sim) const { sim.MOTDManager()->ToggleSuppression(); }

QZ_COMMAND(MOTDUpdateSuppressionTimeCmd, "meta_sim_commands.motd_update_supression_time")
void MOTDUpdateSuppressionTimeCmd::Apply(MetaSimulation& sim) const { sim.MOTDManager()->UpdateSuppressionTime(); }

} // namespace Brackwen::Sim::Meta::Commands
