#include "game/quests/QuestEventBased.h"

#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/quests/QuestKinds.h"

#include <algorithm>
#include <numeric>

namespace Brackwen::Sim::Quests {

void QuestEventBased::Objective::Describe(DescriptionOf<Objective>& type) {
    using Self = Objective;
    type.Inside<QuestEventBased>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, Current, Goal)
}

void QuestEventBased::Describe(DescriptionOf<QuestEventBased>& type) {
    using Self = QuestEventBased;
    type.Base<QuestBase>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _objectives)
    type.Property("Objectives", &Self::Objectives);
}

int32_t QuestEventBased::Progress() const {
    return std::accumulate(_objectives.begin(), _objectives.end(), 0,
                           [](int32_t sum, const Objective& each) { return sum + each.Current; });
}
int32_t QuestEventBased::Goal() const {
    return std::accumulate(_objectives.begin(), _objectives.end(), 0,
                           [](int32_t sum, const Objective& each) { return sum + each.Goal; });
}

void QuestEventBased::InitObjectives() {
    std::vector<Objective> objectives;
    const Ref<QuestContext> context = Context();
    for (const Ref<ProtoEventQuestObjective>& objective : Proto()->Objectives)
        objectives.push_back({0, objective->GetGoal(context)});
    _objectives = std::move(objectives);
}

// If the content now has a different number of objectives, the old progress is meaningless and is reset. A completed
// quest stays completed. If the new goals can't be evaluated for this player, the quest keeps its old objectives.
void QuestEventBased::SessionStart() {
    const Ref<ProtoQuestEventBased> proto = Proto();
    if (ReadyToCollect() || !proto || proto->Objectives.size() == _objectives.size()) return;
    try {
        InitObjectives();
    } catch (const std::exception& failure) {
        QzLogger::LogNormal("Quests", "{0} keeps its old objectives: {1}", proto->ProtoPath(), failure.what());
    }
}

void QuestEventBased::Listen(SimSubscriber& events) {
    const Ref<ProtoQuestEventBased> proto = Proto();
    if (!proto || proto->Kind().HappensInRounds()) return;
    events.SubscribeGlobal(EventDispatcher(), CreateEventHandler([this](int32_t objectiveIndex, int32_t progress) {
                               CreditProgress(objectiveIndex, progress);
                           }));
}

Core::EventHandler QuestEventBased::CreateEventHandler(ProgressHandler onProgress) {
    return Proto()->Kind().Event.Handler(
        [self = WeakRef<QuestEventBased>(RefTo(this)), onProgress = std::move(onProgress)](const auto& context) {
            if (const Ref<QuestEventBased> quest = self.Lock(); quest && quest->Sim())
                quest->CountEvent(context, onProgress);
        });
}

void QuestEventBased::CountEvent(const Ref<QuestEventContext>& context, const ProgressHandler& onProgress) {
    context->Proto = Proto();
    context->Instance = RefTo(this);
    if (!context->Proto || !context->Proto->PreliminaryEventCheck(context)) return;
    int32_t index = 0;
    for (const Ref<ProtoEventQuestObjective>& objective : context->Proto->Objectives) {
        if (objective->RequirementsEventCheck(context))
            onProgress(index, objective->GetProgressCreditForEvent(context));
        ++index;
    }
}

void QuestEventBased::CreditProgress(int32_t objectiveIndex, int32_t value) {
    if (ReadyToCollect() || objectiveIndex < 0 || std::cmp_greater_equal(objectiveIndex, _objectives.size())) return;
    Objective& objective = _objectives[static_cast<size_t>(objectiveIndex)];
    const int64_t sum = int64_t{objective.Current} + value;
    const int32_t before = std::exchange(
        objective.Current, static_cast<int32_t>(std::clamp<int64_t>(sum, 0, std::max(objective.Goal, 0))));
    if (objective.Current != before) PublishProgress(ReadyToCollect());
}

} // namespace Brackwen::Sim::Quests
