#pragma once
// A quest that asks for something the player has reached: so many games, so many stars. It looks again whenever he gets
// something or a stat changes. Once it was seen fulfilled it stays so, until it begins anew or a new session starts.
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
    void OnProtoUpdated() override { Evaluate(); }
    bool TryCompleteQuest() override;
    void ResetProgress(ProtoStat::ResetFrequency frequency); // with the stats that begin anew then

    // Subscribes to all that may change what a player has reached.
    static void SubscribeToQuestUpdates(SimSubscriber& events, const Ref<DirectEventDispatcher>& dispatcher,
                                        const std::function<void()>& update);

protected:
    void Listen(SimSubscriber& events) override;

private:
    void Evaluate();
    void UpdateProgress();

    int32_t _progress = 0, _goal = 1;
    bool _seenComplete = false; // everybody was told
};

} // namespace Brackwen::Sim::Quests
