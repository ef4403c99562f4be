#pragma once
// The enumerations whose values expressions can name.
//
//     std::vector<std::pair<std::string, std::string>> duplicates;
//     enums.Initialize({"BrackwenSim"}, &duplicates);
//     std::optional<Value> open = enums.GetEnumValue("DoorState", "Open", underlyingType);
//
// Expressions call an enumeration by its name. If a class declares it, the class's name comes first: "Door.State". The
// enumeration's description can set another name, or hide it from expressions:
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
    // Registers the enumerations of these libraries. If two have the same name, the first one stays, and both are
    // reported.
    void Initialize(std::span<const std::string> libraries, Duplicates* duplicates = nullptr);

    // The result is empty if there is no such value. The underlying type is set if there is such an enumeration.
    Value GetEnumValue(std::string_view name, std::string_view valueName, const Type*& underlyingType) const;

    int32_t Count() const { return static_cast<int32_t>(_enumTypes.Count()); }
    auto begin() const { return _enumTypes.begin(); }
    auto end() const { return _enumTypes.end(); }

private:
    Dictionary<std::string, const Type*> _enumTypes;
};

} // namespace Qz::Express
