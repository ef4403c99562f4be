#pragma once
// Defines a piece of work in the content: its total amount, and the rate at which it gets done (WorkRateCurve.h).
//
//     "build": {"total_work": "10 * Level", "time_unit": "1m", "0": 0, "1": "WorkInput"}
//     "wait": "2h"                                                // or {"total_time": "2h"}
//
//     Ref<ProtoVariableRateCountdown<ITownContext>> _build;       // its expressions see an ITownContext
//
// VariableRateCountdown.h contains the running countdowns.
#include "game/countdowns/WorkRateCurve.h"
#include "simulation/time/SimTimeSpan.h"

#include <numeric>
#include <span>

namespace Brackwen::Sim::Proto {

// The part that doesn't depend on the type of the context.
class AnyProtoVariableRateCountdown : public ProtoWorkRateCurve {
public:
    using WorkInputs = std::span<const FixedPointNumber>;

    static void Describe(DescriptionOf<AnyProtoVariableRateCountdown>& type);
    void Validate(IValidationServices& services) override;

    SimTimeSpan TimeUnit() const noexcept { return _timeUnit; }
    void InitFromTime(TimeSpan time); // sets up a plain wait without inputs

    FixedPointNumber GetTotalWork(const Express::Context& context) const {
        return _totalWork ? _totalWork->Evaluate(context) : FixedPointNumber::One;
    }
    // Returns the time that all the work takes with the given inputs. The result isn't rounded, but a running countdown
    // ends after a whole number of time units.
    SimTimeSpan GetDuration(const Express::Context& context, int32_t numberOfInputs, FixedPointNumber workInput) const;

protected:
    bool ReadKey(ProtoParsingServices& services, std::string_view key, const JsonNode& json) override;

private:
    enum class TimeKeys : uint8_t { None, Unit, Total };

    // Handles both "time_unit" and "total_time". A total time is a single time unit, because the total work is 1.
    void SetTimeUnit(TimeSpan time) { _timeUnit = SimTimeSpan(time).AsUnknownKind(); }

    Ref<Express::AnyCompiledExpression<FixedPointNumber>> _totalWork;
    SimTimeSpan _timeUnit = SimTimeSpan(TimeSpan::FromSeconds(1)).AsUnknownKind();
    TimeKeys _timeKeysRead = TimeKeys::None; // the kind of time key that has been read
};

// The context of countdowns whose expressions don't need one.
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
    SimTimeSpan TotalTime() const // assumes a rate of 1
        requires std::same_as<TContext, NoCountdownContext>
    {
        const FixedPointNumber work = GetTotalWork(New<NoCountdownContext>());
        return SimTimeSpan(SimTimeKind::Unknown, work.MultiplyToLong(TimeUnit().Ticks()));
    }
};

} // namespace Brackwen::Sim::Proto
