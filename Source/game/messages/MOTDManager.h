#pragma once
// Messages of the day (MOTD). Decides which announcements players see when they enter the lobby, and how often.
//
//     "motd_config": {"messages": ["motd_messages.sale"], "surface_interval_hours": 4,
//                     "feature_requirement": {"exp": "Sim.Player.Level >= 5"}}
//
//     if (sim->MOTDManager()->HasFullMessageToDisplay()) Show(sim->MOTDManager()->FullMessages());
//     dispatcher.Dispatch(New<MOTDMessageSeenCmd>(message));
#include "game/MetaSimContext.h"
#include "game/MetaSimObject.h"
#include "game/ProtoRequirement.h"
#include "game/commands/SimCommand.h"
#include "game/messages/MessageOfTheDay.h"

namespace Brackwen::Sim::Proto {

class ProtoMOTD final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoMOTD>& type);

    Ref<ProtoRequirement<MetaSimContext>> FeatureUnlockRequirement; // may be null
    Array<ProtoRef<ProtoMOTDMessage>> Messages;
    int32_t SuppressionIntervalHours = 24; // interval between displays for players who want fewer messages
    int32_t SurfaceIntervalHours = 1;      // interval between displays for all other players
    bool Enabled = true;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class MOTDManager final : public MetaSimObject {
public:
    using Message = ProtoRef<ProtoMOTDMessage>;

    static void Describe(DescriptionOf<MOTDManager>& type);

    bool IsEnabled() const;
    bool MeetsRequirements() const;
    bool IsTimeToShow() const;
    bool IsSuppressed() const noexcept { return _isSuppressed; } // whether the player wants fewer messages
    bool IsNewMessage(const Message& message) const { return !_seenMessages.Contains(message); }
    bool HasFullMessageToDisplay() const {
        return IsEnabled() && MeetsRequirements() && IsTimeToShow() && !FullMessages().empty();
    }
    bool HasMiniMessagesToDisplay() const { return !MiniMessages().empty(); }
    std::vector<Message> FullMessages() const { return MessagesToDisplay(false); }
    std::vector<Message> MiniMessages() const { return MessagesToDisplay(true); } // small banners, shown at any time

    void MessageSeen(const Message& message) { ++_seenMessages[message]; }
    void UpdateSuppressionTime(); // restarts the interval until messages are shown again
    void ToggleSuppression();

private:
    Ref<ProtoMOTD> Config() const; // null if the content has no "motd_config"
    std::vector<Message> MessagesToDisplay(bool isMini) const;

    Dictionary<Message, DateTime> _messagesToHide; // messages hidden for a day from that time; currently unused
    Dictionary<Message, int32_t> _seenMessages;
    DateTime _nextDisplayTime;
    bool _isSuppressed = false;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class MOTDMessageSeenCmd final : public MetaCommand {
public:
    explicit MOTDMessageSeenCmd(ProtoRef<ProtoMOTDMessage> message = {}) : MessageProto(std::move(message)) {}
    static void Describe(DescriptionOf<MOTDMessageSeenCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoMOTDMessage> MessageProto;
};
class MOTDSuppressionStatusChangedCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<MOTDSuppressionStatusChangedCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    bool UpdateOnly = false; // part of the command's format, but has no effect
};
class MOTDUpdateSuppressionTimeCmd final : public MetaCommand { // sent when the player closes the messages
public:
    static void Describe(DescriptionOf<MOTDUpdateSuppressionTimeCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
