#pragma once
// Events about quests. The player's simulation is the sender.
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
    bool Complete = false; // its reward can be claimed
    static void Describe(DescriptionOf<QuestUpdateProgressEvent>& type);
};
struct QuestSlotUpdateEvent {
    Ref<Quests::QuestSlot> QuestSlot;
    static void Describe(DescriptionOf<QuestSlotUpdateEvent>& type);
};
struct RefreshQuestsEvent { // there are new daily quests
    static void Describe(DescriptionOf<RefreshQuestsEvent>& type);
};

} // namespace Brackwen::Sim::Quests
