#pragma once
// FrameSim is a simulation that advances only when the test calls UpdateTo. Its Things log when one of their timers
// fires, and when they join or leave a simulation.
#include "core/events/Subscriber.h"
#include "runtime/text/Format.h"
#include "serialization/Markup.h"
#include "simulation/SimObject.h"
#include "simulation/Simulation.h"
#include "simulation/random/LCGRandomAdapter.h"
#include "simulation/time/ElapsedTimeSimTimePolicy.h"

namespace Qz::DeferredSim {

inline std::vector<std::string> sLog; // entries since the last TakeLog
inline std::vector<std::string> TakeLog() { return std::exchange(sLog, {}); }

class Thing : public SimObject, public ISimTimerCallbackHandler {
public:
    explicit Thing(std::string name_ = {}) : name(std::move(name_)) {}
    static void Describe(DescriptionOf<Thing>& type) {
        using Serialization::SerializedField;
        type.Base<SimObject>().Implements<ISimTimerCallbackHandler>().Mark(Serialization::SerializedType());
        type.Constructor<>();
        type.Field("name", &Thing::name).Mark(SerializedField());
        type.Field("owned", &Thing::owned).Mark(SerializedField());
        type.Field("drawn", &Thing::drawn).Mark(SerializedField());
    }
    uint32_t ID() const { return InstanceID().RawEncodedID(); }
    std::string ToString() const override { return name; }

    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override {
        sLog.push_back(Format("{0}{1}@{2}", name, dueTimer.TimerID, Sim()->Now().Ticks()));
        if (onTimer) onTimer(dueTimer, target);
    }
    bool WouldStallSimUpdate(const SimTimerID&) const override { return stalls; }

    std::string name;
    std::vector<Ref<Thing>> owned;
    int32_t drawn = 0;

    std::function<void(const SimTimerID&, const AdvanceTarget&)> onTimer;
    bool stalls = false;

protected:
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override {
        sLog.push_back(Format("{0}{1}{2}", name, oldSim ? "-" : "", newSim ? "+" : ""));
    }
};

class FrameSim : public Simulation {
public:
    explicit FrameSim(Ref<AccumulatedElapsedTimeProvider> stopwatch = New<AccumulatedElapsedTimeProvider>())
        : Simulation(SimID("frame_sim"), New<Core::DirectEventDispatcher>(), {},
                     New<ElapsedTimeSimTimePolicy>(stopwatch, 1, 1000)) {}
    static void Describe(DescriptionOf<FrameSim>& type) {
        type.Base<Simulation>().Mark(Serialization::SerializedType());
        type.Constructor<>();
        type.Field("things", &FrameSim::things).Mark(Serialization::SerializedField());
    }
    Ref<Thing> Add(std::string name) { return AddToSim(things.emplace_back(New<Thing>(std::move(name)))); }
    bool UpdateTo(int64_t frame) { return Simulation::UpdateTo(SimTime::FromFrame(frame)); }

    std::vector<Ref<Thing>> things;
};

} // namespace Qz::DeferredSim
