// The promise of the whole system: a client plays in memory, frame by frame; a server loads the stored state for each
// batch of commands, replays them, and comes to the same state.
#include "QzDeferredSim/commands/CommandHandlerRegistry.h"
#include "QzDeferredSim/commands/SyncSimUpdateCmd.h"
#include "QzDeferredSim/commands/TimeStampedSimCommand.h"
#include "QzDeferredSim/random/LCGRandomAdapter.h"
#include "QzDeferredSim/simulation/Hierarchy.h"
#include "QzDeferredSim/simulation/SimInstanceRef.h"
#include "QzDeferredSim/simulation/SimObject.h"
#include "QzDeferredSim/simulation/SimSubscriber.h"
#include "QzDeferredSim/time/WallClockSimTimePolicy.h"
#include "core/hashing/FNVHasher.h"
#include "runtime/time/ManualClock.h"
#include "serialization/Markup.h"
#include "serialization/SerializationUtil.h"

using namespace Qz;
using namespace Qz::DeferredSim;
using namespace Qz::Serialization;

namespace {

// What may go wrong on the client alone.
enum class Fault { None, ExtraDraw, ChangedAmount, ReusedPlace, UnsyncedAdvance };
Fault sFault = Fault::None;

struct PaidEvent {
    int32_t amount = 0;
    static void Describe(DescriptionOf<PaidEvent>& type);
};
QZ_RECORD(PaidEvent, amount)

// Works on timers, hires helpers by chance, and takes a share when somebody pays.
class Worker : public SimObject, public ISimTimerCallbackHandler {
public:
    static void Describe(DescriptionOf<Worker>& type) {
        type.Base<SimObject>().Implements<ISimTimerCallbackHandler>();
        type.Mark(SerializedType().PostDeserializeRoot(&Worker::Subscribe));
        type.Constructor<>();
        type.Field("_helpers", &Worker::_helpers).Mark(SerializedField());
        type.Field("_share", &Worker::_share).Mark(SerializedField());
        type.Field("_paidUntil", &Worker::_paidUntil).Mark(SerializedField());
        type.Field("_timer", &Worker::_timer).Mark(SerializedField());
    }

    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override {
        const int32_t luck = Sim()->Random()->Range(1, 10);
        if (luck == 1 && _helpers.size() < 3) AddChild(_helpers.emplace_back(New<Worker>()));
        if (luck == 2 && !_helpers.empty()) {
            RemoveFromSimAndHierarchy(_helpers.back());
            _helpers.pop_back();
        }
        if (luck == 3) { // wages up to the moment that the simulation is on its way to
            _share += static_cast<int32_t>((target.Time() - _paidUntil).Ticks() % 1000);
            _paidUntil = target.Time();
        }
        Schedule();
    }

protected:
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override {
        _subscriber.UnsubscribeAll();
        if (oldSim) oldSim->RemoveTimer(_timer);
        if (!newSim) return;
        _paidUntil = newSim->Now();
        Subscribe();
        Schedule();
    }

private:
    void Subscribe() { _subscriber.SubscribeGlobal(Sim()->EventDispatcher(), {this, &Worker::OnPaid}); }
    void OnPaid(const PaidEvent& paid) { _share += Sim()->Random()->Range(0, paid.amount); }
    void Schedule() {
        const int32_t wait = Sim()->Random()->Range(1, 3000);
        _timer = Sim()->ScheduleTimer(Sim()->Now() + TimeSpan::FromMilliseconds(wait), RefTo(this));
    }

    std::vector<Ref<Worker>> _helpers;
    int32_t _share = 0;
    SimTime _paidUntil;
    SimTimerID _timer;
    SimSubscriber _subscriber{*this};
};

class Town : public Simulation {
public:
    explicit Town(const IClock& clock)
        : Simulation(SimID("town"), New<Core::DirectEventDispatcher>(), {},
                     New<WallClockSimTimePolicy>(New<SystemTimeProvider>(clock))) {}
    static void Describe(DescriptionOf<Town>& type) {
        type.Base<Simulation>().Mark(SerializedType());
        type.Field("workers", &Town::workers).Mark(SerializedField());
        type.Field("coins", &Town::coins).Mark(SerializedField());
    }
    int32_t GetStateHash() const override {
        return Core::Hashing::FNVHasher::Create().Combine(coins).Combine(Simulation::GetStateHash()).Hash();
    }

