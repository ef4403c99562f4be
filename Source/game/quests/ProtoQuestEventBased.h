#pragma once
// A quest that counts events. Its content category determines the type of event (QuestKinds.cpp).
//
//     "quests_resource_granted": {"rich": {"rewards": {…}, "goal": 300, "event_progress": "Event.Amount",
//         "event_requirements": {"exp": "Event.Proto == @p{resources.stamina}"}}},
//     "quests_daub": {"explorer": {"adventure_point": "adventure_points.london", "objectives": [
//         {"goal": 50}, {"goal": 1, "event_requirements": {"exp": "Event.HasBlackout"}}]}}
//
// Each objective counts separately. Its requirements and progress are evaluated in a QuestEventContext that provides
// the `Event`. If the quest names a room or casino, events from bingo rounds only count there.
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
    // Returns 0 if the progress can't be evaluated. An exception would make the command that published the event fail.
    int32_t GetProgressCreditForEvent(const Context& context) const {
        return EventProgressExp ? EventProgressExp->EvaluateOrDefault(context, 0) : 1;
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

    Ref<Quests::QuestBase> Instantiate(const QuestSetup& setup) override;
    int32_t GetGoal(const Ref<QuestContext>& context) const override; // the sum of all objectives' goals

    const QuestKind& Kind() const;
    // Returns whether the event's room or casino counts for the quest. Always true for events outside rounds.
    bool PreliminaryEventCheck(const Ref<QuestEventContext>& context) const;
    Ref<ProtoZidorRoom> GetZidorRoom(const Ref<QuestEventBased>& instance) const; // null if any room counts

    Array<Ref<ProtoEventQuestObjective>> Objectives; // saved progress refers to objectives by index
    // Determines the room if QuestZidorRoom isn't set.
    Ref<Express::CompiledExpression<QuestContext, ProtoRef<ProtoZidorRoom>>> ZidorRoomExp;

protected:
    bool RequiresRewards() const override;
};

} // namespace Brackwen::Sim::Proto
