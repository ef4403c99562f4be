#pragma once
// A player's quest: the progress so far, and whether the reward can be claimed.
//
//     for (const QuestData& entry : sim->QuestManager()->ActiveQuests())
//         if (entry.IsActive(sim)) Show(entry.Quest->FriendlyName(), entry.Quest->Progress(), entry.Quest->Goal());
//
// It is started by a QuestLine (QuestLine.h). Its content says what the player has to do (ProtoQuest.h). There are
// three sorts: QuestEventBased, QuestFulfillment and AdventureQuest.
#include "game/MetaSimObject.h"
#include "game/quests/ProtoQuest.h"

namespace Brackwen::Sim::Meta {
class ScheduledEvent;
}

namespace Brackwen::Sim::Quests {

// What a quest gets from its line when it starts.
struct QuestPlace {
    ProtoRef<ProtoZidorRoom> Room; // for quests with a variable room
    int32_t Slot = 0;              // its index among the quests started together
    FixedPointNumber Difficulty;
    int32_t SameCasinoCount = 0; // how many quests started together have this room so far, including this one
};

class QuestBase : public MetaSimObject {
public:
    QuestBase() = default; // for loading
    explicit QuestBase(const Ref<ProtoQuest>& proto, const QuestPlace& place = {});
    static void Describe(DescriptionOf<QuestBase>& type);

    Ref<ProtoQuest> Proto() const { return Current(_protoRef); } // null if a patch removed it
    bool IsOf(const ProtoRef<ProtoQuest>& proto) const noexcept { return _protoRef == proto; }
    int32_t ProtoID() const noexcept { return _protoRef.ProtoID(); }
    Ref<QuestContext> Context() const;
    std::string FriendlyName() const;
    std::string FriendlyTitle() const;
    std::string FriendlyDescription() const;
    std::string ToString() const override;

    Ref<LootTable<QuestContext>> Rewards() const; // its own or those of its list; null if there are none
    Ref<ProtoZidorRoom> ZidorRoom() const;        // the room that the quest was given; may be null
    bool HasLostRoom() const { return _zidorRoom.HasValue() && !Casino(); } // the quest's room is in no casino any more
    Ref<ProtoAdventurePoint> Casino() const;                                // the casino with that room
    std::string CasinoName() const;                                         // translated, for use in sentences
    // The rooms and the casino of the quest, according to its content. All may be empty or null.
    Array<ProtoRef<ProtoZidorRoom>> QuestZidorRooms() const;
    Ref<ProtoZidorRoom> QuestZidorRoom() const;
    Ref<ProtoAdventurePoint> QuestAdventurePoint() const;
    int32_t Slot() const noexcept { return _slot; }
    FixedPointNumber Difficulty() const noexcept { return _difficulty; }
    int32_t SameCasinoCount() const noexcept { return _sameCasinoCount; }
    Ref<ScheduledEvent> QuestEvent() const; // null if the quest doesn't belong to one

    virtual int32_t Progress() const = 0;
    virtual int32_t Goal() const = 0;
    virtual bool ReadyToCollect() const { return Progress() >= Goal(); }

    // Called by its line and its slot.
    virtual void Begin() {} // once, after it was added to the simulation
    virtual void SessionStart() {}
    virtual void OnProtoUpdated() {}                             // the content was patched
    virtual bool TryCompleteQuest() { return ReadyToCollect(); } // updates the progress first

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
