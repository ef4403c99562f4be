#include "serialization/transforms/ChainTransform.h"

#include "core/helpers/ValueConversion.h"

#include <bit>
#include <unordered_map>

namespace Qz::Serialization {

namespace {

struct Flag {
    uint32_t bits;
    uint32_t newBits;
};

struct EnumTransform {
    const TypeVersionInfo* target;
    int32_t defaultValue = 0;
    std::unordered_map<int32_t, int32_t> values;
    std::vector<Flag> flags; // only for flags; those with the fewest bits come first
    bool isFlags = false;

    ITypeValue& operator()(ITypeValue& value) const {
        const Value& stored = value.StoredValue();
        const auto number = stored.IsEmpty() ? defaultValue : static_cast<int32_t>(Core::ConvertTo<int64_t>(stored));
        return value.Tree().MakeLeaf(*target, isFlags ? Combine(static_cast<uint32_t>(number)) : Find(number));
    }

private:
    int32_t Find(int32_t number) const {
        auto found = values.find(number);
        return found == values.end() ? defaultValue : found->second;
    }
    int32_t Combine(uint32_t bits) const {
        uint32_t combined = 0, left = bits;
        for (const Flag& flag : flags) {
            if ((bits & flag.bits) != flag.bits || !(left & flag.bits)) continue;
            combined |= flag.newBits;
            left &= ~flag.bits;
        }
        return static_cast<int32_t>(combined);
    }
};

// Returns the value of the enumerator `name` in the last version, or null. If a version in between lacks the name, that
// version's default enumerator takes its place if `replaces` is true. Otherwise, the enumerator is dropped.
const int32_t* FindNewValue(const std::string* name, VersionChain chain, bool replaces) {
    for (const TypeVersionInfo* version : chain.subspan(1, chain.size() - 2)) {
        const EnumerationData& names = *version->enumeration;
        if (name && names.FindValue(*name)) continue;
        name = replaces ? names.FindName(names.defaultValue) : nullptr;
    }
    return name ? chain.back()->enumeration->FindValue(*name) : nullptr;
}

} // namespace

ValueTransform MakeEnumTransform(VersionChain chain) {
    const EnumerationData &from = *chain.front()->enumeration, &to = *chain.back()->enumeration;
    EnumTransform transform{.target = chain.back(), .isFlags = from.isFlags && to.isFlags};
    const int32_t* defaultValue = FindNewValue(from.FindName(from.defaultValue), chain, true);
    transform.defaultValue = defaultValue ? *defaultValue : to.defaultValue;
    for (const auto& [name, value] : from.values) {
        if (transform.isFlags) {
            const int32_t* newValue = FindNewValue(&name, chain, false);
            if (value)
                transform.flags.push_back(
                    {static_cast<uint32_t>(value), newValue ? static_cast<uint32_t>(*newValue) : 0});
        } else if (const int32_t* newValue = FindNewValue(&name, chain, true)) {
            transform.values[value] = *newValue; // if several names have the same value, the last one wins
        }
    }
    std::stable_sort(transform.flags.begin(), transform.flags.end(),
                     [](const Flag& a, const Flag& b) { return std::popcount(a.bits) < std::popcount(b.bits); });
    return transform;
}

} // namespace Qz::Serialization
