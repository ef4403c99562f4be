#pragma once
// Pumps workloads by rank: higher ones go first, and lower ones wait while a higher one has blocking work.
//
//     using Node = ThrottlingWorkloadTree::Node;
//     auto tree = New<ThrottlingWorkloadTree>(Node{{presentation}, {Node{{commands}, {Node{{passiveUpdate}}}}}});
//     tree->PerformFrameWork(delta);                 // once a frame
//
// A frame goes from the root down, each node before its children. It skips the children of a node whose work reports
// that it blocks. Work may make a node above it block, for instance a command whose events are to be shown. The frame
// then returns to that node immediately, and continues from there with reentrant calls.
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
