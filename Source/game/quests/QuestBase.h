#pragma once
// A quest as the player has it: how far he got, and whether its reward waits for him.
//
//     for (const QuestData& entry : sim->QuestManager()->ActiveQuests())
//         if (entry.IsActive(sim)) Show(entry.Quest->FriendlyName(), entry.Quest->Progress(), entry.Quest->Goal());
//
// A QuestLine.h begins it. What it is to do says the content: ProtoQuest.h. There are three sorts: QuestEventBased,
// QuestFulfillment and AdventureQuest.
#include "game/MetaSimObject.h"
#include "game/quests/ProtoQuest.h"

namespace Brackwen::Sim::Meta {
class ScheduledEvent;
}

namespace Brackwen::Sim::Quests {

// What its line gives a quest when it begins.
struct QuestPlace {
    ProtoRef<ProtoZidorRoom> Room; // for a quest with a variable one
    int32_t Slot = 0;              // its number among those that began with it
    FixedPointNumber Difficulty;
    int32_t SameCasinoCount = 0; // of those that got the same room, with this one
};

class QuestBase : public MetaSimObject {
public:
    QuestBase() = default; // to be loaded
    explicit QuestBase(const Ref<ProtoQuest>& proto, const QuestPlace& place = {});
    static void Describe(DescriptionOf<QuestBase>& type);

    Ref<ProtoQuest> Proto() const { return Current(_protoRef); } // empty after a patch took it away
    bool IsOf(const ProtoRef<ProtoQuest>& proto) const noexcept { return _protoRef == proto; }
    int32_t ProtoID() const noexcept { return _protoRef.ProtoID(); }
    Ref<QuestContext> Context() const;
    std::string FriendlyName() const;
    std::string FriendlyTitle() const;
    std::string FriendlyDescription() const;
    std::string ToString() const override;

    Ref<LootTable<QuestContext>> Rewards() const; // its own or those of its list; empty if there are none
    Ref<ProtoZidorRoom> ZidorRoom() const;        // that it got; may be empty
    bool HasLostRoom() const { return _zidorRoom.HasValue() && !Casino(); } // it is no longer in any casino
    Ref<ProtoAdventurePoint> Casino() const;                                // where that room is
    std::string CasinoName() const;                                         // as players read it, for sentences
    // What its content says that it is about. All may be empty.
    Array<ProtoRef<ProtoZidorRoom>> QuestZidorRooms() const;
    Ref<ProtoZidorRoom> QuestZidorRoom() const;
    Ref<ProtoAdventurePoint> QuestAdventurePoint() const;
    int32_t Slot() const noexcept { return _slot; }
    FixedPointNumber Difficulty() const noexcept { return _difficulty; }
    int32_t SameCasinoCount() const noexcept { return _sameCasinoCount; }
    Ref<ScheduledEvent> QuestEvent() const; // of a quest that belongs to one

    virtual int32_t Progress() const = 0;
    virtual int32_t Goal() const = 0;
    virtual bool ReadyToCollect() const { return Progress() >= Goal(); }

    // For its line and its slot.
    virtual void Begin() {} // once, in the simulation
    virtual void SessionStart() {}
    virtual void OnProtoUpdated() {}                             // the content was patched
    virtual bool TryCompleteQuest() { return ReadyToCollect(); } // with a last look at how far the player is

protected:
    void PublishProgress(bool complete);

private:
    ProtoRef<ProtoQuest> _protoRef;
    ProtoRef<ProtoZidorRoom> _zidorRoom;
    int32_t _slot = 0;
    FixedPointNumber _difficulty;
    int32_t _sameCasinoCount = 0;
};

} // namespace Brackwen::Sim::Quests
