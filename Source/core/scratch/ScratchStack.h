#pragma once
// A temporary stack for a single operation. It reuses memory like the collections in Scratch.h.
//
//     ScratchStack<WorkloadItr> path(tree.MaxDepth());
//     path.Push({root}).childIndex = 0;
//     while (path.Count() > 0 && Advance(path.Peek())) …       // the top element can be modified in place
#include "core/scratch/Scratch.h"

namespace Qz::Core::Collections {

template<class T> class ScratchStack {
public:
    explicit ScratchStack(int32_t capacity = 0) : _elements(capacity) {}

    int32_t Count() const { return _elements.Count(); }
    std::span<T> AsSpan() { return _elements.AsSpan(); } // from bottom to top

    T& Push(T element) { return _elements.Add(std::move(element)); }
    T& Peek() {
        if (Count() == 0) throw InvalidOperationException("Attempt to peek into an empty stack");
        return _elements.Back();
    }
    T Pop() {
        Peek();
        return _elements.SwapBackAndRemove(Count() - 1);
    }
    // Pops the top `numToPop` elements, or all if there are fewer.
    void PopSeveral(int32_t numToPop) {
        if (numToPop < 0) throw ArgumentOutOfRangeException("numToPop");
        numToPop = std::min(numToPop, Count());
        _elements.RemoveRange(Count() - numToPop, numToPop);
    }
    void Clear() { _elements.Clear(); }
    void Dispose() { _elements.Dispose(); }

private:
    ScratchList<T> _elements;
};

} // namespace Qz::Core::Collections
