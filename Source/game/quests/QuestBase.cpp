#include "game/quests/QuestBase.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/quests/QuestEvents.h"
#include "game/quests/QuestLine.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "simulation/Hierarchy.h"

namespace Brackwen::Sim::Quests {

QZ_RECORD(QuestStartEvent, Quest)
QZ_RECORD(QuestUpdateEvent, Quest)
QZ_RECORD(QuestUpdateProgressEvent, Quest, Complete)

QuestBase::QuestBase(const Ref<ProtoQuest>& proto, const QuestSetup& setup)
    : _protoRef(proto), _zidorRoom(setup.Room), _slot(setup.Slot), _difficulty(setup.Difficulty),
      _sameCasinoCount(setup.SameCasinoCount) {}

void QuestBase::Describe(DescriptionOf<QuestBase>& type) {
    using Self = QuestBase;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Field("ProtoRef", &Self::_protoRef).Mark(Serialization::SerializedField());
    QZ_EACH(QZ_SERIALIZED_FIELD, _zidorRoom, _slot, _difficulty, _sameCasinoCount)
    type.Property("Sim", &Self::MetaSim);
    QZ_EACH(QZ_PROPERTY, Proto, ZidorRoom, Casino, CasinoName, Slot, Difficulty, SameCasinoCount, QuestEvent,
            FriendlyName, Progress, Goal, ReadyToCollect, Context, FriendlyTitle, FriendlyDescription, QuestZidorRooms,
            QuestZidorRoom, QuestAdventurePoint)
}

Ref<QuestContext> QuestBase::Context() const {
    return New<QuestContext>(MetaSim(), Proto(), RefTo(const_cast<QuestBase*>(this)));
}

std::string QuestBase::FriendlyName() const {
    const Ref<ProtoQuest> proto = Proto();
    return proto ? proto->GetFriendlyName(Context()) : std::string();
}
std::string QuestBase::FriendlyTitle() const {
    const Ref<ProtoQuest> proto = Proto();
    return proto ? proto->GetFriendlyTitle(Context()) : std::string();
}
std::string QuestBase::FriendlyDescription() const {
    const Ref<ProtoQuest> proto = Proto();
    return proto && !HasLostRoom() ? proto->GetFriendlyDescription(Context()) : std::string();
}

std::string QuestBase::ToString() const {
    const Ref<ProtoQuest> proto = Proto();
    return Format("{0} ({1})", GetType().Name(), proto ? proto->ProtoPath() : "Null Proto");
}

Ref<LootTable<QuestContext>> QuestBase::Rewards() const {
    if (const Ref<ProtoQuest> proto = Proto(); proto && proto->Rewards) return proto->Rewards;
    const Ref<QuestLine> line = Parent().As<QuestLine>();
    const Ref<ProtoQuestList> list = line ? line->Proto() : nullptr;
    return list ? list->DefaultRewards : nullptr;
}

Ref<ProtoZidorRoom> QuestBase::ZidorRoom() const { return Current(_zidorRoom); }

Ref<ProtoAdventurePoint> QuestBase::Casino() const {
    const auto casinos = MetaSim()->AdventureManager()->GetAdventurePoints(ProtoRef<ProtoZidorRoom>(ZidorRoom()));
    return casinos.empty() ? nullptr : casinos.front()->Proto();
}

std::string QuestBase::CasinoName() const {
    const Ref<ProtoAdventurePoint> casino = Casino();
    return casino ? Translated(casino->FriendlyName) : std::string();
}

Array<ProtoRef<ProtoZidorRoom>> QuestBase::QuestZidorRooms() const {
    const Ref<ProtoQuest> proto = Proto();
    return proto ? proto->QuestZidorRooms : Array<ProtoRef<ProtoZidorRoom>>();
}
Ref<ProtoZidorRoom> QuestBase::QuestZidorRoom() const {
    const Ref<ProtoQuest> proto = Proto();
    return proto ? Current(proto->QuestZidorRoom) : nullptr;
}
Ref<ProtoAdventurePoint> QuestBase::QuestAdventurePoint() const {
    const Ref<ProtoQuest> proto = Proto();
    return proto ? Current(proto->QuestAdventurePoint) : nullptr;
}

Ref<ScheduledEvent> QuestBase::QuestEvent() const {
    const Ref<ProtoQuest> proto = Proto();
    const Ref<QuestLine> line = Parent().As<QuestLine>();
    return line && proto && proto->Category == eQuestCategory::Event ? line->Event : nullptr;
}

void QuestBase::PublishProgress(bool complete) { MetaSim()->Publish(QuestUpdateProgressEvent{RefTo(this), complete}); }

} // namespace Brackwen::Sim::Quests
