#include "game/quests/QuestFulfillment.h"

#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureEvents.h"
#include "game/loot/LootEvents.h"
#include "game/powerups/GachaEvents.h"
#include "game/stats/StatTracker.h"

namespace Brackwen::Sim::Quests {

void QuestFulfillment::Describe(DescriptionOf<QuestFulfillment>& type) {
    using Self = QuestFulfillment;
    type.Base<QuestBase>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _progress, _goal, _seenComplete)
}

void QuestFulfillment::SubscribeToQuestUpdates(SimSubscriber& events, const Ref<DirectEventDispatcher>& dispatcher,
                                               const std::function<void()>& update) {
    events.SubscribeGlobal(dispatcher, [update](const LootGrantedEvent&) { update(); });
    events.SubscribeGlobal(dispatcher, [update](const GachaRolledEvent&) { update(); });
    events.SubscribeGlobal(dispatcher, [update](const GachaRolledEndEvent&) { update(); });
    events.SubscribeGlobal(dispatcher, [update](const LootGeneratedEvent&) { update(); });
    events.SubscribeGlobal(dispatcher, [update](const StatReportedEvent&) { update(); });
    events.SubscribeGlobal(dispatcher, [update](const Adventures::AdventurePointStarsUpdatedEvent&) { update(); });
}

void QuestFulfillment::Listen(SimSubscriber& events) {
    SubscribeToQuestUpdates(events, EventDispatcher(), [this] { UpdateProgress(); });
}

void QuestFulfillment::EvaluateGoalAndProgress() {
    const Ref<ProtoQuestFulfillment> proto = Proto();
    if (!proto) return;
    _goal = proto->GetGoal(Context());
    _progress = proto->GetProgressOr(MetaSim(), _progress);
    if (_progress < _goal) _seenComplete = false;
}

// The goal may depend on something that no longer exists, such as a past event. In this case, the quest keeps its
// progress, and a completed quest can still be claimed.
void QuestFulfillment::TryEvaluateGoalAndProgress() {
    try {
        EvaluateGoalAndProgress();
    } catch (const std::exception& failure) {
        QzLogger::LogNormal("Quests", "{0} can't be evaluated any more: {1}", Proto(), failure.what());
    }
}

void QuestFulfillment::UpdateProgress() {
    if (_seenComplete || !Sim()) return;
    const int32_t before = _progress;
    if (const Ref<ProtoQuestFulfillment> proto = Proto()) _progress = proto->GetProgressOr(MetaSim(), _progress);
    _seenComplete = ReadyToCollect();
    if (_seenComplete || _progress != before) PublishProgress(_seenComplete);
}

bool QuestFulfillment::TryCompleteQuest() {
    UpdateProgress();
    return ReadyToCollect();
}

void QuestFulfillment::SessionStart() {
    TryEvaluateGoalAndProgress();
    if (ReadyToCollect() && !_seenComplete) PublishProgress(true);
}

void QuestFulfillment::ResetProgress(ProtoStat::ResetFrequency frequency) {
    const Ref<ProtoQuestFulfillment> proto = Proto();
    if (!proto) return;
    for (const ProtoRef<ProtoStat>& stat : proto->Stats) {
        if (!stat || stat->ResetFreq != frequency) continue;
        _progress = 0;
        _seenComplete = false;
        MetaSim()->Stats()->ReportStat({stat->Id, 0, eStatReport::Set});
    }
}

} // namespace Brackwen::Sim::Quests
