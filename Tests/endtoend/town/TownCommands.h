#pragma once
// The player's actions. The client executes each command and sends it to the server, where it is executed again.
//
//     RegisterTownHandlers(*registry, store);
//     if (handler->CanExecuteCommand(*command, failed)) handler->Handle(*command);
#include "endtoend/town/Town.h"
#include "simulation/SimInstanceRef.h"
#include "simulation/commands/CommandHandlerRegistry.h"

namespace EndToEnd {

class TownCmd : public Object, public ISimCommand {
public:
    virtual int32_t Price() const { return 0; }
    virtual bool IsPossible(const Ref<Town>& town, IFailedPreconditionHandler& failed) const { return true; }
    virtual void Execute(Town& town, IPersistencyStore& store) = 0; // called after the price has been paid
};

class HireCmd final : public TownCmd {
public:
    explicit HireCmd(ProtoRef<ProtoTrade> trade = {}) : _trade(std::move(trade)) {}
    static void Describe(DescriptionOf<HireCmd>& type);

    int32_t Price() const override { return _trade->Price; }
    bool IsPossible(const Ref<Town>& town, IFailedPreconditionHandler& failed) const override;
    void Execute(Town& town, IPersistencyStore& store) override { town.MoveIn(_trade); }

private:
    ProtoRef<ProtoTrade> _trade;
};

// Base class of commands that affect a single worker.
class WorkerCmd : public TownCmd {
public:
    static void Describe(DescriptionOf<WorkerCmd>& type);
    void ResolveSimInstances(Simulation& sim) override { _worker.RequireResolve(sim); }

protected:
    explicit WorkerCmd(const Ref<Worker>& worker) : _worker(worker) {}
    SimInstanceRef<Worker> _worker;
};

class DismissCmd final : public WorkerCmd {
public:
    explicit DismissCmd(const Ref<Worker>& worker = {}) : WorkerCmd(worker) {}
    static void Describe(DescriptionOf<DismissCmd>& type);
    void Execute(Town& town, IPersistencyStore& store) override { town.MoveOut(_worker.Instance()); }
};

class SendOutCmd final : public WorkerCmd {
public:
    explicit SendOutCmd(const Ref<Worker>& worker = {}, TimeSpan howLong = {}) : WorkerCmd(worker), _howLong(howLong) {}
    static void Describe(DescriptionOf<SendOutCmd>& type);
    void Execute(Town& town, IPersistencyStore& store) override { _worker.Instance()->SendOut(_howLong); }

private:
    TimeSpan _howLong;
};

class DrawPrizeCmd final : public TownCmd {
public:
    static void Describe(DescriptionOf<DrawPrizeCmd>& type);
    int32_t Price() const override { return 10; }
    void Execute(Town& town, IPersistencyStore& store) override;
};

// Gives coins to all workers, then adds the richest one to the Chronicle. The worker in the latest entry is skipped.
class TreatCmd final : public TownCmd {
public:
    explicit TreatCmd(int32_t coins = 0) : _coins(coins) {}
    static void Describe(DescriptionOf<TreatCmd>& type);
    int32_t Price() const override { return _coins; }
    void Execute(Town& town, IPersistencyStore& store) override;

private:
    int32_t _coins;
};

// Tells the server that the client has changed its content patch.
class UsePatchCmd final : public TownCmd {
public:
    explicit UsePatchCmd(std::string patch = {}) : Patch(std::move(patch)) {}
    static void Describe(DescriptionOf<UsePatchCmd>& type);
    void Execute(Town& town, IPersistencyStore& store) override { town.DynamicDataHash = Patch; }

    std::string Patch;
};

void RegisterTownHandlers(CommandHandlerRegistry& registry, const Ref<IPersistencyStore>& store);

} // namespace EndToEnd
