#pragma once
// Commands that claim an adventure's rewards, and that record which changes to adventures and adventure points the
// player has seen. The debug commands schedule, unlock, complete and expire adventures.
//
//     co_await dispatcher.CheckAndDispatchAsync(New<SeenAdventureUnlockCmd>(adventure));
#include "game/adventures/Adventure.h"
#include "game/commands/SimCommand.h"
#include "simulation/SimInstanceRef.h"

namespace Brackwen::Sim::Meta::Commands {

class AdventureCmd : public MetaCommand {
public:
    explicit AdventureCmd(const Ref<Adventures::Adventure>& adventure = {}) : AdventureRef(adventure) {}
    void ResolveSimInstances(Simulation& sim) override { AdventureRef.RequireResolve(sim); }

    SimInstanceRef<Adventures::Adventure> AdventureRef;
};

class AdventurePointCmd : public MetaCommand {
public:
    explicit AdventurePointCmd(const Ref<Adventures::AdventurePoint>& point = {}) : AdventurePointRef(point) {}
    void ResolveSimInstances(Simulation& sim) override { AdventurePointRef.RequireResolve(sim); }

    SimInstanceRef<Adventures::AdventurePoint> AdventurePointRef;
};

class ClaimAdventureCmd final : public AdventureCmd {
public:
    using AdventureCmd::AdventureCmd;
    static void Describe(DescriptionOf<ClaimAdventureCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class SeenAdventureUnlockCmd final : public AdventureCmd {
public:
    using AdventureCmd::AdventureCmd;
    static void Describe(DescriptionOf<SeenAdventureUnlockCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class SeenAdventureCompletedCmd final : public AdventureCmd {
public:
    using AdventureCmd::AdventureCmd;
    static void Describe(DescriptionOf<SeenAdventureCompletedCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class SeenAdventurePointActivateCmd final : public AdventurePointCmd {
public:
    using AdventurePointCmd::AdventurePointCmd;
    static void Describe(DescriptionOf<SeenAdventurePointActivateCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    bool AlsoSeenUnlocked = false;
};

class SeenAdventurePointUnlockCmd final : public AdventurePointCmd {
public:
    using AdventurePointCmd::AdventurePointCmd;
    static void Describe(DescriptionOf<SeenAdventurePointUnlockCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class SeenAdventurePointCompletedCmd final : public AdventurePointCmd {
public:
    using AdventurePointCmd::AdventurePointCmd;
    static void Describe(DescriptionOf<SeenAdventurePointCompletedCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class DEBUG_ScheduleAdventureCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_ScheduleAdventureCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoAdventure> ProtoAdventureRef;
    bool Persistent = false; // if true, the adventure starts immediately and never expires
    SimTime StartTime, ExpireTime;
};

class DEBUG_UnlockAdventureCmd final : public AdventureCmd {
public:
    using AdventureCmd::AdventureCmd;
    static void Describe(DescriptionOf<DEBUG_UnlockAdventureCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    bool MarkUnlockSeen = false;
};

class DEBUG_UnlockAdventurePointCmd final : public AdventurePointCmd {
public:
    using AdventurePointCmd::AdventurePointCmd;
    static void Describe(DescriptionOf<DEBUG_UnlockAdventurePointCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    bool MarkUnlockSeen = false;
};

class DEBUG_CompleteAdventureCmd final : public AdventureCmd {
public:
    using AdventureCmd::AdventureCmd;
    static void Describe(DescriptionOf<DEBUG_CompleteAdventureCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    bool MarkCompleteSeen = false;
};

class DEBUG_CompleteAdventurePointCmd final : public AdventurePointCmd {
public:
    using AdventurePointCmd::AdventurePointCmd;
    static void Describe(DescriptionOf<DEBUG_CompleteAdventurePointCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    bool MarkCompleteSeen = false;
};

class DEBUG_ExpireAdventureCmd final : public AdventureCmd {
public:
    using AdventureCmd::AdventureCmd;
    static void Describe(DescriptionOf<DEBUG_ExpireAdventureCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

// Not implemented. Only logs a warning.
class DEBUG_CompleteCampaignCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_CompleteCampaignCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
