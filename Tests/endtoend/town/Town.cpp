#include "endtoend/town/Town.h"

#include "content/compiler/ProtoIDGen.h"
#include "core/hashing/FNVHasher.h"
#include "simulation/Hierarchy.h"
#include "simulation/random/LCGRandomAdapter.h"
#include "simulation/time/WallClockSimTimePolicy.h"

namespace EndToEnd {

using Serialization::SerializedField;
using Serialization::SerializedType;

static bool sIsNextBuild = false;
void BecomeNextBuild() { sIsNextBuild = true; }

QZ_RECORD(TreatEvent, most)

void Worker::Describe(DescriptionOf<Worker>& type) {
    type.Base<SimObject>().Implements<ISimTimerCallbackHandler>();
    type.Mark(SerializedType().PostDeserializeRoot(&Worker::SubscribeToTreats));
    type.Constructor<>();
    type.Field("_trade", &Worker::_trade).Mark(SerializedField());
    type.Field("_helpers", &Worker::_helpers).Mark(SerializedField());
    type.Field("_skill", &Worker::_skill).Mark(SerializedField());
    type.Field("_lesson", &Worker::_lesson).Mark(SerializedField());
    type.Field("_savings", &Worker::_savings).Mark(SerializedField());
    type.Field("_paidUntil", &Worker::_paidUntil).Mark(SerializedField());
    type.Field("_work", &Worker::_work).Mark(SerializedField());
    type.Field("_return", &Worker::_return).Mark(SerializedField());
    if (sIsNextBuild) type.Field("_age", &Worker::_age).Mark(SerializedField());
    type.Property("Helpers", &Worker::Helpers); // used by expressions in the content
}

void Worker::OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {
    _subscriber.UnsubscribeAll();
    if (oldSim) {
        oldSim->RemoveTimer(_work);
        oldSim->RemoveTimer(_return);
        if (_lesson) _lesson->Remove();
    }
    if (!newSim) return;
    _paidUntil = newSim->Now();
    SubscribeToTreats();
    PlanWork();
}

void Worker::SubscribeToTreats() { _subscriber.SubscribeGlobal(Sim()->EventDispatcher(), {this, &Worker::OnTreat}); }
void Worker::OnTreat(const TreatEvent& treat) {
    _savings += Sim()->Random()->Range(0, treat.most);
    const int32_t luck = Sim()->Random()->Range(1, 6);
    if (luck == 1) Hire();
    if (luck == 2) Dismiss();
}

void Worker::PlanWork() {
    const int32_t wait = Sim()->Random()->Range(1, 3000);
    _work = Sim()->ScheduleTimer(Sim()->Now() + TimeSpan::FromMilliseconds(wait), RefTo(this));
}

// The worker returns after `howLong`, or when the next work is due, whichever is earlier.
void Worker::SendOut(TimeSpan howLong) {
    Sim()->RemoveTimer(_return);
    _return = Sim()->ScheduleTimer(std::min(Sim()->Now() + howLong, _work.DueTime), RefTo(this));
}

// Called when the worker's next work or return is due. Whichever comes first cancels the other.
void Worker::OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) {
    Sim()->RemoveTimer(dueTimer == _work ? _return : _work);
    if (dueTimer == _work) return Work(target);
    Sim().Cast<Town>()->Coins()->Credit(Sim()->Random()->Range(1, 50));
    PlanWork();
}

// Throws if the trade's wage can't be calculated. In this case, no further work is scheduled.
void Worker::Work(const AdvanceTarget& target) {
    const int32_t luck = Sim()->Random()->Range(1, 10);
    if (luck == 1) Hire();
    if (luck == 2) Dismiss();
    if (luck > 7 && _trade) { // pays the wage up to the time to which the simulation advances
        const int64_t milliseconds = (target.Time() - _paidUntil).Ticks() / TimeSpan::cTicksPerMillisecond;
        const FixedPointNumber wage =
            _trade->Wage->Evaluate(this) * (_skill ? _skill->Current() : FixedPointNumber::One);
        _savings += wage * FixedPointNumber::Divide(milliseconds, 1000);
        _paidUntil = target.Time();
        Sim().Cast<Town>()->Coins()->Credit(static_cast<int32_t>(wage)); // the town's share
    }
    PlanWork();
}

