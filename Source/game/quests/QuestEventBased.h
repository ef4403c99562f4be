#pragma once
// A quest that counts events. The quest itself only handles events from the player's simulation. For events from bingo
// rounds, the client must subscribe a handler to the presentation of the round, and report the progress:
//
//     subscriber.SubscribeGlobal(presentation, quest->CreateEventHandler([=](int32_t objective, int32_t progress) {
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
    // Called with the progress that an event adds to an objective.
    using ProgressHandler = std::function<void(int32_t objectiveIndex, int32_t progress)>;

    using QuestBase::QuestBase;
    static void Describe(DescriptionOf<QuestEventBased>& type);

    Ref<ProtoQuestEventBased> Proto() const { return QuestBase::Proto().Cast<ProtoQuestEventBased>(); }
    const std::vector<Objective>& Objectives() const noexcept { return _objectives; }
    int32_t Progress() const override;
    int32_t Goal() const override;

    void CreditProgress(int32_t objectiveIndex, int32_t value); // clamped to the goal; ignored once the quest is done
    // Returns an event handler that calls `onProgress` for each objective that counts the event.
    Core::EventHandler CreateEventHandler(ProgressHandler onProgress);

    void InitProgress() override { InitObjectives(); }
    void SessionStart() override;
    void OnProtoUpdated() override { Resubscribe(); }

protected:
    void Listen(SimSubscriber& events) override;

private:
    void InitObjectives();
    void CountEvent(const Ref<QuestEventContext>& context, const ProgressHandler& onProgress);

    std::vector<Objective> _objectives; // the goals are fixed when the quest starts
};

} // namespace Brackwen::Sim::Quests