    Dictionary<int32_t, Ref<Worker>> workers;
    int32_t coins = 1000;
};

class TownCmd : public Object, public ISimCommand {
public:
    virtual void Apply(Town& town) = 0;
};
class HireCmd final : public TownCmd {
public:
    explicit HireCmd(int32_t number = 0) : _number(number) {}
    static void Describe(DescriptionOf<HireCmd>& type) {
        type.Implements<ISimCommand>().Mark(SerializedType());
        type.Constructor<>();
        type.Field("_number", &HireCmd::_number).Mark(SerializedField());
    }
    void Apply(Town& town) override { town.AddToSim(town.workers.Add(_number, New<Worker>())); }

private:
    int32_t _number;
};
class FireCmd final : public TownCmd {
public:
    explicit FireCmd(const Ref<Worker>& worker = {}) : _worker(worker) {}
    static void Describe(DescriptionOf<FireCmd>& type) {
        type.Implements<ISimCommand>().Mark(SerializedType());
        type.Constructor<>();
        type.Field("_worker", &FireCmd::_worker).Mark(SerializedField());
    }
    void ResolveSimInstances(Simulation& sim) override { _worker.RequireResolve(sim); }
    void Apply(Town& town) override {
        RemoveFromSimAndHierarchy(_worker.Instance());
        town.workers.RemoveWhere([&](const auto& entry) { return entry.second == _worker.Instance(); });
    }

private:
    SimInstanceRef<Worker> _worker;
};
class PayCmd final : public TownCmd {
public:
    explicit PayCmd(int32_t amount = 0) : _amount(amount) {}
    static void Describe(DescriptionOf<PayCmd>& type) {
        type.Implements<ISimCommand>().Mark(SerializedType());
        type.Constructor<>();
        type.Field("_amount", &PayCmd::_amount).Mark(SerializedField());
    }
    void Apply(Town& town) override {
        town.Publish(PaidEvent{_amount});
        // The first whom luck meets gets a helper of his own: the order of the walk decides who.
        for (const auto& [number, worker] : town.workers)
            if (town.Random()->Range(0, 3) == 0) return void(town.coins -= _amount * number % 7);
    }

private:
    int32_t _amount;
};

std::string Store(const Ref<Town>& town) { return SerializationUtil::SerializeToBase64(town); }
Ref<Town> Load(const std::string& stored, const IClock& clock) {
    auto cache = TypeHandler::Cache::Global()->CreateCache();
    cache->GetHandler(TypeOf<Town>()).hooks.create = [&](const Type&) -> Ref<Object> { return New<Town>(clock); };
    return SerializationUtil::DeserializeFromBase64<Ref<Town>>(stored, cache, true);
}

class Server {
public:
    explicit Server(std::string state) : _state(std::move(state)) {}

    // What differs, or nothing.
    std::string Replay(const std::string& sent) {
        const auto batch = SerializationUtil::DeserializeFromBase64<SimCommandBatch>(sent, true);
        const ManualClock clock(batch.ClientSendTimestamp);
        const Ref<Town> town = Load(_state, clock);
        for (const Ref<TimeStampedSimCommand>& stamped : batch.Commands) {
            town->UpdateTo(stamped->Time());
            const auto command = stamped->Command().As<TownCmd>();
            if (!command) continue; // only brings the time
            command->ResolveSimInstances(*town);
            if (town->GetStateHash() != stamped->StateHashBefore()) return "before " + stamped->ToString();
            town->Process([&] { command->Apply(*town); });
            if (town->GetStateHash() != stamped->StateHashAfter()) return "after " + stamped->ToString();
        }
        _state = Store(town);
        return {};
    }
    const std::string& State() const { return _state; }

private:
    std::string _state;
};

class Client {
public:
    Client() { town->SetRandom(New<LCGRandomAdapter>(New<Core::LCGRandom>(2021))); }

