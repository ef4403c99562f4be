#include "game/quests/AdventureQuest.h"

#include "game/MetaSimulation.h"
#include "game/adventures/Adventure.h"
#include "game/adventures/AdventureEvents.h"
#include "game/quests/QuestEvents.h"

namespace Brackwen::Sim::Proto {

void ProtoAdventureQuest::Describe(DescriptionOf<ProtoAdventureQuest>& type) {
    ProtoDescription b(type);
    b.Category("quests_adventures").Base<ProtoQuest>();
    QZ_KEY(Adventure, "adventure").Required();
    QZ_KEY(_complete, "complete").Required("requires complete");
    QZ_KEY(_getProgress, "get_progress").Required("requires get_progress");
    QZ_KEY(_getFocusPoint, "get_focus_point");
    QZ_KEY(ProgressGoal, "progress_goal");
}

Ref<ProtoAdventurePoint> ProtoAdventureQuest::GetFocusPoint(const Context& context) const {
    if (Ref<ProtoAdventurePoint> point; _getFocusPoint && _getFocusPoint->TryEvaluate(context, point) && point)
        return point;
    for (const Ref<Adventures::AdventurePoint>& point : context->Adventure->AllPoints())
        if (Ref<ProtoAdventurePoint> proto = point->Proto()) return proto;
    return {};
}

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Quests {

void AdventureQuest::Describe(DescriptionOf<AdventureQuest>& type) {
    using Self = AdventureQuest;
    type.Base<QuestBase>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _progress, _complete)
    type.Property("Adventure", &Self::Adventure);
    type.Method("GetAdventurePoint", &Self::GetAdventurePoint);
}

void AdventureQuest::Listen(SimSubscriber& events) {
    events.SubscribeGlobal(EventDispatcher(),
                           [this](const Adventures::AdventurePointStarsUpdatedEvent&) { TryCompleteQuest(); });
}

Ref<Adventures::Adventure> AdventureQuest::Adventure() const { return Parent().As<Adventures::Adventure>(); }

Ref<ProtoAdventurePoint> AdventureQuest::GetAdventurePoint() const {
    const Ref<Adventures::Adventure> adventure = Adventure();
    return adventure ? Proto()->GetFocusPoint(New<AdventureContext>(adventure)) : nullptr;
}

int32_t AdventureQuest::Goal() const {
    const Ref<ProtoAdventureQuest> proto = Proto();
    return proto ? proto->ProgressGoal : 0;
}

bool AdventureQuest::TryCompleteQuest() {
    const Ref<ProtoAdventureQuest> proto = Proto();
    const Ref<Adventures::Adventure> adventure = Adventure();
    if (_complete || !proto || !adventure || adventure->State() != Adventures::AdventureState::ActiveUnlocked)
        return false;
    const auto context = New<AdventureContext>(adventure);
    if (proto->IsComplete(context)) {
        SetComplete();
        return true;
    }
    const int32_t progress = proto->GetProgress(context);
    if (std::exchange(_progress, progress) == progress) return false;
    PublishProgress(false);
    return true;
}

void AdventureQuest::SetComplete() {
    _complete = true;
    _progress = Goal();
    if (const Ref<Adventures::Adventure> adventure = Adventure(); !adventure->IsCompleted()) adventure->Complete(true);
    PublishProgress(true);
}

} // namespace Brackwen::Sim::Quests
