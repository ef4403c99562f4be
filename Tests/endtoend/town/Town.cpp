#include "endtoend/town/Town.h"

#include "content/compiler/ProtoIDGen.h"
#include "core/hashing/FNVHasher.h"
#include "simulation/Hierarchy.h"
#include "simulation/random/LCGRandomAdapter.h"
#include "simulation/time/WallClockSimTimePolicy.h"

namespace EndToEnd {

using Serialization::SerializedField;
using Serialization::SerializedType;

QZ_RECORD(TreatEvent, most)

void Worker::Describe(DescriptionOf<Worker>& type) {
    type.Base<SimObject>().Implements<ISimTimerCallbackHandler>();
    type.Mark(SerializedType().PostDeserializeRoot(&Worker::Listen));
    type.Constructor<>();
    type.Field("_trade", &Worker::_trade).Mark(SerializedField());
    type.Field("_helpers", &Worker::_helpers).Mark(SerializedField());
    type.Field("_savings", &Worker::_savings).Mark(SerializedField());
    type.Field("_paidUntil", &Worker::_paidUntil).Mark(SerializedField());
    type.Field("_work", &Worker::_work).Mark(SerializedField());
    type.Field("_return", &Worker::_return).Mark(SerializedField());
    type.Property("Helpers", &Worker::Helpers); // for the expressions of the content
}

void Worker::OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {
    _subscriber.UnsubscribeAll();
    if (oldSim) {
        oldSim->RemoveTimer(_work);
        oldSim->RemoveTimer(_return);
    }
    if (!newSim) return;
    _paidUntil = newSim->Now();
    Listen();
    PlanWork();
}

void Worker::Listen() { _subscriber.SubscribeGlobal(Sim()->EventDispatcher(), {this, &Worker::OnTreat}); }
void Worker::OnTreat(const TreatEvent& treat) { _savings += Sim()->Random()->Range(0, treat.most); }

void Worker::PlanWork() {
    const int32_t wait = Sim()->Random()->Range(1, 3000);
    _work = Sim()->ScheduleTimer(Sim()->Now() + TimeSpan::FromMilliseconds(wait), RefTo(this));
}

void Worker::SendOut(TimeSpan howLong) {
    Sim()->RemoveTimer(_return);
    _return = Sim()->ScheduleTimer(Sim()->Now() + howLong, RefTo(this));
}

void Worker::OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) {
    if (dueTimer == _work) return Work(target);
    const int32_t found = Sim()->Random()->Range(1, 50);
    Sim().Cast<Town>()->Coins()->Credit(found);
}

void Worker::Work(const AdvanceTarget& target) {
    const int32_t luck = Sim()->Random()->Range(1, 10);
    if (luck == 1 && _trade && _trade->Apprentice && Helpers() < 3)
        AddChild(_helpers.emplace_back(New<Worker>(_trade->Apprentice)));
    if (luck == 2 && !_helpers.empty()) {
        RemoveFromSimAndHierarchy(_helpers.back());
        _helpers.pop_back();
    }
    if (luck > 7 && _trade) { // he is paid up to the moment that the game is on its way to
        const int64_t milliseconds = (target.Time() - _paidUntil).Ticks() / TimeSpan::cTicksPerMillisecond;
        _savings += _trade->Wage->Evaluate(this) * FixedPointNumber::Divide(milliseconds, 1000);
        _paidUntil = target.Time();
    }
    PlanWork();
}

void Purse::Describe(DescriptionOf<Purse>& type) {
    type.Base<SimObject>().Implements<ISpendable>().Implements<ICreditable>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_coins", &Purse::_coins).Mark(SerializedField());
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

// Whatever matters and isn't a random number or an object of its own.
int32_t Town::GetStateHash() const {
    return Hashing::FNVHasher::Create().Combine(_purse->GetAmount()).Combine(Simulation::GetStateHash()).Hash();
}

void Chronicle::Describe(DescriptionOf<Chronicle>& type) {
    type.Mark(SerializedType());
    type.Constructor<>();
    type.Field("Richest", &Chronicle::Richest).Mark(SerializedField());
}

} // namespace EndToEnd
