#pragma once
// The player's progress on the reward bars of live events (ProtoBattlePass.h).
//
//     sim->BattlePassManager()->GetIndex(event)                      // the index of the next reward
#include "game/MetaSimObject.h"
#include "game/commands/SimCommand.h"

namespace Brackwen::Sim::Proto {
class ProtoBattlePassEntry;
class ProtoScheduledEvent;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class BattlePassManager final : public MetaSimObject {
public:
    using Event = ProtoRef<ProtoScheduledEvent>;

    static void Describe(DescriptionOf<BattlePassManager>& type);

    int32_t GetIndex(const Event& event) const;
    void SetIndex(const Event& event, int32_t newIndex) { _battlePassIndex[event] = newIndex; }
    Ref<ProtoBattlePassEntry> NextEntry(const Event& event) const; // null if the event has no reward bar
    bool IsFull(const Event& event) const;                         // whether the player can claim the next reward

protected:
    void Listen(SimSubscriber& events) override;

private:
    // Used by expressions in the content.
    int32_t IndexOf(const Ref<ProtoScheduledEvent>& event) const { return GetIndex(event); }
    bool IsBarFull(const Ref<ProtoScheduledEvent>& event) const { return IsFull(event); }

    Dictionary<Event, int32_t> _battlePassIndex;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class AwardBattlePassEntryCmd final : public MetaCommand {
public:
    explicit AwardBattlePassEntryCmd(ProtoRef<ProtoScheduledEvent> event = {})
        : ScheduledEventProto(std::move(event)) {}
    static void Describe(DescriptionOf<AwardBattlePassEntryCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void PreExecute(MetaSimulation& sim) const override;
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoScheduledEvent> ScheduledEventProto;
};

// Sets the index without granting rewards. For testing only.
class SetBattlePassIndexCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SetBattlePassIndexCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoScheduledEvent> ScheduledEventProto;
    int32_t NewIndex = 0;
};

} // namespace Brackwen::Sim::Meta::Commands
