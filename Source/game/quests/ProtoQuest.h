#pragma once
// A quest gives the player a task and a reward. There are three types:
//
//     "quests_daub": {"first": {…}}                   counts events: ProtoQuestEventBased.h
//     "quests_fulfillment": {"collector": {           checks what the player has achieved
//         "friendly_name": "^Collector^", "progress": "Sim.Stats.GetStatValue(@p{stats.games})", "goal": 10,
//         "rewards": {…}, "requirements": {"exp": "Sim.Player.Level >= 5"}}}
//     "quests_adventures": {"tour": {…}}              completes an adventure: AdventureQuest.h
//
// Players get quests through quest slots (ProtoQuestSlot.h). Most quest expressions are evaluated in a QuestContext.
#include "content/compiler/InterpolatedLocString.h"
#include "game/ProtoRequirement.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/quests/QuestContext.h"

namespace Brackwen::Sim::Quests {
struct QuestSetup;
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

    // Creates the player's quest. Returns null for adventure quests because their adventure creates them.
    virtual Ref<Quests::QuestBase> Instantiate(const QuestSetup& setup) { return {}; }
    virtual int32_t GetGoal(const Ref<QuestContext>& context) const; // returns -1 with a warning if there is no goal

    // These texts are empty if the content doesn't define them.
    std::string GetFriendlyName(const Ref<QuestContext>& context) const { return TextFor(FriendlyName, context); }
    std::string GetFriendlyTitle(const Ref<QuestContext>& context) const { return TextFor(FriendlyTitle, context); }
    std::string GetFriendlyDescription(const Ref<QuestContext>& context) const {
        return TextFor(FriendlyDescription, context);
    }
    std::string Icon() const { return _icon.empty() ? std::string(DEFAULT_ICON) : _icon; }

    // Returns whether the player may start the quest and continue working on it.
    bool CheckQuestRequirements(const Ref<MetaSimulation>& sim, const Ref<Quests::QuestBase>& instance) const;
    // Returns whether the quest is offered to the player at all.
    bool CheckQuestActivationRequirements(const Ref<MetaSimulation>& sim, const Ref<Quests::QuestBase>& instance) const;

    Ref<LootTable<QuestContext>> Rewards;
    Number GoalExp;
    Requirement Requirements, ActivationRequirements;
    Text FriendlyName, FriendlyTitle, FriendlyDescription;
    ProtoRef<ProtoFTUESequence> FTUESequence; // the tutorial for the quest
    eQuestCategory Category = eQuestCategory::Daily;
    bool VariableRoom = false; // whether the quest list picks a room when the quest starts
    Array<ProtoRef<ProtoZidorRoom>> QuestZidorRooms;
    ProtoRef<ProtoAdventurePoint> QuestAdventurePoint;
    ProtoRef<ProtoZidorRoom> QuestZidorRoom;
    std::string DeepLinkURI; // link to the quest's screen, for quests outside casinos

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
    Ref<Quests::QuestBase> Instantiate(const QuestSetup& setup) override;

    bool HasProgress() const { return ProgressExp && GoalExp; }
    int32_t GetProgress(const Ref<MetaSimulation>& sim) const { return GetProgressOr(sim, 0); }
    // Returns `last` if the progress can't be evaluated, for example because an event is over. This way, players who
    // completed the quest can still claim its reward.
    int32_t GetProgressOr(const Ref<MetaSimulation>& sim, int32_t last) const;
    // Returns whether the player has reached the quest's goal, even if the player never started the quest.
    bool IsFulfilled(const Ref<MetaSimulation>& sim) const;

    Ref<Express::CompiledExpression<ISimContext<MetaSimulation>, int32_t>> ProgressExp;
    Array<ProtoRef<ProtoStat>> Stats; // the stats that the quest depends on; some reset daily or weekly
};

} // namespace Brackwen::Sim::Proto
