#pragma once
// A piece of work in the content: how much there is to do, and how fast it goes (WorkRateCurve.h).
//
//     "build": {"total_work": "10 * Level", "time_unit": "1m", "0": 0, "1": "WorkInput"}
//     "wait": "2h"                                                // or {"total_time": "2h"}
//
//     Ref<ProtoVariableRateCountdown<ITownContext>> _build;       // its expressions see an ITownContext
//
// VariableRateCountdown.h runs it.
#include "game/countdowns/WorkRateCurve.h"
#include "simulation/time/SimTimeSpan.h"

#include <numeric>
#include <span>

namespace Brackwen::Sim::Proto {

// The part that is the same for all contexts.
class AnyProtoVariableRateCountdown : public ProtoWorkRateCurve {
public:
    using WorkInputs = std::span<const FixedPointNumber>;

    static void Describe(DescriptionOf<AnyProtoVariableRateCountdown>& type);
    void Validate(IValidationServices& services) override;

    SimTimeSpan TimeUnit() const noexcept { return _timeUnit; }
    void InitFromTime(TimeSpan time); // a plain wait, which takes no inputs

    FixedPointNumber GetTotalWork(const Express::Context& context) const {
        return _totalWork ? _totalWork->Evaluate(context) : FixedPointNumber::One;
    }
    // The time that all the work takes with these inputs. It isn't rounded, but a running countdown ends after a whole
    // number of time units.
    SimTimeSpan GetDuration(const Express::Context& context, int32_t numberOfInputs, FixedPointNumber workInput) const;

protected:
    bool ReadKey(ProtoParsingServices& services, std::string_view key, const JsonNode& json) override;

private:
    enum class TimeKeys : uint8_t { None, Unit, Total };

    // Reads both "time_unit" and "total_time": a total time is a single unit, because the total work is 1 then.
    void SetTimeUnit(TimeSpan time) { _timeUnit = SimTimeSpan(time).AsUnknownKind(); }

    Ref<Express::AnyCompiledExpression<FixedPointNumber>> _totalWork;
    SimTimeSpan _timeUnit = SimTimeSpan(TimeSpan::FromSeconds(1)).AsUnknownKind();
    TimeKeys _read = TimeKeys::None; // the kind of key that was read so far
};

// The context of countdowns whose expressions need none.
class NoCountdownContext final : public Object {
public:
    static void Describe(DescriptionOf<NoCountdownContext>& type);
};

template<class TContext = NoCountdownContext>
class ProtoVariableRateCountdown final : public AnyProtoVariableRateCountdown {
public:
    using Context = Express::ContextOf<TContext>;

    static void Describe(DescriptionOf<ProtoVariableRateCountdown>& type) {
        DescribeFor(type, TypeOf<TContext>(), TypeOf<AnyProtoVariableRateCountdown>(),
                    &NewObject<ProtoVariableRateCountdown>);
    }

    FixedPointNumber GetTotalWork(const Context& context) const {
        return AnyProtoVariableRateCountdown::GetTotalWork(context);
    }
    SimTimeSpan GetDuration(const Context& context, int32_t numberOfInputs, FixedPointNumber workInput) const {
        return AnyProtoVariableRateCountdown::GetDuration(context, numberOfInputs, workInput);
    }
    SimTimeSpan GetDuration(const Context& context, WorkInputs inputs) const {
        return GetDuration(context, static_cast<int32_t>(inputs.size()),
                           std::accumulate(inputs.begin(), inputs.end(), FixedPointNumber::Zero));
    }
    SimTimeSpan TotalTime() const // if the rate is always 1
        requires std::same_as<TContext, NoCountdownContext>
    {
        const FixedPointNumber work = GetTotalWork(New<NoCountdownContext>());
        return SimTimeSpan(SimTimeKind::Unknown, work.MultiplyToLong(TimeUnit().Ticks()));
    }
};

} // namespace Brackwen::Sim::Proto
