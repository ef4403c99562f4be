#pragma once
// The context for evaluating a quest's requirements, goal, texts and rewards.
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
    const Ref<QuestBase> Instance; // null if the player doesn't have the quest yet
};

} // namespace Brackwen::Sim::Quests
