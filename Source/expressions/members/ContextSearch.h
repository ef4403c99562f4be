#pragma once
// Finds the meaning of a name that isn't a member of the expression's object: a global context, or a member of a
// context whose members need no path. Dotted names are looked up one name after the other:
//
//     ContextSearch search(registry);
//     search.Step(diagnostics, "Env");           // found: search.Result() is the context Env
#include "expressions/members/InspectionTableRegistry.h"

namespace Qz::Express {

class ContextSearch {
public:
    explicit ContextSearch(InspectionTableRegistry& registry);

    // Adds a name, and returns whether the names so far lead to a context or a member. If not, further names may still
    // do so, unless HasNoMatches() returns true.
    bool Step(Diagnostics& diagnostics, const std::string& name);
    const Ref<Expression>& Result() const noexcept { return _result; }
    bool HasNoMatches() const noexcept { return _matches.empty(); }
    const std::string& Path() const noexcept { return _path; }

private:
    struct Match {
        const ConfiguredContext* context;
        const std::vector<std::string>* path;
    };

    void Find(const ConfiguredContext& context, Ref<Expression> result);
    void FindMember(Diagnostics& diagnostics, const ConfiguredContext& context, const std::string& name);

    InspectionTableRegistry& _registry;
    std::vector<Match> _matches; // paths that may continue
    std::vector<std::string> _matchingTypes;
    Ref<Expression> _result;
    std::string _path;
    size_t _names = 0;
};

// Joins names as a sentence does: "A", "A and B", "A, B, and C".
std::string CreateListWithOxfordComma(std::span<const std::string> items);

} // namespace Qz::Express
