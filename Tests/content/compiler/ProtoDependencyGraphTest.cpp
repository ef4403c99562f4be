#include "content/compiler/ProtoDependencyGraph.h"

#include <gmock/gmock.h>

namespace Brackwen::Sim::Proto {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(ProtoDependencyGraph, ListsEachPathOnceInOrderOfAppearance) {
    ProtoDependencyGraph graph;
    graph.AddDependencies("x", {"y", "z", "y"});
    graph.AddDependencies("z", {"w", "y"});
    std::string all;
    for (const ProtoDependency& dependency : graph.GetAllDependencies()) {
        all += dependency.DependentPath + ":";
        for (const std::string& path : dependency.DependedUponPaths) all += path;
        all += " ";
    }
    EXPECT_EQ(all, "x:yz y: z:yw w: ");
    EXPECT_THAT(graph.DetectCycles(), IsEmpty());
}

TEST(ProtoDependencyGraph, FindsCycles) {
    ProtoDependencyGraph graph;
    graph.AddDependencies("a", {"b"});
    graph.AddDependencies("b", {"a"});
    graph.AddDependencies("self", {"self"});
    EXPECT_THAT(graph.DetectCycles(), ElementsAre(ElementsAre("b", "a"), ElementsAre("self")));
}

} // namespace
} // namespace Brackwen::Sim::Proto
