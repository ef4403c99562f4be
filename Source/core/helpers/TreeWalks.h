#pragma once
// Traverses any kind of tree, given a function that returns the children of a node:
//
//     const auto children = [](const Ref<Node>& node) -> auto& { return node->Children(); };
//     for (const Ref<Node>& node : DepthFirstPreTraversal(root, children)) …       // R, A, A1, A2, B
//     for (const Ref<Node>& node : DepthFirstPostTraversal(root, children)) …      // B, A2, A1, A, R
//
// The children of a node are read only once, so they may be removed from the tree while they are visited. The
// traversals are queries: see toolkit/queries/Queries.h.
#include "core/queries/Cursors.h"

#include <vector>

namespace Qz::Core {

template<class Node, class GetChildren> class PreOrderCursor {
public:
    PreOrderCursor(Node root, GetChildren getChildren) : _open{std::move(root)}, _getChildren(std::move(getChildren)) {}

    bool Next() {
        if (_current) {
            const auto first = static_cast<ptrdiff_t>(_open.size());
            for (const Node& child : _getChildren(*_current)) _open.push_back(child);
            std::reverse(_open.begin() + first, _open.end());
            _current.reset();
        }
        if (_open.empty()) return false;
        _current = std::move(_open.back());
        _open.pop_back();
        return true;
    }
    const Node& Current() const { return *_current; }

private:
    std::vector<Node> _open; // nodes to visit; the last one is next
    std::optional<Node> _current;
    GetChildren _getChildren;
};

template<class Node, class GetChildren> class PostOrderCursor {
public:
    PostOrderCursor(Node root, GetChildren getChildren)
        : _open{{std::move(root), false}}, _getChildren(std::move(getChildren)) {}

    bool Next() {
        if (_open.empty()) return false;
        if (_open.back().isExpanded) _open.pop_back(); // the previously visited node
        while (!_open.empty() && !_open.back().isExpanded) {
            _open.back().isExpanded = true;
            const Node parent = _open.back().node;
            for (const Node& child : _getChildren(parent)) _open.push_back({child, false});
        }
        return !_open.empty();
    }
    const Node& Current() const { return _open.back().node; }

private:
    struct Entry {
        Node node;
        bool isExpanded; // whether its children follow it in `_open` or have been visited
    };
    std::vector<Entry> _open;
    GetChildren _getChildren;
};

// Visits each node before its descendants, and siblings in order.
template<class Node, class GetChildren> auto DepthFirstPreTraversal(Node root, GetChildren getChildren) {
    return Enumerable(PreOrderCursor(std::move(root), std::move(getChildren)));
}
// Visits each node after its descendants, and siblings in reverse order.
template<class Node, class GetChildren> auto DepthFirstPostTraversal(Node root, GetChildren getChildren) {
    return Enumerable(PostOrderCursor(std::move(root), std::move(getChildren)));
}

} // namespace Qz::Core
