#include "game/liveevents/ScheduledEvent.h"

#include "game/MetaSimulation.h"
#include "game/quests/QuestManager.h"
#include "game/zidor/content/LinkedContent.h"

namespace Brackwen::Sim::Meta {

QZ_RECORD(ScheduledEventStartedEvent, Event)
QZ_RECORD(ScheduledEventEndedEvent, Event)

ScheduledEvent::ScheduledEvent(const Ref<Proto::ProtoScheduledEvent>& proto) : _protoRef(proto) {}

void ScheduledEvent::Describe(DescriptionOf<ScheduledEvent>& type) {
    using Self = ScheduledEvent;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoRef, _isActive)
    type.Property("Proto", &Self::Proto);
    type.Property("IsActive", &Self::IsActive);
}

Ref<Proto::ProtoScheduledEvent> ScheduledEvent::Proto() const { return Current(_protoRef); }

void ScheduledEvent::StartQuests() {
    const Ref<Proto::ProtoScheduledEvent> proto = Proto();
    const Ref<Proto::ProtoQuestList> list = proto ? Current(proto->Quests) : nullptr;
    const Ref<Quests::QuestSlot> slot = MetaSim()->QuestManager()->GetEventQuestSlot();
    if (list && slot) slot->StartQuestLine(list)->Event = RefTo(this);
}

void ScheduledEvent::Activate() {
    _isActive = true;
    StartQuests();
    Publish(ScheduledEventStartedEvent{RefTo(this)});
}

void ScheduledEvent::Deactivate() {
    _isActive = false;
    if (const Ref<Quests::QuestSlot> slot = MetaSim()->QuestManager()->GetEventQuestSlot())
        for (const Ref<Quests::QuestLine>& line : slot->QuestLines())
            if (line->Event == RefTo(this))
                line->RemoveQuests([](const Quests::QuestBase& quest) { return !quest.ReadyToCollect(); });
    Publish(ScheduledEventEndedEvent{RefTo(this)});
}

} // namespace Brackwen::Sim::Meta
