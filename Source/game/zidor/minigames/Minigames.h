#pragma once
// Small slot machines of the meta game.
//
//     "minigames": {"chips": {"stat_id": "stats.slots", "base_bet_amount": 10,
//                             "cost_per_play": [{"spendable": "Sim.Resources.Chips", "amount": "BetAmount"}]}}
#include "game/MetaSimContext.h"
#include "game/commands/SimCommand.h"
#include "game/resources/ProtoCosts.h"
#include "game/stats/ProtoStat.h"

namespace Brackwen::Sim::Proto {

class IMinigameCostContext : public ISimContext<MetaSimulation> {
public:
    static void Describe(DescriptionOf<IMinigameCostContext>& type);
    virtual int32_t GetBetAmount() const = 0;
};

class ProtoMinigame final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoMinigame>& type);

    Ref<ProtoRequirement<MetaSimContext>> FeatureUnlockRequirement;
    ProtoRef<ProtoStat> StatId; // counted once a play
    std::string TelemetryName;
    int32_t BaseBetAmount = 0;
    Ref<ProtoCosts<IMinigameCostContext>> CostPerPlay;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta::Commands {

struct PlaySlotsQuest { // for quests
    Ref<Proto::ProtoMinigame> Minigame;
    int32_t BetAmount = 0;
    static void Describe(DescriptionOf<PlaySlotsQuest>& type);
};

class PlaySlotsMinigameCmdContext final : public Object, public Proto::IMinigameCostContext {
public:
    PlaySlotsMinigameCmdContext(Ref<MetaSimulation> sim, Ref<Proto::ProtoMinigame> minigame)
        : Minigame(std::move(minigame)), BetAmount(Minigame->BaseBetAmount), _sim(std::move(sim)) {}
    static void Describe(DescriptionOf<PlaySlotsMinigameCmdContext>& type);

    Ref<MetaSimulation> Sim() const override { return _sim; }
    int32_t GetBetAmount() const override { return BetAmount; }

    const Ref<Proto::ProtoMinigame> Minigame;
    const int32_t BetAmount;

private:
    Ref<MetaSimulation> _sim;
};
class PlaySlotsMinigameCmd final : public ContextualMetaCommand<PlaySlotsMinigameCmdContext> {
public:
    explicit PlaySlotsMinigameCmd(ProtoRef<Proto::ProtoMinigame> minigame = {}) : Minigame(std::move(minigame)) {}
    static void Describe(DescriptionOf<PlaySlotsMinigameCmd>& type);
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    void PreExecute(Context& context) const override;
    void Apply(Context& context) const override;

    ProtoRef<Proto::ProtoMinigame> Minigame;
};

} // namespace Brackwen::Sim::Meta::Commands
