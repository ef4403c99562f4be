#pragma once
// A stack whose Push returns a scope. Ending the scope removes the element and everything above it.
//
//     ScopedStack<Frame> frames;
//     auto scope = frames.Push({type, text});      // the scope must not outlive the stack
//     …
//     scope.End();                                 // removes this frame and any frames above it
//     for (const Frame& frame : frames) …          // from top to bottom
//
// End has no effect if the element has already been removed, so scopes may be ended in any order, repeatedly or not at
// all.
#include "core/containers/DynamicArray.h"

namespace Qz::Core::Collections {

template<class T> class ScopedStack {
public:
    class ScopeContext {
    public:
        ScopeContext() = default;
        void End() const {
            if (_stack) _stack->TryUnwind(*this);
        }

    private:
        friend class ScopedStack;
        ScopeContext(ScopedStack* stack, int32_t index, int32_t version)
            : _stack(stack), _index(index), _version(version) {}

        ScopedStack* _stack = nullptr;
        int32_t _index = 0;
        int32_t _version = 0;
    };

    class Iterator {
    public:
        explicit Iterator(const ScopedStack& stack) : _stack(&stack), _index(stack._count - 1) {}
        const T& operator*() const {
            if (_index >= _stack->_count) throw InvalidOperationException("collection modified; index no longer valid");
            return _stack->_items[_index].value;
        }
        Iterator& operator++() {
            --_index;
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return _index < 0; }

    private:
        const ScopedStack* _stack;
        int32_t _index;
    };

    explicit ScopedStack(int32_t capacity = 0) : _items(capacity) {}
    ScopedStack(const ScopedStack&) = delete; // scopes point to the stack
    ScopedStack& operator=(const ScopedStack&) = delete;

    int32_t Count() const { return _count; }
    Iterator begin() const { return Iterator(*this); }
    std::default_sentinel_t end() const { return {}; }

    ScopeContext Push(T value) {
        if (_count == _items.Count())
            _items.Add({std::move(value), 0});
        else
            _items[_count] = {std::move(value), _items[_count].version + 1};
        const int32_t index = _count++;
        return {this, index, _items[index].version};
    }
    void UnwindStack(int32_t count) {
        if (count < 0 || count > _count) throw ArgumentOutOfRangeException("count");
        UnwindStackTo(_count - count);
    }
    void Clear() { UnwindStackTo(0); }

private:
    struct StackItem {
        T value{};
        int32_t version = 0; // incremented when the slot is reused, to invalidate older scopes
    };

    void TryUnwind(const ScopeContext& scope) {
        if (scope._index < _count && _items[scope._index].version == scope._version) UnwindStackTo(scope._index);
    }
    void UnwindStackTo(int32_t index) {
        while (_count > index) {
            --_count;
            [[maybe_unused]] const T removed =
                std::exchange(_items[_count].value, T()); // the element's destructor may use this stack
        }
    }

    DynamicArray<StackItem> _items; // never shrinks
    int32_t _count = 0;
};

} // namespace Qz::Core::Collections
