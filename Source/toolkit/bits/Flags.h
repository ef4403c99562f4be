#pragma once
// Tests and changes flags in integers and enumerations.
//
//     options = Flags::Add(options, Options::Loud);
//     if (Flags::Test(options, wanted)) …                          // whether all are set; TestAny: at least one
//     options = Flags::Modify(isLoud, options, Options::Loud);     // added if isLoud, otherwise removed
#include <concepts>
#include <type_traits>

namespace Qz::Core::Bitwise::Flags {

template<class F>
concept FlagSet = std::integral<F> || std::is_enum_v<F>;

namespace Detail {
template<class F> struct Plain {
    using Type = F;
};
template<class F>
    requires std::is_enum_v<F>
struct Plain<F> {
    using Type = std::underlying_type_t<F>;
};
template<FlagSet F> constexpr auto ToInteger(F flags) { return static_cast<typename Plain<F>::Type>(flags); }
} // namespace Detail

template<FlagSet F> constexpr bool Test(F value, std::type_identity_t<F> flags) {
    return (Detail::ToInteger(flags) & ~Detail::ToInteger(value)) == 0;
}
template<FlagSet F> constexpr bool TestAny(F value, std::type_identity_t<F> flags) {
    return (Detail::ToInteger(flags) & Detail::ToInteger(value)) != 0;
}
template<FlagSet F> constexpr F Add(F value, std::type_identity_t<F> flags) {
    return static_cast<F>(Detail::ToInteger(value) | Detail::ToInteger(flags));
}
template<FlagSet F> constexpr F Remove(F value, std::type_identity_t<F> flags) {
    return static_cast<F>(Detail::ToInteger(value) & ~Detail::ToInteger(flags));
}
template<FlagSet F> constexpr F Toggle(F value, std::type_identity_t<F> flags) {
    return static_cast<F>(Detail::ToInteger(value) ^ Detail::ToInteger(flags));
}
template<FlagSet F> constexpr F Modify(bool add, F value, std::type_identity_t<F> flags) {
    return add ? Add(value, flags) : Remove(value, flags);
}

} // namespace Qz::Core::Bitwise::Flags