    void Frame() {
        clock.Advance(TimeSpan::FromMilliseconds(16));
        const SimTime target = town->NextUpdateTime();
        Core::Subscriber subscriber;
        bool needsSync = false;
        subscriber.SubscribeGlobal(town->EventDispatcher(), [&](const SimRequiresSyncEvent&) { needsSync = true; });
        town->UpdateTo(target);
        if (needsSync && sFault != Fault::UnsyncedAdvance)
            _commands.push_back(New<TimeStampedSimCommand>(target, New<SyncSimUpdateCmd>(), 0, 0));
    }
    void Do(const Ref<TownCmd>& command) {
        for (const Ref<ISimInstance>& shown : town->SimInstances()) _screen.push_back(shown);
        const SimTime time = clock.UtcNow();
        town->UpdateTo(time);
        const int32_t before = town->GetStateHash();
        town->Process([&] { command->Apply(*town); });
        _commands.push_back(New<TimeStampedSimCommand>(time, command, before, town->GetStateHash()));
    }
    std::string TakeBatch() {
        return SerializationUtil::SerializeToBase64(
            SimCommandBatch{clock.UtcNow(), std::exchange(_commands, {}), "", 0});
    }

    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    Ref<Town> town = New<Town>(clock);

private:
    Array<Ref<TimeStampedSimCommand>> _commands;
    std::vector<Ref<ISimInstance>> _screen; // holds on to whatever it has shown
};

void Spoil(Town& town) {
    if (sFault == Fault::ExtraDraw) town.Process([&] { town.Random()->Long(); });
    if (sFault == Fault::ChangedAmount) ++town.coins;
    if (sFault == Fault::ReusedPlace) { // the newest worker stands where somebody left
        Dictionary<int32_t, Ref<Worker>> others = std::exchange(town.workers, {});
        const auto newest = std::next(others.begin(), static_cast<int32_t>(others.Count()) - 1);
        town.workers.Add(newest->first, newest->second);
        for (const auto& [number, worker] : others) town.workers.TryAdd(number, worker);
    }
}

// Plays 500 commands in batches of 1 to 20. Gives the first difference between client and server.
std::string Play(Fault fault) {
    sFault = fault;
    Client client;
    Server server(Store(client.town));
    Core::LCGRandom script(7);
    for (int32_t done = 0, hired = 0; done < 500;) {
        for (int32_t left = script.Range(1, 20); left > 0; --left, ++done) {
            for (int32_t frames = script.Range(0, 40); frames > 0; --frames) client.Frame();
            const auto& workers = client.town->workers;
            const int32_t choice = script.Range(0, 9);
            if (choice < 4 || workers.Count() < 3)
                client.Do(New<HireCmd>(++hired));
            else if (choice < 7)
                client.Do(New<FireCmd>(std::next(workers.begin(), script.Range(0, 2))->second));
            else
                client.Do(New<PayCmd>(script.Range(1, 50)));
        }
        if (const std::string difference = server.Replay(client.TakeBatch()); !difference.empty()) return difference;
        if (server.State() != Store(client.town)) return "state after " + std::to_string(done);
        if (done > 200) Spoil(*client.town);
        if (done > 250 && done < 300) client.town = Load(server.State(), client.clock); // the player comes back
    }
    return {};
}

} // namespace

TEST(Replay, BringsTheServerToTheClientsState) { EXPECT_EQ(Play(Fault::None), ""); }

TEST(Replay, ShowsWhatDiffers) {
    for (Fault fault : {Fault::ExtraDraw, Fault::ChangedAmount, Fault::ReusedPlace, Fault::UnsyncedAdvance})
        EXPECT_NE(Play(fault), "") << static_cast<int>(fault);
}
