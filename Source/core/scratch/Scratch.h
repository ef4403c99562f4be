#pragma once
// Temporary collections for a single operation. They reuse the memory of earlier scratch collections on the same
// thread.
//
//     ScratchList<Ref<Player>> players;                   // used like a DynamicArray
//     ScratchSet<int32_t> seen;                           // for the iteration order, see PlaceTable.h
//     ScratchDictionary<std::string, int32_t> left(all);  // starts with a copy of the dictionary `all`
//     players.Dispose();                                  // empties the list and releases its memory early
//
// Scratch collections can be moved, but not copied.
#include "core/containers/DynamicArray.h"
#include "core/scratch/PlaceTable.h"

#include <string>

namespace Qz::Core::Collections {

// The empty collections of one type that each thread keeps in order to reuse their memory.
template<class C> class SpareCollections {
public:
    static C Take() {
        if (sIsThreadEnding || sSpare.collections.empty()) return C();
        C taken = std::move(sSpare.collections.back());
        sSpare.collections.pop_back();
        return taken;
    }
    static void GiveBack(C collection) {
        if (!IsWorthKeeping(collection)) return;
        if constexpr (requires { collection.Clear(); })
            collection.Clear();
        else
            collection.clear();
        if (!sIsThreadEnding && sSpare.collections.size() < cMaxCollections)
            sSpare.collections.push_back(std::move(collection));
    }

private:
    static constexpr size_t cMaxCollections = 8;
    static constexpr int32_t cMaxElements = 4096;

    static bool IsWorthKeeping(const C& collection) {
        if constexpr (requires { collection.Capacity(); })
            return collection.Capacity() > 0 && collection.Capacity() <= cMaxElements;
        else
            return CountOf(collection) > 0 && CountOf(collection) <= cMaxElements;
    }

    struct Spare {
        std::vector<C> collections;
        ~Spare() { sIsThreadEnding = true; }
    };
    // Set when sSpare is destroyed. Scratch collections may be destroyed even later.
    static inline thread_local bool sIsThreadEnding = false;
    static inline thread_local Spare sSpare;
};

template<class C> class Scratch : public C {
public:
    Scratch() : C(SpareCollections<C>::Take()) {}
    // Copies the elements of a list or set, or the entries of a dictionary.
    template<class Source>
        requires(!std::derived_from<Source, Scratch>) && requires(const Source& source) { source.begin(); }
    explicit Scratch(const Source& source) : Scratch() {
        for (const auto& element : source) {
            if constexpr (requires { this->Add(element.first, element.second); })
                this->Add(element.first, element.second);
            else
                this->Add(element);
        }
    }
    explicit Scratch(int32_t capacity)
        requires requires(C& c) { c.EnsureCapacity(capacity); }
        : Scratch() {
        this->EnsureCapacity(capacity);
    }
    template<class T> Scratch(std::initializer_list<T> elements) : Scratch() {
        for (const T& element : elements) this->Add(element);
    }
    Scratch(Scratch&& other) noexcept : C(std::exchange(static_cast<C&>(other), C())) {}
    Scratch& operator=(Scratch&& other) noexcept {
        if (this == &other) return *this;
        Dispose();
        static_cast<C&>(*this) = std::exchange(static_cast<C&>(other), C());
        return *this;
    }
    ~Scratch() { Dispose(); }

    void Dispose() { SpareCollections<C>::GiveBack(std::exchange(static_cast<C&>(*this), C())); }
};

template<class T> using ScratchList = Scratch<DynamicArray<T>>;
template<class T, class H = Hasher, class E = Equality> using ScratchSet = Scratch<PlaceSet<T, H, E>>;
template<class K, class V> using ScratchDictionary = Scratch<PlaceDictionary<K, V>>;

} // namespace Qz::Core::Collections
