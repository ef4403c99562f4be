#include "screens/frame/ThrottlingWorkloadTree.h"

#include "core/scratch/ScratchStack.h"

namespace Qz::DeferredClient {

using enum WorkloadStatus;
using Node = ThrottlingWorkloadTree::Node;

namespace {

int32_t DepthOf(const Node& node) {
    int32_t deepest = 0;
    for (const Node& child : node.Children) deepest = std::max(deepest, DepthOf(child));
    return deepest + 1;
}

// A node without workloads of its own has no outstanding work, whatever its children have.
WorkloadStatus StatusOf(const Node& node) {
    if (node.Workloads.empty()) return NoOutstandingWork;
    WorkloadStatus status = DeferredClient::StatusOf(node.Workloads);
    for (const Node& child : node.Children) {
        if (status == BlockingWork) break;
        status = CombineWith(status, StatusOf(child));
    }
    return status;
}

} // namespace

// One frame's way through the tree.
class ThrottlingWorkloadTree::Walk {
public:
    using Call = WorkloadStatus (IFramePumpedWorkload::*)(TimeSpan);

    Walk(const ThrottlingWorkloadTree& tree, Call call, TimeSpan delta) : _path(tree._maxDepth), _delta(delta) {
        _path.Push({&tree._root, call});
    }

    void ToTheEnd() {
        while (_path.Count() > 0) {
            const Reply reply = Visit(_path.Peek());
            if (reply == Reply::WentBack) continue;
            if (reply == Reply::Blocks) _path.Pop();
            MoveOn();
        }
    }

private:
    enum class Reply { Goes, Blocks, WentBack };

    struct Position {
        const Node* node;
        Call call;
        size_t nextChild = 0;
    };

    Reply Visit(Position here) {
        if (DeferredClient::StatusOf(here.node->Workloads) == NoOutstandingWork) return Reply::Goes;
        Reply reply = Reply::Goes;
        for (const Ref<IFramePumpedWorkload>& workload : here.node->Workloads) {
            if ((workload.Get()->*here.call)(_delta) == BlockingWork) reply = Reply::Blocks;
            if (GoBackToBlocked()) return Reply::WentBack;
        }
        return reply;
    }

    // Goes back to the highest node above this one that blocks now. Returns false if there is none.
    bool GoBackToBlocked() {
        const int32_t above = _path.Count() - 1;
        for (int32_t i = 0; i < above; ++i) {
            const Node* node = _path.AsSpan()[i].node;
            if (DeferredClient::StatusOf(node->Workloads) != BlockingWork) continue;
            _path.PopSeveral(_path.Count() - i);
            _path.Push({node, &IFramePumpedWorkload::PerformReentrantFrameWork});
            return true;
        }
        return false;
    }

    void MoveOn() {
        while (_path.Count() > 0) {
            Position& last = _path.Peek();
            if (last.nextChild < last.node->Children.size()) {
                const Node& child = last.node->Children[last.nextChild++];
                _path.Push({&child, last.call});
                return;
            }
            _path.Pop();
        }
    }

    Core::Collections::ScratchStack<Position> _path; // from the root to the node that has its turn
    const TimeSpan _delta;
};

ThrottlingWorkloadTree::ThrottlingWorkloadTree(Node rootNode) : _root(std::move(rootNode)), _maxDepth(DepthOf(_root)) {}

WorkloadStatus ThrottlingWorkloadTree::Status() const { return StatusOf(_root); }

WorkloadStatus ThrottlingWorkloadTree::PerformFrameWork(TimeSpan deltaFrameTime) {
    Walk(*this, &IFramePumpedWorkload::PerformFrameWork, deltaFrameTime).ToTheEnd();
    return Status();
}

WorkloadStatus ThrottlingWorkloadTree::PerformReentrantFrameWork(TimeSpan deltaFrameTime) {
    Walk(*this, &IFramePumpedWorkload::PerformReentrantFrameWork, deltaFrameTime).ToTheEnd();
    return Status();
}

} // namespace Qz::DeferredClient
