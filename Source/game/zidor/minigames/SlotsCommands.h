#pragma once
// The commands for playing a slot machine: start the machine on the first visit, set the bet, and spin.
//
//     "meta_sim_commands": {"play_slots_minigame": {"costs": [{"ref": "Minigame.CostPerPlay"}]}}
#include "game/commands/SimCommand.h"
#include "game/zidor/minigames/Minigames.h"

namespace Brackwen::Sim::Meta::Commands {

struct PlaySlotsQuest { // published after each spin, for quests
    Ref<ProtoMinigame> Minigame;
    int32_t BetAmount = 0;
    static void Describe(DescriptionOf<PlaySlotsQuest>& type);
};

// Also the context for the requirements that unlock a minigame.
class StartSlotMachineCmdContext : public MetaSimContext {
public:
    StartSlotMachineCmdContext(Ref<MetaSimulation> sim, Ref<ProtoMinigame> minigame)
        : MetaSimContext(std::move(sim)), Minigame(std::move(minigame)) {}
    static void Describe(DescriptionOf<StartSlotMachineCmdContext>& type);

    const Ref<ProtoMinigame> Minigame;
};
class StartSlotMachineCmd final : public ContextualMetaCommand<StartSlotMachineCmdContext> {
public:
    explicit StartSlotMachineCmd(ProtoRef<ProtoMinigame> minigame = {}) : Minigame(std::move(minigame)) {}
    static void Describe(DescriptionOf<StartSlotMachineCmd>& type);
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void Apply(Context& context) const override;

    ProtoRef<ProtoMinigame> Minigame;
};

class SetSlotsBetLevelCmdContext final : public StartSlotMachineCmdContext {
public:
    SetSlotsBetLevelCmdContext(Ref<MetaSimulation> sim, Ref<ProtoMinigame> minigame, int32_t betLevel)
        : StartSlotMachineCmdContext(std::move(sim), std::move(minigame)), BetLevel(betLevel) {}
    static void Describe(DescriptionOf<SetSlotsBetLevelCmdContext>& type);

    const int32_t BetLevel;
};
class SetSlotsBetLevelCmd final : public ContextualMetaCommand<SetSlotsBetLevelCmdContext> {
public:
    explicit SetSlotsBetLevelCmd(ProtoRef<ProtoMinigame> minigame = {}, int32_t betLevel = 0)
        : Minigame(std::move(minigame)), BetLevel(betLevel) {}
    static void Describe(DescriptionOf<SetSlotsBetLevelCmd>& type);
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void Apply(Context& context) const override;

    ProtoRef<ProtoMinigame> Minigame;
    int32_t BetLevel; // an index into the payout multipliers
};

class PlaySlotsMinigameCmdContext final : public Object, public IMinigameCostContext {
public:
    PlaySlotsMinigameCmdContext(Ref<MetaSimulation> sim, Ref<ProtoMinigame> minigame, int32_t betAmount)
        : Minigame(std::move(minigame)), BetAmount(betAmount), _sim(std::move(sim)) {}
    static void Describe(DescriptionOf<PlaySlotsMinigameCmdContext>& type);

    Ref<MetaSimulation> Sim() const override { return _sim; }
    int32_t GetBetAmount() const override { return BetAmount; }

    const Ref<ProtoMinigame> Minigame;
    const int32_t BetAmount;

private:
    Ref<MetaSimulation> _sim;
};
class PlaySlotsMinigameCmd final : public ContextualMetaCommand<PlaySlotsMinigameCmdContext> {
public:
    explicit PlaySlotsMinigameCmd(ProtoRef<ProtoMinigame> minigame = {}) : Minigame(std::move(minigame)) {}
    static void Describe(DescriptionOf<PlaySlotsMinigameCmd>& type);
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    void PreExecute(Context& context) const override;
    void Apply(Context& context) const override;

    ProtoRef<ProtoMinigame> Minigame;
};

class SeenSlotUnlockCmd final : public MetaCommand {
public:
    explicit SeenSlotUnlockCmd(ProtoRef<ProtoMinigame> slot = {}) : Slot(std::move(slot)) {}
    static void Describe(DescriptionOf<SeenSlotUnlockCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoMinigame> Slot;
};

} // namespace Brackwen::Sim::Meta::Commands
