#pragma once
// The quest to complete an adventure. The adventure owns and starts the quest. Completing the quest also completes the
// adventure. The quest's progress is updated whenever the player earns a star.
//
//     "quests_adventures": {"tour": {"adventure": "adventures.tour", "progress_goal": 3, "rewards": {…},
//         "get_progress": "3 - Adventure.CompletedPointsCount", "complete": "Adventure.AreAllPointsCompleted"}}
//
// Despite its name, CompletedPointsCount is the number of incomplete adventure points.
//
//     if (const Ref<AdventureQuest>& quest = adventure->CompletionQuest()) OpenMapAt(quest->GetAdventurePoint());
#include "game/adventures/AdventureContexts.h"
#include "game/quests/QuestBase.h"

namespace Brackwen::Sim::Proto {

class ProtoAdventure;

class ProtoAdventureQuest final : public ProtoQuest {
public:
    using Context = Ref<AdventureContext>;

    static void Describe(DescriptionOf<ProtoAdventureQuest>& type);

    bool IsComplete(const Context& context) const { return _complete->EvaluateOrDefault(context, false); }
    int32_t GetProgress(const Context& context) const { return _getProgress->EvaluateOrDefault(context, 0); }
    Ref<ProtoAdventurePoint> GetFocusPoint(const Context& context) const; // defaults to the first adventure point

    ProtoRef<ProtoAdventure> Adventure;
    int32_t ProgressGoal = 0;

protected:
    bool RequiresRewards() const override { return false; }

private:
    Ref<Express::CompiledExpression<AdventureContext, bool>> _complete;
    Ref<Express::CompiledExpression<AdventureContext, int32_t>> _getProgress;
    Ref<Express::CompiledExpression<AdventureContext, Ref<ProtoAdventurePoint>>> _getFocusPoint;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Quests {

class AdventureQuest final : public QuestBase {
public:
    using QuestBase::QuestBase;
    static void Describe(DescriptionOf<AdventureQuest>& type);

    Ref<ProtoAdventureQuest> Proto() const { return QuestBase::Proto().Cast<ProtoAdventureQuest>(); }
    Ref<Adventures::Adventure> Adventure() const;       // the adventure that the quest belongs to
    Ref<ProtoAdventurePoint> GetAdventurePoint() const; // the adventure point to show for the quest
    int32_t Progress() const override { return _progress; }
    int32_t Goal() const override;
    bool ReadyToCollect() const override { return _complete; }

    void SessionStart() override { TryCompleteQuest(); }
    bool TryCompleteQuest() override; // returns whether the progress has changed

protected:
    void Listen(SimSubscriber& events) override;

private:
    void SetComplete();

    int32_t _progress = 0;
    bool _complete = false;
};

} // namespace Brackwen::Sim::Quests
