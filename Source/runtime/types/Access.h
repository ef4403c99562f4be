#pragma once
// Access to values that hold others (references, optionals, lists, sets, dictionaries), for code that doesn't know
// their C++ types.
//
//     const Storage& storage = *field.storage;
//     if (storage.elements) storage.elements->count(field.AddressIn(player));
//     if (storage.optional) void* made = storage.optional->emplace(at);        // a zero value
//     if (storage.ref) storage.ref->set(at, object);                           // throws if it has the wrong type
#include "runtime/types/TypeOf.h"

#include <cstddef>

namespace Qz {

[[noreturn]] void RaiseWrongType(const Type& held, const Type& wanted);

struct RefAccess {
    Object* (*target)(const void* ref); // null if the object is gone; a weak reference doesn't keep it
    void (*set)(void* ref, Object* object);
};

struct OptionalAccess {
    const Storage* content;
    const void* (*find)(const void* optional); // null if it is empty
    void* (*emplace)(void* optional);
    void (*reset)(void* optional);
};

struct ElementAccess {
    const Storage* element; // how elements are held; for a dictionary, its keys
    const Storage* value;   // how a dictionary's values are held; null for others
    size_t (*count)(const void* all);
    // Null for collections whose elements aren't contiguous. Otherwise it returns the address of the first element, and
    // Storage::resize makes room for more.
    void* (*first)(void* all);
    void (*walk)(const void* all, void* context, void (*visit)(void* context, const void* element, const void* value));
    // Moves an element into the collection. A dictionary throws if it has the key already.
    void (*add)(void* all, void* element, void* value);
    void (*clear)(void* all);
    const void* (*find)(const void* all, const void* key); // finds a dictionary's value, or null
};

namespace Detail {

template<class T> T* SeenAs(Object* object) {
    if constexpr (std::derived_from<T, Object>)
        if (&object->GetType() == &TypeOf<T>()) return static_cast<T*>(object);
    T* seen = dynamic_cast<T*>(object);
    if (!seen) RaiseWrongType(object->GetType(), TypeOf<T>());
    return seen;
}

template<class R> struct RefAccessOf {
    static Object* Target(const void* ref) {
        const R& held = *static_cast<const R*>(ref);
        if constexpr (cHold<R> == Hold::Weakly)
            return held.Lock().AsObject();
        else
            return held.AsObject();
    }
    static void Set(void* ref, Object* object) {
        auto& held = *static_cast<R*>(ref);
        held = object ? R(SeenAs<typename R::Target>(object), &object->Block()) : R();
    }
    static constexpr RefAccess cAccess{Target, Set};
};

template<class O> struct OptionalAccessOf {
    using Content = typename O::value_type;
    static constexpr OptionalAccess cAccess{
        .content = &StorageOf<Content>::cStorage,
        .find = [](const void* optional) -> const void* {
            const O& held = *static_cast<const O*>(optional);
            return held ? &*held : nullptr;
        },
        .emplace = [](void* optional) -> void* { return &static_cast<O*>(optional)->emplace(); },
        .reset = [](void* optional) { static_cast<O*>(optional)->reset(); }};
};

template<class C>
concept ListOfElements = requires(C& all, typename C::value_type element) {
    all.push_back(std::move(element));
    all.resize(size_t{});
} && !std::same_as<C, std::string>;
template<class C>
concept SetOfElements = requires(C& all, typename C::value_type element) {
    all.Add(std::move(element));
    all.Clear();
    all.Count();
    all.begin();
};
template<class C>
concept MapOfElements = requires(C& all, typename C::value_type entry) {
    all.Add(entry.first, std::move(entry.second));
    all.Clear();
    all.Count();
    all.begin();
};

template<class C> struct ElementAccessOf {
    using Element = typename C::value_type;

    static constexpr ElementAccess Make() {
        ElementAccess access{};
        if constexpr (MapOfElements<C>) {
            using Key = std::remove_const_t<typename Element::first_type>;
            using Mapped = typename Element::second_type;
            access.element = &StorageOf<Key>::cStorage;
            access.value = &StorageOf<Mapped>::cStorage;
            access.add = [](void* all, void* key, void* value) {
                static_cast<C*>(all)->Add(std::move(*static_cast<Key*>(key)), std::move(*static_cast<Mapped*>(value)));
            };
        } else {
            access.element = &StorageOf<Element>::cStorage;
            access.add = [](void* all, void* element, void*) {
                if constexpr (ListOfElements<C>)
                    static_cast<C*>(all)->push_back(std::move(*static_cast<Element*>(element)));
                else
                    static_cast<C*>(all)->Add(std::move(*static_cast<Element*>(element)));
            };
        }
        if constexpr (MapOfElements<C>)
            access.find = [](const void* all, const void* key) -> const void* {
                return static_cast<const C*>(all)->Find(
                    *static_cast<const std::remove_const_t<typename Element::first_type>*>(key));
            };
        if constexpr (ListOfElements<C> && !std::same_as<Element, bool>)
            access.first = [](void* all) -> void* { return static_cast<C*>(all)->data(); };
        access.count = [](const void* all) {
            if constexpr (ListOfElements<C>)
                return static_cast<const C*>(all)->size();
            else
                return static_cast<size_t>(static_cast<const C*>(all)->Count());
        };
        access.clear = [](void* all) {
            if constexpr (ListOfElements<C>)
                static_cast<C*>(all)->clear();
            else
                static_cast<C*>(all)->Clear();
        };
        access.walk = [](const void* all, void* context, void (*visit)(void*, const void*, const void*)) {
            for (const auto& each : *static_cast<const C*>(all)) {
                if constexpr (MapOfElements<C>) {
                    visit(context, &each.first, &each.second);
                } else { // in some libraries, a bool in a list has no address of its own
                    const std::conditional_t<std::same_as<Element, bool>, bool, const Element&> element = each;
                    visit(context, &element, nullptr);
                }
            }
        };
        return access;
    }
    static constexpr ElementAccess cAccess = Make();
};

} // namespace Detail

} // namespace Qz
