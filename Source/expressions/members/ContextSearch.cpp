#include "expressions/members/ContextSearch.h"

#include "expressions/nodes/InspectExpression.h"
#include "runtime/text/Strings.h"

#include <set>

namespace Qz::Express {

ContextSearch::ContextSearch(InspectionTableRegistry& registry) : _registry(registry) {
    for (const ConfiguredContext& context : registry.GlobalContexts())
        for (const auto* path : {&context.fullPath, &context.quickPath})
            if (!path->empty()) _matches.push_back({&context, path});
}

bool ContextSearch::AddName(Diagnostics& diagnostics, const std::string& name) {
    _path += (_path.empty() ? "" : ".") + name;
    _result = nullptr;
    _matchingTypes.clear();
    if (diagnostics.HasErrors()) return false;

    if (_pathIndex == 0)
        for (const ConfiguredContext& context : _registry.GlobalContexts())
            if (context.isPathOptional) FindMember(diagnostics, context, name);
    std::erase_if(_matches, [&](const Match& match) {
        if ((*match.path)[_pathIndex] != name) return true;
        const bool isComplete = match.path->size() == _pathIndex + 1;
        if (isComplete) AddResult(*match.context, match.context->CreateRoot());
        return isComplete;
    });
    ++_pathIndex;

    if (_matchingTypes.empty()) return false;
    if (_matchingTypes.size() == 1 && _matches.empty()) return true;
    std::set<std::string> types(_matchingTypes.begin(), _matchingTypes.end());
    for (const Match& match : _matches) types.insert(match.context->type->FullName());
    diagnostics.LogError("Ambiguous global context resolution of path '{0}' between types {1}", _path,
                         CreateListWithOxfordComma(std::vector<std::string>(types.begin(), types.end())));
    return false;
}

void ContextSearch::AddResult(const ConfiguredContext& context, Ref<Expression> result) {
    _matchingTypes.push_back(context.type->FullName());
    if (!_result) _result = std::move(result);
}

void ContextSearch::FindMember(Diagnostics& diagnostics, const ConfiguredContext& context, const std::string& name) {
    const FoundMember member = Express::FindMember(*context.type, name);
    if (!member) return;
    const Ref<Expression> root = context.CreateRoot(member.IsStatic());
    if (!root)
        diagnostics.LogError("Unable to access non-static member '{0}' on a context ({1}) that cannot be initialized",
                             name, *context.type);
    AddResult(context, root ? InspectExpression::CreateCompiled(root, name, member, false, _registry) : nullptr);
}

std::string CreateListWithOxfordComma(std::span<const std::string> items) {
    if (items.size() <= 2) return Join(items, " and ");
    return Join(items.first(items.size() - 1), ", ") + ", and " + items.back();
}

} // namespace Qz::Express
