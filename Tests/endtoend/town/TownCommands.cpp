#include "endtoend/town/TownCommands.h"

#include "content/compiler/ProtoIDGen.h"
#include "simulation/commands/SyncSimUpdateCmd.h"
#include "simulation/random/RandomPicks.h"

namespace EndToEnd {

using Serialization::SerializedField;
using Serialization::SerializedType;

// Handles any type of town command. The command itself defines its price, its requirements and its effect.
template<class TCommand> class TownCommandHandler final : public TypedSimCommandHandler<TCommand> {
public:
    explicit TownCommandHandler(Ref<IPersistencyStore> store) : _store(std::move(store)) {}

    Ref<Simulation> Sim() const override { return _store->Load<Town>(); }

protected:
    Ref<ICommandProcessingDetails> GetProcessingDetails(const TCommand&) override {
        return New<SimpleCommandProcessingDetails>(CommandSynchronization::RunAfter);
    }
    std::vector<SpendableAndAmount> GetCosts(const TCommand& command) override {
        return {{_store->Load<Town>()->Coins(), command.Price()}};
    }
    bool CanExecuteCommand(const TCommand& command, IFailedPreconditionHandler& failed) override {
        return CanSpend(GetCosts(command), failed) && command.IsPossible(_store->Load<Town>(), failed);
    }
    void Handle(TCommand& command) override {
        const Ref<Town> town = _store->Load<Town>();
        town->Process([&] {
            ApplyCosts(GetCosts(command));
            command.Execute(*town, *_store);
        });
    }

private:
    Ref<IPersistencyStore> _store;
};

void RegisterTownHandlers(CommandHandlerRegistry& registry, const Ref<IPersistencyStore>& store) {
    registry.RegisterHandler(New<SyncSimUpdateCommandHandler>());
    registry.RegisterHandler(New<TownCommandHandler<HireCmd>>(store));
    registry.RegisterHandler(New<TownCommandHandler<DismissCmd>>(store));
    registry.RegisterHandler(New<TownCommandHandler<SendOutCmd>>(store));
    registry.RegisterHandler(New<TownCommandHandler<DrawPrizeCmd>>(store));
    registry.RegisterHandler(New<TownCommandHandler<TreatCmd>>(store));
    registry.RegisterHandler(New<TownCommandHandler<UsePatchCmd>>(store));
}

void HireCmd::Describe(DescriptionOf<HireCmd>& type) {
    type.Implements<ISimCommand>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_trade", &HireCmd::_trade).Mark(SerializedField());
}
bool HireCmd::IsPossible(const Ref<Town>& town, IFailedPreconditionHandler& failed) const {
    return !_trade->Condition || _trade->Condition->CheckRequirements(town, failed.RequirementFailureHandler());
}

void WorkerCmd::Describe(DescriptionOf<WorkerCmd>& type) {
    type.Implements<ISimCommand>().Mark(SerializedType());
    type.Field("_worker", &WorkerCmd::_worker).Mark(SerializedField());
}
void DismissCmd::Describe(DescriptionOf<DismissCmd>& type) {
    type.Base<WorkerCmd>().Mark(SerializedType());
    type.Constructor<>();
}
void SendOutCmd::Describe(DescriptionOf<SendOutCmd>& type) {
    type.Base<WorkerCmd>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_howLong", &SendOutCmd::_howLong).Mark(SerializedField());
}

void DrawPrizeCmd::Describe(DescriptionOf<DrawPrizeCmd>& type) {
    type.Implements<ISimCommand>().Mark(SerializedType());
    type.Constructor<>();
}
void DrawPrizeCmd::Execute(Town& town, IPersistencyStore&) {
    const auto prizes = town.ProtoResolver()->GetByID<ProtoCollection<ProtoPrize>>(ProtoIDGen::Of("prizes"))->Values();
    const Ref<ProtoPrize>& prize =
        *QzUtils::PickRandom(prizes, *town.Random(), [](const auto& each) { return each->Weight; });
    town.Coins()->Credit(prize->Coins);
    if (prize->Winner) town.MoveIn(prize->Winner);
}

void UsePatchCmd::Describe(DescriptionOf<UsePatchCmd>& type) {
    type.Implements<ISimCommand>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("Patch", &UsePatchCmd::Patch).Mark(SerializedField());
}

void TreatCmd::Describe(DescriptionOf<TreatCmd>& type) {
    type.Implements<ISimCommand>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_coins", &TreatCmd::_coins).Mark(SerializedField());
}
void TreatCmd::Execute(Town& town, IPersistencyStore& store) {
    town.Publish(TreatEvent{_coins});
    auto& entries = store.Load<Chronicle>()->Richest;
    const Ref<Worker> last = entries.empty() ? nullptr : entries.back().GetTarget(PersistentLoadOp::ReadOnly);
    Ref<Worker> richest;
    for (const auto& [house, worker] : town.Workers)
        if (worker != last && (!richest || worker->Savings() > richest->Savings())) richest = worker;
    entries.emplace_back(Town::cID.PersistenceID(), richest);
    if (entries.size() > 5) entries.erase(entries.begin());
}

} // namespace EndToEnd
