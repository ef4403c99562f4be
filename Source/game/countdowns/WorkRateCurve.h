#pragma once
// Defines how fast work gets done, depending on the number of inputs and the sum of their contributions.
//
//     {"0": 0, "1": "WorkInput", "3": "WorkInput * 1.5"}       // 2 inputs use the rate of 1 input
//     {"flat_rate": 2, "max_number_of_inputs": 5}              // the same rate for any inputs
#include "content/Names.h"
#include "content/ProtoDescription.h"
#include "core/numbers/FixedPointNumber.h"
#include "expressions/CompiledExpression.h"

#include <optional>

namespace Brackwen::Sim {

class IWorkRateCurve {
public:
    static void Describe(DescriptionOf<IWorkRateCurve>& type);
    virtual ~IWorkRateCurve() = default;

    virtual bool IsRateVariableOnNumberOfInputs() const = 0;
    virtual std::optional<int32_t> MaxNumberOfInputs() const = 0; // not enforced: more inputs are accepted
    virtual FixedPointNumber GetRate(int32_t numberOfInputs, FixedPointNumber workInput) const = 0; // per time unit
};

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Proto {

class ProtoWorkRateCurve : public ProtoObject, public IWorkRateCurve {
public:
    class Context final : public Object {
    public:
        Context(int32_t numberOfInputs, FixedPointNumber workInput)
            : NumberOfInputs(numberOfInputs), WorkInput(workInput) {}
        static void Describe(DescriptionOf<Context>& type);

        const int32_t NumberOfInputs;
        const FixedPointNumber WorkInput; // the sum of all inputs
    };

    static void Describe(DescriptionOf<ProtoWorkRateCurve>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    bool IsRateVariableOnNumberOfInputs() const override { return !_rates.empty(); }
    std::optional<int32_t> MaxNumberOfInputs() const override { return _maxNumberOfInputs; }
    FixedPointNumber GetRate(int32_t numberOfInputs, FixedPointNumber workInput) const override;
    int32_t MinRequiredNumberOfInputs() const { return _rates.empty() ? 0 : std::get<0>(_rates.front()); }

protected:
    // Reads a key that isn't a number of inputs. Returns false if the key is unknown.
    virtual bool ReadKey(ProtoParsingServices& services, std::string_view key, const JsonNode& json);
    void ReadMaxNumberOfInputs(ProtoParsingServices& services, std::string_view key, const JsonNode& json);

    std::optional<int32_t> _maxNumberOfInputs;

private:
    using Rate = Ref<Express::CompiledExpression<Context, FixedPointNumber>>;

    std::vector<std::tuple<int32_t, Rate>> _rates; // sorted by minimum number of inputs
    FixedPointNumber _flatRate = FixedPointNumber::One;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim {

// A reference to a curve in the content, for use in serialized objects.
class WorkRateCurve final : public Object, public IWorkRateCurve {
public:
    explicit WorkRateCurve(ProtoRef<ProtoWorkRateCurve> proto = {}) : _proto(std::move(proto)) {}
    static void Describe(DescriptionOf<WorkRateCurve>& type);

    bool IsRateVariableOnNumberOfInputs() const override { return _proto->IsRateVariableOnNumberOfInputs(); }
    std::optional<int32_t> MaxNumberOfInputs() const override { return _proto->MaxNumberOfInputs(); }
    FixedPointNumber GetRate(int32_t numberOfInputs, FixedPointNumber workInput) const override {
        return _proto->GetRate(numberOfInputs, workInput);
    }

private:
    ProtoRef<ProtoWorkRateCurve> _proto;
};

} // namespace Brackwen::Sim
