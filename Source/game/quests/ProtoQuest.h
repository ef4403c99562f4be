#pragma once
// Something for the player to do, and the reward for it. There are three sorts:
//
//     "quests_daub": {"first": {…}}                   counts what happens: ProtoQuestEventBased.h
//     "quests_fulfillment": {"collector": {           looks at what the player has reached
//         "friendly_name": "^Collector^", "progress": "Sim.Stats.GetStatValue(@p{stats.games})", "goal": 10,
//         "rewards": {…}, "requirements": {"exp": "Sim.Player.Level >= 5"}}}
//     "quests_adventures": {"tour": {…}}              completes an adventure: AdventureQuest.h
//
// Players get them from the lists of a slot: ProtoQuestSlot.h. The expressions see a QuestContext.
#include "content/compiler/InterpolatedLocString.h"
#include "game/ProtoRequirement.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/quests/QuestContext.h"

namespace Brackwen::Sim::Quests {
struct QuestPlace;
}

namespace Brackwen::Sim::Proto {

class ProtoAdventurePoint;
class ProtoFTUESequence;
class ProtoStat;
class ProtoZidorRoom;

enum class eQuestCategory : int32_t { Daily, Weekly, Achievement, Event, CasinoAdvancement, None };
void Describe(DescriptionOf<eQuestCategory>& type);

class ProtoQuest : public ProtoObject {
public:
    using QuestContext = Quests::QuestContext;
    using Requirement = Ref<ProtoRequirement<QuestContext>>;
    using Text = Ref<InterpolatedLocStringOf<QuestContext>>;
    using Number = Ref<Express::CompiledExpression<QuestContext, int32_t>>;
    static constexpr std::string_view DEFAULT_ICON = "UI/icon_questgiver";

    static void Describe(DescriptionOf<ProtoQuest>& type);
    void Validate(IValidationServices& services) override;

    // Creates the quest for a player to work on. Null for the sort that is never part of a list (AdventureQuest.h).
    virtual Ref<Quests::QuestBase> Instantiate(const QuestPlace& place) { return {}; }
    virtual int32_t GetGoal(const Ref<QuestContext>& context) const; // -1, with a warning, if content doesn't say

    // Empty if the content has none.
    std::string GetFriendlyName(const Ref<QuestContext>& context) const { return TextFor(FriendlyName, context); }
    std::string GetFriendlyTitle(const Ref<QuestContext>& context) const { return TextFor(FriendlyTitle, context); }
    std::string GetFriendlyDescription(const Ref<QuestContext>& context) const {
        return TextFor(FriendlyDescription, context);
    }
    std::string Icon() const { return _icon.empty() ? std::string(DEFAULT_ICON) : _icon; }

    // Whether a player may start the quest, and keep working on it.
    bool CheckQuestRequirements(const Ref<MetaSimulation>& sim, const Ref<Quests::QuestBase>& instance) const;
    // Whether the player is offered the quest at all.
    bool CheckQuestActivationRequirements(const Ref<MetaSimulation>& sim, const Ref<Quests::QuestBase>& instance) const;

    Ref<LootTable<QuestContext>> Rewards;
    Number GoalExp;
    Requirement Requirements, ActivationRequirements;
    Text FriendlyName, FriendlyTitle, FriendlyDescription;
    ProtoRef<ProtoFTUESequence> FTUESequence; // explains the quest
    eQuestCategory Category = eQuestCategory::Daily;
    bool VariableRoom = false; // its list gives it a room when it starts
    Array<ProtoRef<ProtoZidorRoom>> QuestZidorRooms;
    ProtoRef<ProtoAdventurePoint> QuestAdventurePoint;
    ProtoRef<ProtoZidorRoom> QuestZidorRoom;
    std::string DeepLinkURI; // leads to where the quest is done, if that isn't a casino

protected:
    virtual bool RequiresRewards() const { return Category != eQuestCategory::CasinoAdvancement; }

private:
    static std::string TextFor(const Text& text, const Ref<QuestContext>& context);
    bool IsMet(const Requirement& requirement, const Ref<MetaSimulation>& sim,
               const Ref<Quests::QuestBase>& instance) const;

    std::string _icon;
};

class ProtoQuestFulfillment final : public ProtoQuest {
public:
    static void Describe(DescriptionOf<ProtoQuestFulfillment>& type);
    void Validate(IValidationServices& services) override;
    Ref<Quests::QuestBase> Instantiate(const QuestPlace& place) override;

    bool HasProgress() const { return ProgressExp && GoalExp; }
    int32_t GetProgress(const Ref<MetaSimulation>& sim) const { return GetProgressOr(sim, 0); }
    // Returns `last` if the progress can't be evaluated, for example because an event is over. So players who had done
    // the quest keep its reward.
    int32_t GetProgressOr(const Ref<MetaSimulation>& sim, int32_t last) const;
    // Whether a player who doesn't have the quest has done what it asks for.
    bool IsFulfilled(const Ref<MetaSimulation>& sim) const;

    Ref<Express::CompiledExpression<ISimContext<MetaSimulation>, int32_t>> ProgressExp;
    Array<ProtoRef<ProtoStat>> Stats; // reset each day or week, if their content says so
};

} // namespace Brackwen::Sim::Proto
