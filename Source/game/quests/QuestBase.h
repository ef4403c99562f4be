#pragma once
// A player's quest, with its current progress.
//
//     for (const QuestData& entry : sim->QuestManager()->ActiveQuests())
//         if (entry.IsActive(sim)) Show(entry.Quest->FriendlyName(), entry.Quest->Progress(), entry.Quest->Goal());
//
// The quest's content defines what the player has to do (ProtoQuest.h). There are three types of quests.
// QuestEventBased and QuestFulfillment are started by a QuestLine, and AdventureQuest is started by its adventure.
#include "game/MetaSimObject.h"
#include "game/quests/ProtoQuest.h"

namespace Brackwen::Sim::Meta {
class ScheduledEvent;
}

namespace Brackwen::Sim::Quests {

// Values that a QuestLine assigns to a new quest.
struct QuestSetup {
    ProtoRef<ProtoZidorRoom> Room; // only set for quests with VariableRoom
    int32_t Slot = 0;              // the quest's index among the quests started together
    FixedPointNumber Difficulty;
    int32_t SameCasinoCount = 0; // number of quests started together in this room so far, including this quest
};

class QuestBase : public MetaSimObject {
public:
    QuestBase() = default; // for deserialization
    explicit QuestBase(const Ref<ProtoQuest>& proto, const QuestSetup& setup = {});
    static void Describe(DescriptionOf<QuestBase>& type);

    Ref<ProtoQuest> Proto() const { return Current(_protoRef); } // null if a patch removed the quest
    bool IsOf(const ProtoRef<ProtoQuest>& proto) const noexcept { return _protoRef == proto; }
    int32_t ProtoID() const noexcept { return _protoRef.ProtoID(); }
    Ref<QuestContext> Context() const;
    std::string FriendlyName() const;
    std::string FriendlyTitle() const;
    std::string FriendlyDescription() const;
    std::string ToString() const override;

    Ref<LootTable<QuestContext>> Rewards() const; // the quest's own rewards or its list's defaults; may be null
    Ref<ProtoZidorRoom> ZidorRoom() const;        // the room that was picked for the quest; may be null
    bool HasLostRoom() const { return _zidorRoom.HasValue() && !Casino(); } // the room is no longer in any casino
    Ref<ProtoAdventurePoint> Casino() const;                                // the casino with the quest's room
    std::string CasinoName() const;                                         // translated, for use in texts
    // The rooms and the casino that the quest's content names. All of them may be empty or null.
    Array<ProtoRef<ProtoZidorRoom>> QuestZidorRooms() const;
    Ref<ProtoZidorRoom> QuestZidorRoom() const;
    Ref<ProtoAdventurePoint> QuestAdventurePoint() const;
    int32_t Slot() const noexcept { return _slot; }
    FixedPointNumber Difficulty() const noexcept { return _difficulty; }
    int32_t SameCasinoCount() const noexcept { return _sameCasinoCount; }
    Ref<ScheduledEvent> QuestEvent() const; // the quest's live event; may be null

    virtual int32_t Progress() const = 0;
    virtual int32_t Goal() const = 0;
    virtual bool ReadyToCollect() const { return Progress() >= Goal(); }

    // Called by the quest system.
    virtual void InitProgress() {} // called once, after the quest is added to the simulation
    virtual void SessionStart() {}
    virtual void OnProtoUpdated() {}                             // called after a content patch
    virtual bool TryCompleteQuest() { return ReadyToCollect(); } // overrides update the progress first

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
