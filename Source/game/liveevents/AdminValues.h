#pragma once
// Options that an operator can set when scheduling a live event, and the chosen values.
//
//     "admin": {"desc": "Twice the fun", "numbers": {"hours": {"default": 24, "min": 1}},
//               "selections": {"theme": {"default": "red", "choices": ["red", "blue"]}}}
//
// The event's expressions can use the values:  "cooldown_hrs": "Event.Values.Numbers['hours']"
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "core/numbers/FixedPointNumber.h"
#include "runtime/json/JsonValue.h"

#include <optional>

namespace Brackwen::Sim::Proto {

enum class AdminValueType : int32_t { Bool, Number, String };
void Describe(DescriptionOf<AdminValueType>& type);

class AdminBoolValue final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<AdminBoolValue>& type);
    JsonObject ToSchedulingJson() const;

    bool DefaultValue = false;
};
class AdminNumberValue final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<AdminNumberValue>& type);
    JsonObject ToSchedulingJson() const;

    FixedPointNumber DefaultValue;
    std::optional<FixedPointNumber> MinValue, MaxValue, Step; // for the scheduling tools; not enforced here
};
class AdminStringValue final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<AdminStringValue>& type);
    JsonObject ToSchedulingJson() const;

    std::string DefaultValue;
};
class AdminSelectValue final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<AdminSelectValue>& type);
    void Validate(IValidationServices& services) override;
    JsonObject ToSchedulingJson() const;

    std::string DefaultValue;
    Array<std::string> Choices;
};

class ProtoAdminData final : public ProtoComponent {
public:
    template<class T> using Named = Dictionary<std::string, Ref<T>>;

    static void Describe(DescriptionOf<ProtoAdminData>& type);
    std::optional<AdminValueType> TypeOfValue(const std::string& name) const; // empty if the name is unknown
    JsonObject ValuesToSchedulingJson() const;

    std::string Description;
    Named<AdminBoolValue> Bools;
    Named<AdminNumberValue> Numbers;
    Named<AdminStringValue> Strings;
    Named<AdminSelectValue> Selections;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// The option values for a single run of an event.
class AdminValues final : public Object {
public:
    AdminValues() = default;
    // Values that the operator didn't set, or that can't be parsed, keep the content's defaults.
    AdminValues(const ProtoAdminData& admin, const JsonValue& chosen);
    static void Describe(DescriptionOf<AdminValues>& type);

    const Dictionary<std::string, bool>& Bools() const noexcept { return _bools; }
    const Dictionary<std::string, FixedPointNumber>& Numbers() const noexcept { return _numbers; }
    const Dictionary<std::string, std::string>& Strings() const noexcept { return _strings; }

private:
    void Set(const std::string& name, AdminValueType type, const std::string& value);

    Dictionary<std::string, bool> _bools;
    Dictionary<std::string, FixedPointNumber> _numbers;
    Dictionary<std::string, std::string> _strings;
};

} // namespace Brackwen::Sim::Meta
