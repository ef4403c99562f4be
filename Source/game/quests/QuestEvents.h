#pragma once
// Quest events, published by the player's simulation.
#include "content/Names.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Sim::Quests {

class QuestBase;
class QuestSlot;

struct QuestStartEvent {
    Ref<QuestBase> Quest;
    static void Describe(DescriptionOf<QuestStartEvent>& type);
};
struct QuestUpdateEvent { // the quest was completed, cancelled or removed
    Ref<QuestBase> Quest;
    static void Describe(DescriptionOf<QuestUpdateEvent>& type);
};
struct QuestUpdateProgressEvent {
    Ref<QuestBase> Quest;
    bool Complete = false; // whether the reward can be claimed
    static void Describe(DescriptionOf<QuestUpdateProgressEvent>& type);
};
struct QuestSlotUpdateEvent {
    Ref<Quests::QuestSlot> QuestSlot;
    static void Describe(DescriptionOf<QuestSlotUpdateEvent>& type);
};
struct RefreshQuestsEvent { // new daily quests are available
    static void Describe(DescriptionOf<RefreshQuestsEvent>& type);
};

} // namespace Brackwen::Sim::Quests
