#include "game/countdowns/WorkRateCurve.h"

#include "content/ProtoParsingServices.h"

#include <algorithm>
#include <charconv>

namespace Brackwen::Sim {

void IWorkRateCurve::Describe(DescriptionOf<IWorkRateCurve>&) {}

void WorkRateCurve::Describe(DescriptionOf<WorkRateCurve>& type) {
    using Self = WorkRateCurve;
    type.Implements<IWorkRateCurve>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _proto)
}

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Proto {

void ProtoWorkRateCurve::Context::Describe(DescriptionOf<Context>& type) {
    type.Inside<ProtoWorkRateCurve>();
    type.Field("NumberOfInputs", &Context::NumberOfInputs);
    type.Field("WorkInput", &Context::WorkInput);
}

void ProtoWorkRateCurve::Describe(DescriptionOf<ProtoWorkRateCurve>& type) {
    using Self = ProtoWorkRateCurve;
    ProtoDescription b(type);
    b.Ignored().Implements<IWorkRateCurve>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _rates, _flatRate, _maxNumberOfInputs)
}

// Parses a key that is a number of inputs. Returns an empty optional for all other keys.
static std::optional<int32_t> ParseNumberOfInputs(std::string_view key) {
    int32_t number = 0;
    const auto [end, error] = std::from_chars(key.data(), key.data() + key.size(), number);
    if (error != std::errc() || end != key.data() + key.size() || number < 0) return {};
    return number;
}

void ProtoWorkRateCurve::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    for (const auto& [key, child] : json.ChildNodes()) {
        const std::optional<int32_t> numberOfInputs = ParseNumberOfInputs(key);
        if (!numberOfInputs) {
            if (!ReadKey(services, key, child)) services.RecordError(Format("Key {0} is invalid", key));
            child.MarkUsed();
            continue;
        }
        Rate rate;
        if (child.GetValue(rate))
            _rates.emplace_back(*numberOfInputs, std::move(rate));
        else
            services.RecordError(Format("{0}: invalid expression", *numberOfInputs));
    }
    std::ranges::stable_sort(_rates, {}, [](const auto& rate) { return std::get<0>(rate); });
}

bool ProtoWorkRateCurve::ReadKey(ProtoParsingServices& services, std::string_view key, const JsonNode& json) {
    if (key == "flat_rate") {
        if (!json.GetValue(_flatRate)) services.RecordError(Format("Invalid value for {0}", key));
        return true;
    }
    if (key != "max_number_of_inputs") return false;
    ReadMaxNumberOfInputs(services, key, json);
    return true;
}

void ProtoWorkRateCurve::ReadMaxNumberOfInputs(ProtoParsingServices& services, std::string_view key,
                                               const JsonNode& json) {
    if (!json.GetValue(_maxNumberOfInputs))
        services.RecordError(Format("Invalid value for {0}", key));
    else if (*_maxNumberOfInputs < 0)
        services.RecordError("Requires a max number of resources greater than or equal to zero");
}

FixedPointNumber ProtoWorkRateCurve::GetRate(int32_t numberOfInputs, FixedPointNumber workInput) const {
    if (_rates.empty()) return _flatRate;
    const auto above =
        std::ranges::upper_bound(_rates, numberOfInputs, {}, [](const auto& rate) { return std::get<0>(rate); });
    if (above == _rates.begin()) return {};
    return std::get<1>(*std::prev(above))->Evaluate(New<Context>(numberOfInputs, workInput));
}

} // namespace Brackwen::Sim::Proto
