#include "game/quests/ProtoQuestEventBased.h"

#include "content/ProtoParsingServices.h"
#include "game/MetaSimulation.h"
#include "game/adventures/ProtoAdventurePoint.h"
#include "game/quests/QuestEventBased.h"
#include "game/quests/QuestKinds.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/round/RoundEvents.h"

namespace Brackwen::Sim::Quests {

QuestEventContext::QuestEventContext() = default;
QuestEventContext::~QuestEventContext() = default;
void QuestEventContext::Describe(DescriptionOf<QuestEventContext>& type) {
    type.Field("Proto", &QuestEventContext::Proto);
    type.Field("Instance", &QuestEventContext::Instance);
}

} // namespace Brackwen::Sim::Quests

namespace Brackwen::Sim::Proto {

QZ_CONTENT_PART(ProtoEventQuestObjective, QZ_KEY(EventRequirements, "event_requirements"),
                QZ_KEY(EventProgressExp, "event_progress"), QZ_KEY(GoalExp, "goal").Positive())

void ProtoQuestEventBased::Describe(DescriptionOf<ProtoQuestEventBased>& type) {
    ProtoDescription b(type);
    for (const QuestKind& kind : QuestKind::All()) b.Category(std::string(kind.Category));
    b.Base<ProtoQuest>();
    QZ_KEY(ZidorRoomExp, "zidor_room_exp");
    using Self = ProtoQuestEventBased;
    QZ_EACH(QZ_SERIALIZED_FIELD, Objectives)
}

void ProtoQuestEventBased::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoQuest::InitFromJsonNode(services, json);
    const ExpressionScope scope(services, Kind().Event.Context);
    if (!json.ContainsChild("objectives")) {
        const auto objective = New<ProtoEventQuestObjective>();
        objective->InitFromJsonNode(services, json);
        Objectives.push_back(objective);
        return;
    }
    json.GetValue("objectives", Objectives);
    if (Objectives.empty()) services.RecordError("Objectives array cannot be empty.");
    for (const char* key : {"event_requirements", "event_progress", "goal"})
        if (json.ContainsChild(key))
            return services.RecordError("Cannot define both an objectives array and a loose single objective.");
}

// If the quest has a "goal" instead of "objectives", ProtoQuest already validates the goal.
std::vector<Ref<IProtoValidated>> ProtoQuestEventBased::ProtosToValidate() {
    std::vector<Ref<IProtoValidated>> protos = ProtoQuest::ProtosToValidate();
    if (!GoalExp) protos.insert(protos.end(), Objectives.begin(), Objectives.end());
    return protos;
}

const QuestKind& ProtoQuestEventBased::Kind() const { return QuestKind::Of(ProtoPath()); }

bool ProtoQuestEventBased::RequiresRewards() const {
    return !Kind().HappensInRounds() && ProtoQuest::RequiresRewards();
}

Ref<Quests::QuestBase> ProtoQuestEventBased::Instantiate(const QuestSetup& setup) {
    return New<QuestEventBased>(RefTo(this), setup);
}

int32_t ProtoQuestEventBased::GetGoal(const Ref<QuestContext>& context) const {
    int32_t goal = 0;
    for (const Ref<ProtoEventQuestObjective>& objective : Objectives) goal += objective->GetGoal(context);
    return goal;
}

Ref<ProtoZidorRoom> ProtoQuestEventBased::GetZidorRoom(const Ref<QuestEventBased>& instance) const {
    if (QuestZidorRoom.HasValue()) return QuestZidorRoom.Proto();
    return instance && ZidorRoomExp ? ZidorRoomExp->Evaluate(instance->Context()).Proto() : nullptr;
}

// If the quest has a room or a casino, at least one of them must match the event's. A null room matches a null room,
// and a null casino matches a null casino.
bool ProtoQuestEventBased::PreliminaryEventCheck(const Ref<QuestEventContext>& context) const {
    const auto getRoomEvent = Kind().GetRoomEvent;
    if (!getRoomEvent) return true;
    const ProtoRef<ProtoZidorRoom> room = GetZidorRoom(context->Instance);
    if (!room.HasValue() && !QuestAdventurePoint) return true;
    const QuestKind::RoomEvent& event = getRoomEvent(*context);
    return event.ZidorRoom == room || event.AdventurePoint == QuestAdventurePoint;
}

} // namespace Brackwen::Sim::Proto
