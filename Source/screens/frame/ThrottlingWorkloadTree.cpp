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

// A node without workloads reports no outstanding work, even if its children have some.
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

// Visits the nodes of the tree for one frame.
class ThrottlingWorkloadTree::Traversal {
public:
    using Call = WorkloadStatus (IFramePumpedWorkload::*)(TimeSpan);

    Traversal(const ThrottlingWorkloadTree& tree, Call call, TimeSpan delta) : _path(tree._maxDepth), _delta(delta) {
        _path.Push({&tree._root, call});
    }

    void Run() {
        while (_path.Count() > 0) {
            const Outcome outcome = Visit(_path.Peek());
            if (outcome == Outcome::WentBack) continue;
            if (outcome == Outcome::Blocks) _path.Pop();
            GoToNextNode();
        }
    }

private:
    enum class Outcome { Continues, Blocks, WentBack };

    struct Position {
        const Node* node;
        Call call;
        size_t nextChild = 0;
    };

    Outcome Visit(Position position) {
        if (DeferredClient::StatusOf(position.node->Workloads) == NoOutstandingWork) return Outcome::Continues;
        Outcome outcome = Outcome::Continues;
        for (const Ref<IFramePumpedWorkload>& workload : position.node->Workloads) {
            if ((workload.Get()->*position.call)(_delta) == BlockingWork) outcome = Outcome::Blocks;
            if (ReturnToBlockingNode()) return Outcome::WentBack;
        }
        return outcome;
    }

    // Goes back to the topmost ancestor that now has blocking work. Returns false if there is none.
    bool ReturnToBlockingNode() {
        const int32_t ancestors = _path.Count() - 1;
        for (int32_t i = 0; i < ancestors; ++i) {
            const Node* node = _path.AsSpan()[i].node;
            if (DeferredClient::StatusOf(node->Workloads) != BlockingWork) continue;
            _path.PopSeveral(_path.Count() - i);
            _path.Push({node, &IFramePumpedWorkload::PerformReentrantFrameWork});
            return true;
        }
        return false;
    }

    void GoToNextNode() {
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

    Core::Collections::ScratchStack<Position> _path; // from the root to the current node
    const TimeSpan _delta;
};

ThrottlingWorkloadTree::ThrottlingWorkloadTree(Node rootNode) : _root(std::move(rootNode)), _maxDepth(DepthOf(_root)) {}

WorkloadStatus ThrottlingWorkloadTree::Status() const { return StatusOf(_root); }

WorkloadStatus ThrottlingWorkloadTree::PerformFrameWork(TimeSpan deltaFrameTime) {
    Traversal(*this, &IFramePumpedWorkload::PerformFrameWork, deltaFrameTime).Run();
    return Status();
}

WorkloadStatus ThrottlingWorkloadTree::PerformReentrantFrameWork(TimeSpan deltaFrameTime) {
    Traversal(*this, &IFramePumpedWorkload::PerformReentrantFrameWork, deltaFrameTime).Run();
    return Status();
}

} // namespace Qz::DeferredClient