void Worker::Hire() {
    if (!_trade || !_trade->Apprentice || Helpers() == 3) return;
    const Ref<Worker> helper = _helpers.emplace_back(New<Worker>(_trade->Apprentice));
    if (_trade->Teaches != 0) {
        static constexpr EAccumulatorOp cOps[] = {EAccumulatorOp::Multiply};
        if (!_skill) _skill = New<FModified>(FixedPointNumber::One, cOps);
        helper->_lesson = _skill->AddToAccumulator(0, _trade->Teaches);
    }
    AddChild(helper);
}

void Worker::Dismiss() {
    if (_helpers.empty()) return;
    RemoveFromSimAndHierarchy(_helpers.front());
    _helpers.erase(_helpers.begin());
}

void Purse::Describe(DescriptionOf<Purse>& type) {
    type.Base<SimObject>().Implements<ISpendable>().Implements<ICreditable>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_coins", &Purse::_coins).Mark(SerializedField());
    if (sIsNextBuild)
        type.Field("_spent", &Purse::_spentInAll).Mark(SerializedField());
    else
        type.Field("_spent", &Purse::_spent).Mark(SerializedField());
}

void Purse::Spend(int32_t amount) {
    _coins -= amount;
    _spent += amount;
    _spentInAll += amount;
}

const SimID Town::cID("town");

Town::Town(const IClock& clock, Ref<IProtoResolver> content)
    : Simulation(cID, New<DirectEventDispatcher>(), std::move(content),
                 New<WallClockSimTimePolicy>(New<SystemTimeProvider>(clock))) {}

void Town::Describe(DescriptionOf<Town>& type) {
    type.Base<Simulation>().Mark(SerializedType());
    type.Field("_purse", &Town::_purse).Mark(SerializedField());
    type.Field("Workers", &Town::Workers).Mark(SerializedField());
    type.Field("_lastHouse", &Town::_lastHouse).Mark(SerializedField());
    type.Field("_dynamicDataHash", &Town::DynamicDataHash).Mark(SerializedField());
    if (!sIsNextBuild) type.Field("_motto", &Town::_motto).Mark(SerializedField());
    type.Property("Population", &Town::Population);
}

void Town::Settle(int64_t seed) {
    SetRandom(New<LCGRandomAdapter>(New<LCGRandom>(seed)));
    Process([&] {
        const auto beginning = ProtoResolver()->GetByID<ProtoNewTown>(ProtoIDGen::Of("new_town"));
        _purse = AddToSim(New<Purse>());
        _purse->Credit(beginning->Coins);
        for (const ProtoRef<ProtoTrade>& trade : beginning->Trades) MoveIn(trade);
    });
}

void Town::MoveIn(const ProtoRef<ProtoTrade>& trade) { AddToSim(Workers.Add(++_lastHouse, New<Worker>(trade))); }

void Town::MoveOut(const Ref<Worker>& worker) {
    RemoveFromSimAndHierarchy(worker);
    Workers.RemoveWhere([&](const auto& home) { return home.second == worker; });
}

// The base class hashes the random generator and the ids of all objects. A town's hash also includes its coins.
int32_t Town::GetStateHash() const {
    return Hashing::FNVHasher::Create().Combine(_purse->GetAmount()).Combine(Simulation::GetStateHash()).Hash();
}

void Chronicle::Describe(DescriptionOf<Chronicle>& type) {
    type.Mark(SerializedType());
    type.Constructor<>();
    type.Field("Richest", &Chronicle::Richest).Mark(SerializedField());
}

} // namespace EndToEnd
