#pragma once
// Records which other content each generated content object depends on, by path.
//
//     graph.AddDependencies("stats_summary", {"stats", "player"});
//     if (auto cycles = graph.DetectCycles(); !cycles.empty()) …
//     for (const ProtoDependency& dependency : graph.GetAllDependencies()) …
#include "runtime/collections/Dictionary.h"

#include <set>

namespace Brackwen::Sim::Proto {

struct ProtoDependency {
    std::string DependentPath;
    std::vector<std::string> DependedUponPaths; // without duplicates, in the order in which the graph first saw them
};

class ProtoDependencyGraph {
public:
    void AddDependencies(const std::string& dependentPath, const std::vector<std::string>& dependencies);

    // Returns every path with its dependencies, if any, in the order in which the paths were first mentioned.
    std::vector<ProtoDependency> GetAllDependencies() const;
    // Returns one list of paths for each cycle. A list leads backwards from the path that closes the cycle to the path
    // where the search began, so its last paths may not be part of the cycle.
    std::vector<std::vector<std::string>> DetectCycles() const;

private:
    struct Search;
    int32_t GetOrAddVertex(const std::string& path);

    std::vector<std::string> _vertices;
    std::vector<std::set<int32_t>> _dependedUpon; // for each vertex, the vertices that it depends on
    Qz::Dictionary<std::string, int32_t> _indices;
};

} // namespace Brackwen::Sim::Proto
