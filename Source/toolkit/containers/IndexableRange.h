#pragma once
// A view of a range of a list. The elements aren't copied.
//
//     auto elements = New<IndexableRange<Ref<Card>>>(cards, 2, 3);      // elements 2 to 4, at indexes 0 to 2
//     elements->Write(0, ace);                                          // changes element 2 of `cards`
#include "runtime/Exception.h"
#include "toolkit/containers/Container.h"

namespace Qz::Core::Collections {

template<class T, template<class> class Interface> class RangeOver : public Object, public Interface<T> {
public:
    RangeOver(Ref<Interface<T>> values, int32_t start, int32_t count)
        : _values(std::move(values)), _start(start), _count(count) {
        const int32_t available = _values->Count();
        if (start < 0 || start > available) throw ArgumentOutOfRangeException("start");
        if (count < 0 || count > available - start) throw ArgumentOutOfRangeException("count");
    }

    int32_t Count() const override { return _count; }
    void Read(int32_t index, T& element) const override { _values->Read(_start + CheckIndex(index, _count), element); }

protected:
    Ref<Interface<T>> _values;
    int32_t _start;
    int32_t _count;
};

template<class T> using ReadOnlyIndexableRange = RangeOver<T, IReadOnlyIndexable>;

template<class T> class IndexableRange final : public RangeOver<T, IIndexable> {
public:
    using RangeOver<T, IIndexable>::RangeOver;
    void Write(int32_t index, T element) override {
        this->_values->Write(this->_start + CheckIndex(index, this->_count), std::move(element));
    }
};

} // namespace Qz::Core::Collections
