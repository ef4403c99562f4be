#pragma once
// A small game for the end-to-end tests. It uses every part of the framework that real games use. The client executes
// commands immediately, in memory. The server replays them on the state that it has stored.
//
//     TownContent.h      the content: trades, prizes and new towns
//     Town.h             the state of a game, and how it changes over time
//     TownCommands.h     the player's actions
//     TownGame.h         everything that client and server share, such as the stored documents
//     TownClient.h       the client
//     TownServer.h       the server
//     EndToEndTest.cpp   the tests, with client and server in separate processes
//
// A town has coins, and workers who earn more. Workers hire and dismiss helpers at random. Helpers are workers, too.
#include "core/stats/ModifiedValue.h"
#include "core/utilities/ISpendable.h"
#include "endtoend/town/TownContent.h"
#include "runtime/time/Clock.h"
#include "simulation/SimObject.h"
#include "simulation/SimSubscriber.h"
#include "simulation/Simulation.h"
#include "simulation/persistency/PersistencyRef.h"

namespace EndToEnd {

// Makes this process behave like the game's next build, in which three stored types have changed. Must be called before
// any other function of the game.
void BecomeNextBuild();

// Published when the player gives coins to all workers.
struct TreatEvent {
    int32_t most = 0; // maximum amount per worker
    static void Describe(DescriptionOf<TreatEvent>& type);
};

class Worker final : public SimObject, public ISimTimerCallbackHandler {
public:
    explicit Worker(ProtoRef<ProtoTrade> trade = {}) : _trade(std::move(trade)) {}
    static void Describe(DescriptionOf<Worker>& type);

    int32_t Helpers() const { return static_cast<int32_t>(_helpers.size()); }
    FixedPointNumber Savings() const { return _savings; }
    void SendOut(TimeSpan howLong); // the worker returns with some coins for the town

    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

protected:
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    void SubscribeToTreats();
    void OnTreat(const TreatEvent& treat);
    void Work(const AdvanceTarget& target);
    void PlanWork();
    void Hire();
    void Dismiss(); // dismisses the first helper, together with that worker's own helpers

    ProtoRef<ProtoTrade> _trade; // null if a patch has removed the trade
    std::vector<Ref<Worker>> _helpers;
    Ref<FModified> _skill;            // multiplies the wage; null until the first helper is taught
    Ref<AccumulatedQuantity> _lesson; // this helper's contribution to the master's skill
    FixedPointNumber _savings;
    int32_t _age = 0; // stored only by the next build
    SimTime _paidUntil;
    SimTimerID _work, _return;
    SimSubscriber _subscriber{*this};
};

// The player's coins.
class Purse final : public SimObject, public Core::ISpendable, public Core::ICreditable {
public:
    static void Describe(DescriptionOf<Purse>& type);

    std::string GetName() const override { return "coins"; }
    int32_t GetProtoId() const override { return 0; }
    int32_t GetAmount() const override { return _coins; }
    bool CanSpend(int32_t amount) const override { return amount <= _coins; }
    void Spend(int32_t amount) override;
    void Credit(int32_t amount) override { _coins += amount; }

private:
    int32_t _coins = 0;
    int32_t _spent = 0;
    int64_t _spentInAll = 0; // stored by the next build instead of `_spent`
};

class Town final : public Simulation {
public:
    static const SimID cID;

    Town(const IClock& clock, Ref<IProtoResolver> content); // creates an empty town: call Settle, or load a stored one
    static void Describe(DescriptionOf<Town>& type);

    void Settle(int64_t seed); // adds the initial coins and workers
    void MoveIn(const ProtoRef<ProtoTrade>& trade);
    void MoveOut(const Ref<Worker>& worker);

    const Ref<Purse>& Coins() const { return _purse; }
    int32_t Population() const { return Workers.Count(); }
    int32_t GetStateHash() const override;

    Dictionary<int32_t, Ref<Worker>> Workers; // by house number
    std::string DynamicDataHash;              // hash of the content patch that is in use

private:
    Ref<Purse> _purse;
    int32_t _lastHouse = 0;
    std::string _motto = "Many hands"; // no longer stored by the next build
};

// A separate document that refers to objects in the town's document. Its entries are added by TreatCmd.
class Chronicle final : public Object {
public:
    static void Describe(DescriptionOf<Chronicle>& type);

    std::vector<PersistencyRef<Worker>> Richest; // oldest first
};

} // namespace EndToEnd
