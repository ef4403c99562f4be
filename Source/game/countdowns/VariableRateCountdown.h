#pragma once
// A countdown for work that is done by the resources assigned to it: the more resources, the sooner it ends.
//
//     VariableRateCountdownDrivenByProto<ITownContext> build(proto, context, sim->Now(), {{workInput}});
//     build.AddResource(anotherInput, sim->Now());
//     if (build.IsDone(sim->Now())) …
//     build.GetTimeRemaining(sim->Now())
//
// A countdown doesn't read a clock: callers pass in the time. It always ends a whole number of time units after its
// last change. All times are simulation times, so the client and the server agree on every tick.
#include "game/countdowns/ProtoVariableRateCountdown.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim {

class VariableRateCountdownBase : public Object {
public:
    using WorkInputs = std::span<const FixedPointNumber>;

    static void Describe(DescriptionOf<VariableRateCountdownBase>& type);

    virtual const IWorkRateCurve& RateCurve() const = 0;
    int32_t NumberOfInputs() const noexcept { return _numberOfInputs; }
    FixedPointNumber WorkInput() const noexcept { return _workInput; }
    FixedPointNumber Rate() const noexcept { return _rate; }
    FixedPointNumber LastCalculatedWorkRemaining() const noexcept { return _lastValue; }
    SimTimeSpan TimeUnit() const noexcept { return _timeUnit; }
    SimTime StartTime() const noexcept { return _startTime; }
    SimTime LastUpdateTime() const noexcept { return _lastTime; }
    SimTime ProjectedCompletionTime() const noexcept { return _completeTime; } // SimTime::MaxValue if it never ends

    bool IsActive() const { return _rate > 0; }
    bool IsDone(SimTime now) const { return now >= _completeTime; }
    FixedPointNumber GetWorkRemaining(SimTime now) const;
    SimTimeSpan GetTimeRemaining(SimTime now) const; // SimTimeSpan::MaxValue if it never ends
    SimTimeSpan GetTimeRemaining(SimTime now, FixedPointNumber modifiedRate) const;

    void AddResource(FixedPointNumber input, SimTime now) { AddResources({&input, 1}, now); }
    void AddResources(WorkInputs inputs, SimTime now);
    void RemoveResource(FixedPointNumber input, SimTime now);
    void RemoveResources(WorkInputs inputs, SimTime now);
    void RemoveAllResources(SimTime now) { UpdateAllResources({}, now); }
    void UpdateAllResources(WorkInputs inputs, SimTime now); // replaces all previous inputs

    void UpdateToTime(SimTime now);
    void SetWork(FixedPointNumber newTotalWork, SimTime now);
    void AddWork(FixedPointNumber deltaWork, SimTime now);
    void SkipWork(SimTimeSpan time, SimTime now); // completes the work of the given time span immediately

protected:
    void Init(SimTimeSpan timeUnit, FixedPointNumber totalWork, SimTime now, WorkInputs inputs);

private:
    void SetInputs(int32_t numberOfInputs, FixedPointNumber workInput);
    void RemoveInputs(int32_t numberOfInputs, FixedPointNumber workInput, SimTime now, std::string_view error);
    SimTimeSpan GetTimeSpan(FixedPointNumber work, FixedPointNumber rate) const;
    bool UpdateCompleteTime();
    void CompleteIfDone(SimTime now);

    int32_t _numberOfInputs = 0;
    FixedPointNumber _workInput, _rate;
    FixedPointNumber _lastValue; // the work remaining at _lastTime
    SimTimeSpan _timeUnit;
    SimTime _startTime, _lastTime, _completeTime;
};

// A countdown that doesn't store its curve. Its owner must set the curve again after loading.
class VariableRateCountdown final : public VariableRateCountdownBase {
public:
    VariableRateCountdown() = default; // for deserialization
    VariableRateCountdown(Ref<IWorkRateCurve> curve, SimTimeSpan timeUnit, FixedPointNumber totalWork, SimTime now,
                          WorkInputs inputs = {})
        : _rateCurve(std::move(curve)) {
        Init(timeUnit, totalWork, now, inputs);
    }
    static void Describe(DescriptionOf<VariableRateCountdown>& type);

    const IWorkRateCurve& RateCurve() const override { return *_rateCurve; }
    void SetRateCurve(Ref<IWorkRateCurve> curve) { _rateCurve = std::move(curve); }

private:
    Ref<IWorkRateCurve> _rateCurve;
};

template<class TContext = NoCountdownContext>
class VariableRateCountdownDrivenByProto final : public VariableRateCountdownBase {
public:
    using Template = ProtoVariableRateCountdown<TContext>;

    VariableRateCountdownDrivenByProto() = default; // for deserialization
    VariableRateCountdownDrivenByProto(const Ref<Template>& proto, const Ref<TContext>& context, SimTime now,
                                       WorkInputs inputs = {})
        : _proto(proto) {
        Init(proto->TimeUnit(), proto->GetTotalWork(context), now, inputs);
    }
    static void Describe(DescriptionOf<VariableRateCountdownDrivenByProto>& type) {
        type.template Base<VariableRateCountdownBase>().Mark(Serialization::SerializedType());
        type.template Constructor<>();
        type.Field("_proto", &VariableRateCountdownDrivenByProto::_proto).Mark(Serialization::SerializedField());
    }

    Ref<Template> Proto() const { return _proto.Proto(); }
    const IWorkRateCurve& RateCurve() const override { return *_proto.Get(); }

private:
    ProtoRef<Template> _proto;
};

} // namespace Brackwen::Sim
