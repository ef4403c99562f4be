#pragma once
// The enumerations whose values can be used in expressions.
//
//     std::vector<std::pair<std::string, std::string>> duplicates;
//     enums.Initialize({"BrackwenSim"}, &duplicates);
//     Value open = enums.GetEnumValue("DoorState", "Open", underlyingType);
//
// Expressions refer to an enumeration by its name. If it is nested in a class, the name of the class comes first:
// "Door.State". Markup can change the name, or hide the enumeration from expressions:
//
//     type.Mark(EnumRegistryName{"DoorState"});       or       type.Mark(EnumRegistryIgnore{});
#include "runtime/collections/Dictionary.h"
#include "runtime/types/Value.h"

#include <span>

namespace Qz::Express {

struct EnumRegistryName {
    std::string Name;
    static void Describe(DescriptionOf<EnumRegistryName>& type);
};
struct EnumRegistryIgnore {
    static void Describe(DescriptionOf<EnumRegistryIgnore>& type);
};

class EnumRegistry : public Object {
public:
    static void Describe(DescriptionOf<EnumRegistry>& type);

    using Duplicates = std::vector<std::pair<std::string, std::string>>;
    // Registers the enumerations of these libraries. If two have the same name, the first one is kept, and both are
    // added to `duplicates`.
    void Initialize(std::span<const std::string> libraries, Duplicates* duplicates = nullptr);

    // Returns an empty Value if there is no such enumerator. `underlyingType` is set to null if there is no such
    // enumeration.
    Value GetEnumValue(std::string_view name, std::string_view valueName, const Type*& underlyingType) const;

    int32_t Count() const { return static_cast<int32_t>(_enumTypes.Count()); }
    auto begin() const { return _enumTypes.begin(); }
    auto end() const { return _enumTypes.end(); }

private:
    Dictionary<std::string, const Type*> _enumTypes;
};

} // namespace Qz::Express
