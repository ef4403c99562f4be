#pragma once
// Resolves a name that isn't a member of the context object. It may refer to a global context, or to a member of a
// global context whose path is optional. Dotted names are looked up one part at a time:
//
//     ContextSearch search(registry);
//     search.AddName(diagnostics, "Env");        // found: search.Result() is the context Env
#include "expressions/members/InspectionTableRegistry.h"

namespace Qz::Express {

class ContextSearch {
public:
    explicit ContextSearch(InspectionTableRegistry& registry);

    // Adds a part of the name, and returns whether the parts so far refer to a context or a member. If they don't,
    // adding more parts may still lead to a result, unless HasNoMatches() returns true.
    bool AddName(Diagnostics& diagnostics, const std::string& name);
    const Ref<Expression>& Result() const noexcept { return _result; }
    bool HasNoMatches() const noexcept { return _matches.empty(); }
    const std::string& Path() const noexcept { return _path; }

private:
    struct Match {
        const ConfiguredContext* context;
        const std::vector<std::string>* path;
    };

    void AddResult(const ConfiguredContext& context, Ref<Expression> result);
    void FindMember(Diagnostics& diagnostics, const ConfiguredContext& context, const std::string& name);

    InspectionTableRegistry& _registry;
    std::vector<Match> _matches; // the paths that begin with the parts so far
    std::vector<std::string> _matchingTypes;
    Ref<Expression> _result;
    std::string _path;
    size_t _pathIndex = 0;
};

// Joins names for use in a sentence: "A", "A and B", "A, B, and C".
std::string CreateListWithOxfordComma(std::span<const std::string> items);

} // namespace Qz::Express
