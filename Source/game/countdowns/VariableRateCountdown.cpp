#include "game/countdowns/VariableRateCountdown.h"

#include "core/logging/QzLogger.h"

namespace Brackwen::Sim {

void VariableRateCountdownBase::Describe(DescriptionOf<VariableRateCountdownBase>& type) {
    using Self = VariableRateCountdownBase;
    type.Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, _numberOfInputs, _workInput, _rate, _lastValue, _timeUnit, _startTime, _lastTime,
            _completeTime)
}

void VariableRateCountdown::Describe(DescriptionOf<VariableRateCountdown>& type) {
    type.Base<VariableRateCountdownBase>().Mark(Serialization::SerializedType());
    type.Constructor<>();
}

static FixedPointNumber SumOf(VariableRateCountdownBase::WorkInputs inputs) {
    return std::accumulate(inputs.begin(), inputs.end(), FixedPointNumber::Zero);
}

void VariableRateCountdownBase::Init(SimTimeSpan timeUnit, FixedPointNumber totalWork, SimTime now, WorkInputs inputs) {
    _timeUnit = timeUnit;
    _lastValue = totalWork;
    _startTime = _lastTime = now;
    SetInputs(static_cast<int32_t>(inputs.size()), SumOf(inputs));
}

void VariableRateCountdownBase::SetInputs(int32_t numberOfInputs, FixedPointNumber workInput) {
    _numberOfInputs = numberOfInputs;
    _workInput = workInput;
    _rate = RateCurve().GetRate(numberOfInputs, workInput);
    UpdateCompleteTime();
}

FixedPointNumber VariableRateCountdownBase::GetWorkRemaining(SimTime now) const {
    if (_lastValue <= 0 || now >= _completeTime) return {};
    if (_rate == 0 || _timeUnit.Ticks() == 0) return _lastValue;
    const int64_t done = _rate.MultiplyToLong((now - _lastTime).Ticks());
    return FixedPointNumber::Max(_lastValue - FixedPointNumber::Divide(done, _timeUnit.Ticks()), {});
}

SimTimeSpan VariableRateCountdownBase::GetTimeRemaining(SimTime now) const {
    if (_completeTime == SimTime::MaxValue) return SimTimeSpan::MaxValue.As(now.Kind());
    return now < _completeTime ? _completeTime - now : SimTimeSpan(now.Kind());
}

SimTimeSpan VariableRateCountdownBase::GetTimeRemaining(SimTime now, FixedPointNumber modifiedRate) const {
    return modifiedRate > 0 ? GetTimeSpan(GetWorkRemaining(now), modifiedRate) : SimTimeSpan::MaxValue.As(now.Kind());
}

// Returns how long the work takes, rounded up to whole time units, or SimTimeSpan::MaxValue if that is out of range.
SimTimeSpan VariableRateCountdownBase::GetTimeSpan(FixedPointNumber work, FixedPointNumber rate) const {
    if (_timeUnit.Ticks() == 0) return _timeUnit;
    const int64_t max = std::min(FixedPointNumber::MaxValueToLong, SimTimeSpan::MaxTicks / _timeUnit.Ticks());
    if (work.Raw() / rate.Raw() >= max) return SimTimeSpan::MaxValue.As(_timeUnit.Kind());
    return SimTimeSpan(_timeUnit.Kind(), FixedPointNumber::Ceil(work / rate).ToLong() * _timeUnit.Ticks());
}

// Returns false and changes nothing if no work is left.
bool VariableRateCountdownBase::UpdateCompleteTime() {
    if (_lastValue <= 0) return false;
    const SimTimeSpan left = _rate > 0 ? GetTimeSpan(_lastValue, _rate) : SimTimeSpan::MaxValue;
    const bool neverCompletes = left.Ticks() >= SimTime::MaxTicks - _lastTime.Ticks() || left == SimTimeSpan::MaxValue;
    _completeTime = neverCompletes ? SimTime::MaxValue.As(_lastTime.Kind()) : _lastTime + left;
    return true;
}

void VariableRateCountdownBase::CompleteIfDone(SimTime now) {
    if (!UpdateCompleteTime()) _completeTime = now;
}

void VariableRateCountdownBase::UpdateToTime(SimTime now) {
    _lastValue = GetWorkRemaining(now);
    _lastTime = now;
}

void VariableRateCountdownBase::AddResources(WorkInputs inputs, SimTime now) {
    UpdateToTime(now);
    SetInputs(_numberOfInputs + static_cast<int32_t>(inputs.size()), _workInput + SumOf(inputs));
}

void VariableRateCountdownBase::UpdateAllResources(WorkInputs inputs, SimTime now) {
    UpdateToTime(now);
    SetInputs(static_cast<int32_t>(inputs.size()), SumOf(inputs));
}

void VariableRateCountdownBase::RemoveResource(FixedPointNumber input, SimTime now) {
    RemoveInputs(1, input, now,
                 "attempted to remove a resource from a task that does not have work input allocated for it");
}

void VariableRateCountdownBase::RemoveResources(WorkInputs inputs, SimTime now) {
    RemoveInputs(static_cast<int32_t>(inputs.size()), SumOf(inputs), now,
                 "attempted to remove resources from a task that does not have work input allocated for them");
}

// Treats a remaining work input as zero if it is within the rounding error.
void VariableRateCountdownBase::RemoveInputs(int32_t numberOfInputs, FixedPointNumber workInput, SimTime now,
                                             std::string_view error) {
    static constexpr FixedPointNumber cTolerance = FixedPointNumber::CreateRaw(32);
    UpdateToTime(now);
    const int32_t inputsLeft = _numberOfInputs - numberOfInputs;
    const FixedPointNumber workLeft = _workInput - workInput;
    if (workLeft < -cTolerance || inputsLeft < 0) QzLogger::LogError("VariableRateCountdown", "{0}", error);
    SetInputs(std::max(inputsLeft, 0), workLeft < cTolerance ? FixedPointNumber::Zero : workLeft);
}

void VariableRateCountdownBase::SkipWork(SimTimeSpan time, SimTime now) {
    _lastValue = GetWorkRemaining(now + time);
    _lastTime = now;
    CompleteIfDone(now);
}

void VariableRateCountdownBase::SetWork(FixedPointNumber newTotalWork, SimTime now) {
    _lastValue = newTotalWork;
    _lastTime = now;
    CompleteIfDone(now);
}

void VariableRateCountdownBase::AddWork(FixedPointNumber deltaWork, SimTime now) {
    UpdateToTime(now);
    _lastValue = FixedPointNumber::Max(_lastValue + deltaWork, {});
    CompleteIfDone(now);
}

} // namespace Brackwen::Sim
