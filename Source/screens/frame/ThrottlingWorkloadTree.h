#pragma once
// Pumps workloads by rank: what stands higher goes first, and what lies below waits while it has blocking work.
//
//     using Node = ThrottlingWorkloadTree::Node;
//     auto tree = New<ThrottlingWorkloadTree>(Node{{presentation}, {Node{{commands}, {Node{{passiveUpdate}}}}}});
//     tree->PerformFrameWork(delta);                 // once a frame
//
// A frame walks from the root down, each node before its children. It leaves out the children of a node whose work
// says that it blocks. When work makes a node above it block, a command for instance whose events are to be shown, the
// frame goes back there at once, and on from there with reentrant calls.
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
    class Walk;

    const Node _root;
    const int32_t _maxDepth;
};

} // namespace Qz::DeferredClient
