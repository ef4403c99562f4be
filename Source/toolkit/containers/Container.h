#pragma once
// Interfaces for lists, so that callers don't depend on how a list is stored. Container implements them with a vector.
//
//     void Show(const IReadOnlyIndexable<Ref<Card>>& cards) { for (const Ref<Card>& card : cards) … }
//     Ref<IIndexable<Ref<Card>>> cards = New<Container<Ref<Card>>>(std::move(list));     // owns the list
//     cards = New<Container<Ref<Card>>>(&_cards);             // refers to a list that must outlive it
//     cards = Container<Ref<Card>>::Empty();                  // a shared empty list
//
// An index outside the list throws IndexOutOfRangeException.
#include "core/containers/Indexing.h"
#include "runtime/objects/Ref.h"

#include <vector>

namespace Qz::Core::Collections {

template<class T> class IReadOnlyIndexable {
public:
    virtual ~IReadOnlyIndexable() = default;
    virtual int32_t Count() const = 0;
    // Returns the element through an argument, so that a class can implement this interface for several element types.
    virtual void Read(int32_t index, T& element) const = 0;

    T operator[](int32_t index) const {
        T element{};
        Read(index, element);
        return element;
    }
    auto begin() const { return IndexIterator(*this); }
    std::default_sentinel_t end() const { return {}; }
};

template<class T> class IIndexable : public IReadOnlyIndexable<T> {
public:
    virtual void Write(int32_t index, T element) = 0;
};

template<class T> class Container final : public Object, public IIndexable<T> {
public:
    explicit Container(std::vector<T> list) : _own(std::move(list)), _list(&_own) {}
    explicit Container(std::vector<T>* list) : _list(list) {}
    Container(const Container&) = delete;

    static const Ref<Container>& Empty() {
        static const Ref<Container> sEmpty = New<Container>(std::vector<T>());
        return sEmpty;
    }

    int32_t Count() const override { return static_cast<int32_t>(_list->size()); }
    void Read(int32_t index, T& element) const override { element = (*_list)[CheckIndex(index, Count())]; }
    void Write(int32_t index, T element) override { (*_list)[CheckIndex(index, Count())] = std::move(element); }

private:
    std::vector<T> _own;
    std::vector<T>* _list;
};

} // namespace Qz::Core::Collections
