#include "slots/events/GameEvents.h"

#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"

namespace ZodaDerira2 {

// Describes the enumerators in `list`, which has the syntax of an enum's body: "TEST = 0, CUSTOM = 1".
template<class E> static void DescribeAll(DescriptionOf<E>& type, std::string_view list, const std::string& prefix) {
    int32_t number = 0;
    for (const std::string_view event : Split(list, ',')) {
        const auto parts = Split(event, '=');
        if (parts.size() > 1) number = Parse<int32_t>(parts[1]);
        type.Enumerator(prefix + std::string(Trim(parts[0])), static_cast<E>(number++));
    }
}

#define QZ_TEXT_OF(...) #__VA_ARGS__
#define QZ_TEXT(...) QZ_TEXT_OF(__VA_ARGS__)
void Describe(DescriptionOf<CoreEvents>& type) { DescribeAll(type, QZ_TEXT(QZ_CORE_EVENTS), ""); }
void Describe(DescriptionOf<ArtEvent>& type) { DescribeAll(type, QZ_TEXT(QZ_ART_EVENTS), "ArtEvent_"); }

template<class E> static std::string_view FindName(E event) {
    for (const Enumerator& enumerator : TypeOf<E>().Enumerators())
        if (enumerator.value == static_cast<int64_t>(event)) return enumerator.name;
    throw ArgumentException("There is no event " + std::to_string(static_cast<int64_t>(event)) + ".");
}

std::string_view NameOf(CoreEvents event) {
    const auto all = TypeOf<CoreEvents>().Enumerators();
    const auto number = static_cast<size_t>(event);
    return number < all.size() ? all[number].name : FindName(event);
}
std::string_view NameOf(ArtEvent event) { return FindName(event); }

} // namespace ZodaDerira2
