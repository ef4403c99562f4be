#include "serialization/transforms/ChainTransform.h"

#include "core/logging/QzLogger.h"
#include "serialization/transforms/TypeDataConverter.h"
#include "serialization/transforms/VersionTypeData.h"

#include <algorithm>

namespace Qz::Serialization {

namespace {

// Describes how a member of the newer version gets its value.
struct Route {
    int32_t source = -1;                       // index of the member in the stored value; -1 if it was added later
    const VersionTypeData* blank = nullptr;    // initial value from the version that added the member; null: default
    const TypeVersionInfo* added = nullptr;    // type of the member in the version that added it
    std::vector<const TypeVersionInfo*> types; // types to which the value is converted, in this order
    int32_t target = -1;
};

ITypeValue& ConvertAlong(ITypeValue& value, const std::vector<const TypeVersionInfo*>& types) {
    ITypeValue* converted = &value;
    for (const TypeVersionInfo* type : types) converted = &TypeDataConverter::Convert(*converted, *type);
    return *converted;
}

struct MemberTransform {
    const TypeVersionInfo* target;
    std::vector<Route> routes;
    bool keepsElements = false;
    std::vector<const TypeVersionInfo*> elementTypes; // types to which elements are converted, in this order
    ValueTransform makeFromNull;                      // converts null; if empty, null becomes the target's default

    ITypeValue& operator()(ITypeValue& value) const {
        ValueTree& tree = value.Tree();
        if (value.IsNull()) return makeFromNull ? makeFromNull(value) : MakeDefault(tree, *target);
        std::vector<ITypeValue*> elements(keepsElements ? static_cast<size_t>(value.ElementCount()) : 0);
        for (size_t i = 0; i < elements.size(); ++i)
            elements[i] = &ConvertAlong(value.Element(static_cast<int32_t>(i)), elementTypes);
        ITypeValue& made = tree.Make(*target, elements);
        for (const Route& route : routes) {
            ITypeValue* item = FindItem(value, route);
            if (!item) continue; // an earlier transform left the item unset, so the member keeps its default
            ITypeValue& converted = ConvertAlong(*item, route.types);
            if (!made.TrySetItem(route.target, converted))
                Core::QzLogger::LogWarning("Serialization", "unable to set member {0} on type {1} from type {2}",
                                           route.target, target->fullName, converted.SerializedType().fullName);
        }
        return made;
    }

private:
    static ITypeValue* FindItem(ITypeValue& value, const Route& route) {
        if (route.source >= 0) return value.FindItem(route.source);
        return &(route.blank ? route.blank->Restore(value.Tree(), *route.added)
                             : MakeDefault(value.Tree(), *route.added));
    }
};

// Returns the index of each member of `newer` in `older`, or -1 if `older` lacks the member.
std::vector<int32_t> MatchMembers(const TypeVersionInfo& older, const TypeVersionInfo& newer) {
    std::vector<int32_t> matches(newer.members.size(), -1);
    std::vector<bool> isTaken(older.members.size());
    for (bool byDepth : {true, false})
        for (size_t to = 0; to < matches.size(); ++to)
            for (size_t from = 0; from < isTaken.size() && matches[to] < 0; ++from) {
                const MemberVersionInfo &a = older.members[from], &b = newer.members[to];
                if (isTaken[from] || a.name != b.name || (byDepth && a.depth != b.depth)) continue;
                matches[to] = static_cast<int32_t>(from);
                isTaken[from] = true;
            }
    return matches;
}

// Returns the routes to the members of chain[at], based on the routes to the members of the previous version
// (`before`). Members without a type have no route.
std::vector<std::optional<Route>> ExtendRoutes(const std::vector<std::optional<Route>>& before, VersionChain chain,
                                               size_t at) {
    const TypeVersionInfo &older = *chain[at - 1], &newer = *chain[at];
    const std::vector<int32_t> matches = MatchMembers(older, newer);
    std::vector<std::optional<Route>> routes(matches.size());
    for (size_t i = 0; i < routes.size(); ++i) {
        const TypeVersionInfo* type = newer.members[i].version;
        if (!type) continue;
        if (matches[i] >= 0) {
            const auto match = static_cast<size_t>(matches[i]);
            routes[i] = before[match];
            if (routes[i] && older.members[match].version != type) routes[i]->types.push_back(type);
        } else if (at + 1 < chain.size()) {
            routes[i] = Route{.blank = VersionTypeData::OfMember(newer, i), .added = type};
        }
        if (routes[i]) routes[i]->target = static_cast<int32_t>(i);
    }
    return routes;
}

// Returns a transform that replaces any value with the default of the chain's first version, converted to the last one.
ValueTransform MakeDefaultTransform(VersionChain chain) {
    ValueTransform rest = chain.size() > 1 ? MakeChainTransform(chain) : ValueTransform();
    return [version = chain.front(), rest](ITypeValue& value) -> ITypeValue& {
        ITypeValue& made = MakeDefault(value.Tree(), *version);
        return rest ? rest(made) : made;
    };
}

ValueTransform MakeMemberTransform(VersionChain chain) {
    MemberTransform transform{.target = chain.back()};
    std::vector<std::optional<Route>> routes;
    for (size_t i = 0; i < chain.front()->members.size(); ++i) {
        std::optional<Route>& route = routes.emplace_back();
        if (chain.front()->members[i].version) route = Route{.source = static_cast<int32_t>(i)};
    }
    for (size_t at = 1; at < chain.size(); ++at) {
        routes = ExtendRoutes(routes, chain, at);
        if (chain[at]->element != chain[at - 1]->element) transform.elementTypes.push_back(chain[at]->element);
    }
    for (std::optional<Route>& route : routes)
        if (route) transform.routes.push_back(std::move(*route));
    transform.keepsElements =
        std::all_of(chain.begin(), chain.end(), [](const TypeVersionInfo* version) { return version->isCollection; });
    // Value types can't be null. Null becomes the default value of the first version in which the type is a value type.
    for (size_t at = 1; at < chain.size() && !transform.makeFromNull; ++at)
        if (chain[at]->isValueType) transform.makeFromNull = MakeDefaultTransform(chain.subspan(at));
    return transform;
}

} // namespace

ValueTransform MakeChainTransform(VersionChain chain) {
    // If a class became an enumeration, or vice versa, all values are replaced with a default.
    for (size_t at = 1; at < chain.size(); ++at)
        if (chain[at]->isEnum != chain.front()->isEnum) return MakeDefaultTransform(chain.subspan(at));
    return chain.front()->isEnum ? MakeEnumTransform(chain) : MakeMemberTransform(chain);
}

} // namespace Qz::Serialization
