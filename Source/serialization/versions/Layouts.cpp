#include "serialization/versions/Layouts.h"

#include "core/localization/LocalizedString.h"
#include "core/random/LCGRandom.h"

namespace Qz::Serialization {

const TypeLayout* FindLayout(const Type& type) {
    const Type& described = type.IsGeneric() ? *type.GenericDefinition() : type;
    for (const TypeLayout& layout : Layouts())
        if (layout.type == &described) return &layout;
    return nullptr;
}

std::span<const TypeLayout> Layouts() {
    using namespace Core;
    static constexpr std::string_view cRandom[] = {"_offset", "_scalar", "_currentSeed"};
    static constexpr std::string_view cLocalizedString[] = {"_id"};
    static const TypeLayout cLayouts[] = {
        {&TypeOf<LCGRandom>(), cRandom, {.createBlank = [](const Type&) { return Value(New<LCGRandom>(0)); }}},
        {&TypeOf<LocalizedString>(), cLocalizedString, {.create = [](const Type&) -> Ref<Object> {
             return LocalizedString::CreateUninitialized();
         }}},
    };
    return cLayouts;
}

} // namespace Qz::Serialization
