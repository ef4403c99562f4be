#pragma once
// A quest that counts events. It listens to the player's simulation itself. Events in a round of bingo are reported by
// the client, which has to subscribe to them where it shows the round:
//
//     subscriber.SubscribeGlobal(presentation, quest->Counter([=](int32_t objective, int32_t progress) {
//         dispatcher.Dispatch(New<ProgressQuestCmd>(quest, objective, progress));
//     }));
#include "core/events/EventHandler.h"
#include "game/quests/ProtoQuestEventBased.h"
#include "game/quests/QuestBase.h"

namespace Brackwen::Sim::Quests {

class QuestEventBased final : public QuestBase {
public:
    struct Objective {
        int32_t Current = 0, Goal = 0;
        static void Describe(DescriptionOf<Objective>& type);
    };
    // Receives the progress that an event makes on an objective.
    using Credit = std::function<void(int32_t objectiveIndex, int32_t progress)>;

    using QuestBase::QuestBase;
    static void Describe(DescriptionOf<QuestEventBased>& type);

    Ref<ProtoQuestEventBased> Proto() const { return QuestBase::Proto().Cast<ProtoQuestEventBased>(); }
    const std::vector<Objective>& Objectives() const noexcept { return _objectives; }
    int32_t Progress() const override;
    int32_t Goal() const override;

    void CreditProgress(int32_t objectiveIndex, int32_t value); // up to the goal; does nothing once the quest is done
    // A handler for the events that the quest counts. It calls `credit` for each objective that an event counts for.
    Core::EventHandler Counter(Credit credit);

    void Begin() override { InitObjectives(); }
    void SessionStart() override;
    void OnProtoUpdated() override { ListenAnew(); }

protected:
    void Listen(SimSubscriber& events) override;

private:
    void InitObjectives();
    void Count(const Ref<QuestEventContext>& context, const Credit& credit);

    std::vector<Objective> _objectives; // with the goals as they were when the quest started
};

} // namespace Brackwen::Sim::Quests
