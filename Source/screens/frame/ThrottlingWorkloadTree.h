#pragma once
// Runs workloads by rank. Higher-ranked workloads run first, and lower-ranked workloads wait while a higher-ranked one
// has blocking work.
//
//     using Node = ThrottlingWorkloadTree::Node;
//     auto tree = New<ThrottlingWorkloadTree>(Node{{presentation}, {Node{{commands}, {Node{{passiveUpdate}}}}}});
//     tree->PerformFrameWork(delta);                 // once a frame
//
// Each frame traverses the tree from the root and visits every node before its children. If a node has blocking work,
// its children are skipped. Work can also make an ancestor block, for example if a command produces events that must be
// shown. The traversal then immediately returns to that ancestor and continues from there with reentrant calls.
#include "screens/frame/IFramePumpedWorkload.h"

namespace Qz::DeferredClient {

class ThrottlingWorkloadTree final : public Object, public IFramePumpedWorkload {
public:
    struct Node {
        DeferredClient::Workloads Workloads;
        std::vector<Node> Children = {};
    };

    explicit ThrottlingWorkloadTree(Node rootNode);

    WorkloadStatus Status() const override;
    WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) override;
    WorkloadStatus PerformReentrantFrameWork(TimeSpan deltaFrameTime) override;

private:
    class Traversal;

    const Node _root;
    const int32_t _maxDepth;
};

} // namespace Qz::DeferredClient
