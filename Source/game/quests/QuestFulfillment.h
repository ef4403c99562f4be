#pragma once
// A quest about something that the player has reached, such as a number of games or stars. It is checked again whenever
// the player gets something or wins a star, or a stat changes. Once fulfilled it stays so, until it is reset or a new
// session starts.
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

    void Begin() override { Evaluate(); }
    void SessionStart() override;
    void OnProtoUpdated() override { TryEvaluate(); }
    bool TryCompleteQuest() override;
    void ResetProgress(ProtoStat::ResetFrequency frequency); // if it has stats that are reset that often

    // Calls `update` after each event that may change what a player has reached.
    static void SubscribeToQuestUpdates(SimSubscriber& events, const Ref<DirectEventDispatcher>& dispatcher,
                                        const std::function<void()>& update);

protected:
    void Listen(SimSubscriber& events) override;

private:
    void Evaluate();
    void TryEvaluate();
    void UpdateProgress();

    int32_t _progress = 0, _goal = 1;
    bool _seenComplete = false; // its completion was published
};

} // namespace Brackwen::Sim::Quests
