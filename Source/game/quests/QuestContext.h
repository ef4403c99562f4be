#pragma once
// What the content of quests sees: the conditions, goals, texts and rewards.
//
//     "goal": "Instance.Difficulty.ToInt() * 10", "requirements": {"exp": "Sim.Player.Level >= 5"}
#include "game/MetaSimContext.h"

namespace Brackwen::Sim::Proto {
class ProtoQuest;
}

namespace Brackwen::Sim::Quests {

class QuestBase;

class QuestContext final : public MetaSimContext {
public:
    explicit QuestContext(Ref<MetaSimulation> sim = {}, Ref<ProtoQuest> proto = {}, Ref<QuestBase> instance = {});
    ~QuestContext() override;
    static void Describe(DescriptionOf<QuestContext>& type);

    const Ref<ProtoQuest> Proto;
    const Ref<QuestBase> Instance; // empty where the player doesn't have the quest yet
};

} // namespace Brackwen::Sim::Quests
