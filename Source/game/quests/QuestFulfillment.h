#pragma once
// A quest to reach a certain value, such as a number of games or stars. Its progress is updated whenever the player
// receives loot or earns a star, and whenever a stat changes. A fulfilled quest stays fulfilled until it is reset or a
// new session starts.
#include "game/quests/QuestBase.h"
#include "game/stats/ProtoStat.h"

namespace Brackwen::Sim::Quests {

class QuestFulfillment final : public QuestBase {
public:
    using QuestBase::QuestBase;
    static void Describe(DescriptionOf<QuestFulfillment>& type);

    Ref<ProtoQuestFulfillment> Proto() const { return QuestBase::Proto().Cast<ProtoQuestFulfillment>(); }
    int32_t Progress() const override { return _progress; }
    int32_t Goal() const override { return _goal; }

    void InitProgress() override { EvaluateGoalAndProgress(); }
    void SessionStart() override;
    void OnProtoUpdated() override { TryEvaluateGoalAndProgress(); }
    bool TryCompleteQuest() override;
    void ResetProgress(ProtoStat::ResetFrequency frequency); // does nothing if no stat of the quest has this frequency

    // Calls `update` after each event that may change the progress of such a quest.
    static void SubscribeToQuestUpdates(SimSubscriber& events, const Ref<DirectEventDispatcher>& dispatcher,
                                        const std::function<void()>& update);

protected:
    void Listen(SimSubscriber& events) override;

private:
    void EvaluateGoalAndProgress();
    void TryEvaluateGoalAndProgress();
    void UpdateProgress();

    int32_t _progress = 0, _goal = 1;
    bool _seenComplete = false; // the completion was published, and the progress is no longer updated
};

} // namespace Brackwen::Sim::Quests
