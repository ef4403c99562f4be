#pragma once
// How fast work gets done, by how many take part and how much each brings in.
//
//     {"0": 0, "1": "WorkInput", "3": "WorkInput * 1.5"}       // each counts up to the next: two work like one
//     {"flat_rate": 2, "max_number_of_inputs": 5}              // always the same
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
    virtual std::optional<int32_t> MaxNumberOfInputs() const = 0; // that the curve is meant for; more aren't refused
    virtual FixedPointNumber GetRate(int32_t numberOfInputs, FixedPointNumber workInput) const = 0; // a time unit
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
        const FixedPointNumber WorkInput; // of all together
    };

    static void Describe(DescriptionOf<ProtoWorkRateCurve>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    bool IsRateVariableOnNumberOfInputs() const override { return !_rates.empty(); }
    std::optional<int32_t> MaxNumberOfInputs() const override { return _maxNumberOfInputs; }
    FixedPointNumber GetRate(int32_t numberOfInputs, FixedPointNumber workInput) const override;
    int32_t MinRequiredNumberOfInputs() const { return _rates.empty() ? 0 : std::get<0>(_rates.front()); }

protected:
    // One of the keys that aren't numbers. Gives false for one that the class doesn't know.
    virtual bool ReadKey(ProtoParsingServices& services, std::string_view key, const JsonNode& json);
    void ReadMaxNumberOfInputs(ProtoParsingServices& services, std::string_view key, const JsonNode& json);

    std::optional<int32_t> _maxNumberOfInputs;

private:
    using Rate = Ref<Express::CompiledExpression<Context, FixedPointNumber>>;

    std::vector<std::tuple<int32_t, Rate>> _rates; // from so many inputs on, in their order
    FixedPointNumber _flatRate = FixedPointNumber::One;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim {

// Stands for a curve of the content where one is stored.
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
