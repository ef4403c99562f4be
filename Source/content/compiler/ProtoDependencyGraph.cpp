#include "content/compiler/ProtoDependencyGraph.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

int32_t ProtoDependencyGraph::GetOrAddVertex(const std::string& path) {
    if (const int32_t* known = _indices.Find(path)) return *known;
    const auto index = static_cast<int32_t>(_vertices.size());
    _vertices.push_back(path);
    _dependedUpon.emplace_back();
    return _indices.Add(path, index);
}

void ProtoDependencyGraph::AddDependencies(const std::string& dependentPath,
                                           const std::vector<std::string>& dependencies) {
    const int32_t dependent = GetOrAddVertex(dependentPath);
    for (const std::string& path : dependencies) {
        const int32_t vertex = GetOrAddVertex(path);
        _dependedUpon[static_cast<size_t>(dependent)].insert(vertex);
    }
}

std::vector<ProtoDependency> ProtoDependencyGraph::GetAllDependencies() const {
    std::vector<ProtoDependency> all;
    for (size_t i = 0; i < _vertices.size(); ++i) {
        ProtoDependency& dependency = all.emplace_back(ProtoDependency{_vertices[i], {}});
        for (int32_t vertex : _dependedUpon[i])
            dependency.DependedUponPaths.push_back(_vertices[static_cast<size_t>(vertex)]);
    }
    return all;
}

struct ProtoDependencyGraph::Search {
    const ProtoDependencyGraph& graph;
    std::vector<bool> visited = std::vector<bool>(graph._vertices.size());
    std::vector<size_t> path = {};
    std::vector<std::vector<std::string>> cycles = {};

    void Visit(size_t vertex) {
        if (visited[vertex]) return;
        visited[vertex] = true;
        path.push_back(vertex);
        for (int32_t next : graph._dependedUpon[vertex]) {
            if (std::ranges::find(path, static_cast<size_t>(next)) == path.end()) {
                Visit(static_cast<size_t>(next));
                continue;
            }
            std::vector<std::string>& cycle = cycles.emplace_back();
            for (auto at = path.rbegin(); at != path.rend(); ++at) cycle.push_back(graph._vertices[*at]);
        }
        path.pop_back();
    }
};

std::vector<std::vector<std::string>> ProtoDependencyGraph::DetectCycles() const {
    Search search{*this};
    for (size_t i = 0; i < _vertices.size(); ++i) search.Visit(i);
    return search.cycles;
}

} // namespace Brackwen::Sim::Proto
