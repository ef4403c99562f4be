#include "game/countdowns/ProtoVariableRateCountdown.h"

#include "content/JsonReaders.h"
#include "content/ProtoParsingServices.h"

namespace Brackwen::Sim::Proto {

void NoCountdownContext::Describe(DescriptionOf<NoCountdownContext>&) {}

// Reads a countdown from a dictionary or a plain time span.
static bool ReadCountdown(const JsonNode& json, const Storage& storage, void* at) {
    TimeSpan time;
    const bool isTime = json.GetValue(time);
    if (!isTime && !json.IsDictionary()) return false;
    const auto made = json.Services().CreateProto(*storage.type, json.JsonPath()).Cast<AnyProtoVariableRateCountdown>();
    if (isTime)
        made->InitFromTime(time);
    else
        json.Services().InitFromJson(*made, json);
    storage.ref->set(at, made.AsObject());
    return true;
}

void AnyProtoVariableRateCountdown::Describe(DescriptionOf<AnyProtoVariableRateCountdown>& type) {
    using Self = AnyProtoVariableRateCountdown;
    ProtoDescription b(type);
    b.Ignored().Base<ProtoWorkRateCurve>().Mark(ReadsFromJson{&ReadCountdown});
    QZ_EACH(QZ_SERIALIZED_FIELD, _totalWork, _timeUnit)
}

void AnyProtoVariableRateCountdown::InitFromTime(TimeSpan time) {
    SetTimeUnit(time);
    _maxNumberOfInputs = 0;
}

bool AnyProtoVariableRateCountdown::ReadKey(ProtoParsingServices& services, std::string_view key,
                                            const JsonNode& json) {
    if (key == "max_number_of_resources") {
        ReadMaxNumberOfInputs(services, key, json);
        return true;
    }
    if (key != "total_time" && key != "total_work" && key != "time_unit") return false;
    const TimeKeys kind = key == "total_time" ? TimeKeys::Total : TimeKeys::Unit;
    if (_timeKeysRead != TimeKeys::None && _timeKeysRead != kind) {
        services.RecordError("Unable to define a total_time along with total_work or time_units");
        return true;
    }
    _timeKeysRead = kind;
    if (key == "total_work") {
        if (json.IsNullObject() || !json.GetValue(_totalWork)) services.RecordError("Invalid value for total_work");
        if (FixedPointNumber work; json.GetValue(work) && work <= 0)
            services.RecordError("Requires a positive, non-zero amount of work to perform");
        return true;
    }
    TimeSpan time;
    if (json.GetValue(time))
        SetTimeUnit(time);
    else
        services.RecordError("Invalid timespan");
    return true;
}

void AnyProtoVariableRateCountdown::Validate(IValidationServices& services) {
    if (_timeUnit <= SimTimeSpan()) services.RecordError("Requires a positive, non-zero time unit");
    ProtoWorkRateCurve::Validate(services);
}

SimTimeSpan AnyProtoVariableRateCountdown::GetDuration(const Express::Context& context, int32_t numberOfInputs,
                                                       FixedPointNumber workInput) const {
    const FixedPointNumber rate = GetRate(numberOfInputs, workInput);
    if (rate <= 0) return SimTimeSpan::MaxValue;
    return SimTimeSpan(SimTimeKind::Unknown, (GetTotalWork(context) / rate).MultiplyToLong(_timeUnit.Ticks()));
}

} // namespace Brackwen::Sim::Proto
