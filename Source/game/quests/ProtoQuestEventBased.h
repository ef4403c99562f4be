#pragma once
// A quest that counts events. Its category says which events: QuestKinds.cpp has the list.
//
//     "quests_resource_granted": {"rich": {"rewards": {…}, "goal": 300, "event_progress": "Event.Amount",
//         "event_requirements": {"exp": "Event.Proto == @p{resources.stamina}"}}},
//     "quests_daub": {"explorer": {"adventure_point": "adventure_points.london", "objectives": [
//         {"goal": 50}, {"goal": 1, "event_requirements": {"exp": "Event.HasBlackout"}}]}}
//
// Each objective counts on its own. Its requirements and its progress are evaluated with a QuestEventContext, which has
// the `Event`. If the quest names a room or casino, events in a round of bingo only count there.
#include "game/quests/ProtoQuest.h"

namespace Vintrel::Sim::ZidorSim {
struct IZidorRoomEvent;
}

namespace Brackwen::Sim::Proto {
class ProtoQuestEventBased;
}

namespace Brackwen::Sim::Quests {

class QuestEventBased;
struct QuestKind;

class QuestEventContext : public Object {
public:
    QuestEventContext();
    ~QuestEventContext() override;
    static void Describe(DescriptionOf<QuestEventContext>& type);

    Ref<ProtoQuestEventBased> Proto;
    Ref<QuestEventBased> Instance;
};

} // namespace Brackwen::Sim::Quests

namespace Brackwen::Sim::Proto {

class ProtoEventQuestObjective final : public ProtoComponent {
public:
    using Context = Ref<QuestEventContext>;

    static void Describe(DescriptionOf<ProtoEventQuestObjective>& type);

    bool RequirementsEventCheck(const Context& context) const {
        return !EventRequirements || EventRequirements->CheckRequirements(context);
    }
    int32_t GetProgressCreditForEvent(const Context& context) const {
        return EventProgressExp ? EventProgressExp->Evaluate(context) : 1;
    }
    int32_t GetGoal(const Ref<Quests::QuestContext>& context) const { return GoalExp ? GoalExp->Evaluate(context) : 1; }

    Ref<AnyProtoRequirement> EventRequirements;
    Ref<Express::AnyCompiledExpression<int32_t>> EventProgressExp;
    ProtoQuest::Number GoalExp;
};

class ProtoQuestEventBased final : public ProtoQuest {
public:
    static void Describe(DescriptionOf<ProtoQuestEventBased>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override;

    Ref<Quests::QuestBase> Instantiate(const QuestPlace& place) override;
    int32_t GetGoal(const Ref<QuestContext>& context) const override; // adds up all objectives

    const QuestKind& Kind() const;
    // Whether the event happened where the quest counts it. Always true for events outside of rounds.
    bool PreliminaryEventCheck(const Ref<QuestEventContext>& context) const;
    Ref<ProtoZidorRoom> GetZidorRoom(const Ref<QuestEventBased>& instance) const; // null: any

    Array<Ref<ProtoEventQuestObjective>> Objectives; // players' progress refers to them by index
    // The room, if it isn't always the same.
    Ref<Express::CompiledExpression<QuestContext, ProtoRef<ProtoZidorRoom>>> ZidorRoomExp;

protected:
    bool RequiresRewards() const override;
};

} // namespace Brackwen::Sim::Proto
