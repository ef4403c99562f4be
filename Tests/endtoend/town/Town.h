#pragma once
// A small game for the end-to-end tests, which uses every part of the framework that real games use. The client plays
// immediately, in memory; the server replays the commands on the state that it has stored.
//
//     TownContent.h      what designers write
//     Town.h             the state of a game, and what happens in it by itself
//     TownCommands.h     what the player does
//     TownGame.h         the stored documents and all else that both sides have
//     TownClient.h       the side that plays
//     TownServer.h       the side that replays
//     EndToEndTest.cpp   a game of 500 commands between two processes
//
// A town has coins, and workers who earn some. At random, they hire and dismiss helpers, who do the same.
#include "core/stats/ModifiedValue.h"
#include "core/utilities/ISpendable.h"
#include "endtoend/town/TownContent.h"
#include "runtime/time/Clock.h"
#include "simulation/SimObject.h"
#include "simulation/SimSubscriber.h"
#include "simulation/Simulation.h"
#include "simulation/persistency/PersistencyRef.h"

namespace EndToEnd {

// Makes this process the next build of the game, in which three of the stored types have changed. Has to be called
// before anything else.
void BecomeNextBuild();

// The player gave something to everybody.
struct TreatEvent {
    int32_t most = 0; // the maximum that anybody gets
    static void Describe(DescriptionOf<TreatEvent>& type);
};

class Worker final : public SimObject, public ISimTimerCallbackHandler {
public:
    explicit Worker(ProtoRef<ProtoTrade> trade = {}) : _trade(std::move(trade)) {}
    static void Describe(DescriptionOf<Worker>& type);

    int32_t Helpers() const { return static_cast<int32_t>(_helpers.size()); }
    FixedPointNumber Savings() const { return _savings; }
    void SendOut(TimeSpan howLong); // the worker comes back with some coins

    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

protected:
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    void Listen();
    void OnTreat(const TreatEvent& treat);
    void Work(const AdvanceTarget& target);
    void PlanWork();
    void Hire();
    void Dismiss(); // dismisses the first helper, together with that worker's own helpers

    ProtoRef<ProtoTrade> _trade; // may be missing: a patch can remove a trade
    std::vector<Ref<Worker>> _helpers;
    Ref<FModified> _skill;            // grows by teaching; null until there was a helper to teach
    Ref<AccumulatedQuantity> _lesson; // what the master's skill gains by this helper
    FixedPointNumber _savings;
    int32_t _age = 0; // only the next build has it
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
    int64_t _spentInAll = 0; // in place of `_spent` in the next build
};

class Town final : public Simulation {
public:
    static const SimID cID;

    Town(const IClock& clock, Ref<IProtoResolver> content); // creates an empty town: call Settle, or load a stored one
    static void Describe(DescriptionOf<Town>& type);

    void Settle(int64_t seed); // adds the coins and workers with which a new town begins
    void MoveIn(const ProtoRef<ProtoTrade>& trade);
    void MoveOut(const Ref<Worker>& worker);

    const Ref<Purse>& Coins() const { return _purse; }
    int32_t Population() const { return Workers.Count(); }
    int32_t GetStateHash() const override;

    Dictionary<int32_t, Ref<Worker>> Workers; // by the number of their house
    std::string DynamicDataHash;              // the hash of the patch in the content

private:
    Ref<Purse> _purse;
    int32_t _lastHouse = 0;
    std::string _motto = "Many hands"; // the next build has no motto
};

// A separate document that refers to objects in the town's document: to the richest worker after each treat.
class Chronicle final : public Object {
public:
    static void Describe(DescriptionOf<Chronicle>& type);

    std::vector<PersistencyRef<Worker>> Richest; // the latest last
};

} // namespace EndToEnd
