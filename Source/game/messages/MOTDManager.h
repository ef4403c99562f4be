#pragma once
// The announcements of the day: which of them the player sees on entering the lobby, and how often.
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
    int32_t SuppressionIntervalHours = 24; // between displays, for players who want fewer messages
    int32_t SurfaceIntervalHours = 1;      // between displays, for everyone else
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
    bool IsSuppressed() const noexcept { return _isSuppressed; } // the player wants fewer messages
    bool IsNewMessage(const Message& message) const { return !_seenMessages.Contains(message); }
    bool HasFullMessageToDisplay() const {
        return IsEnabled() && MeetsRequirements() && IsTimeToShow() && !FullMessages().empty();
    }
    bool HasMiniMessagesToDisplay() const { return !MiniMessages().empty(); }
    std::vector<Message> FullMessages() const { return Current(false); }
    std::vector<Message> MiniMessages() const { return Current(true); } // small banners, shown at any time

    void MessageSeen(const Message& message) { ++_seenMessages[message]; }
    void UpdateSuppressionTime(); // starts the wait until the messages are shown again
    void ToggleSuppression();

private:
    Ref<ProtoMOTD> Config() const; // null without content
    std::vector<Message> Current(bool isMini) const;

    Dictionary<Message, DateTime> _messagesToHide; // hidden for a day from that time on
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

    bool UpdateOnly = false; // sent, but has no effect
};
class MOTDUpdateSuppressionTimeCmd final : public MetaCommand { // the player has closed the messages
public:
    static void Describe(DescriptionOf<MOTDUpdateSuppressionTimeCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
