#pragma once
// Access to values that contain other values (references, optionals, lists, sets and dictionaries), for code that
// doesn't know their C++ types.
//
//     const Storage& storage = *field.storage;
//     if (storage.elements) storage.elements->count(field.AddressIn(player));
//     if (storage.optional) void* made = storage.optional->emplace(at);        // creates a zero value
//     if (storage.ref) storage.ref->set(at, object);                           // throws if it has the wrong type
#include "runtime/types/TypeOf.h"

#include <cstddef>

namespace Qz {

[[noreturn]] void RaiseWrongType(const Type& held, const Type& wanted);

struct RefAccess {
    // Returns null if the object is gone. If the reference is weak, the returned object may be destroyed at any time.
    Object* (*target)(const void* ref);
    void (*set)(void* ref, Object* object);
};

struct OptionalAccess {
    const Storage* content;
    const void* (*find)(const void* optional); // returns null if the optional is empty
    void* (*emplace)(void* optional);
    void (*reset)(void* optional);
};

struct ElementAccess {
    const Storage* element; // how the elements are stored; for a dictionary, the keys
    const Storage* value;   // how a dictionary's values are stored; null for other collections
    size_t (*count)(const void* collection);
    // Returns the address of the first element. This function is null for collections whose elements aren't contiguous.
    // To add elements, use Storage::resize.
    void* (*first)(void* collection);
    void (*walk)(const void* collection, void* context,
                 void (*visit)(void* context, const void* element, const void* value));
    // Moves an element into the collection. Throws if a dictionary already contains the key.
    void (*add)(void* collection, void* element, void* value);
    void (*clear)(void* collection);
    const void* (*find)(const void* collection, const void* key); // returns a dictionary's value, or null
};

namespace Detail {

template<class T> T* PointerAs(Object* object) {
    if constexpr (std::derived_from<T, Object>)
        if (&object->GetType() == &TypeOf<T>()) return static_cast<T*>(object);
    T* pointer = dynamic_cast<T*>(object);
    if (!pointer) RaiseWrongType(object->GetType(), TypeOf<T>());
    return pointer;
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
        held = object ? R(PointerAs<typename R::Target>(object), &object->Block()) : R();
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
concept ListOfElements = requires(C& collection, typename C::value_type element) {
    collection.push_back(std::move(element));
    collection.resize(size_t{});
} && !std::same_as<C, std::string>;
template<class C>
concept SetOfElements = requires(C& collection, typename C::value_type element) {
    collection.Add(std::move(element));
    collection.Clear();
    collection.Count();
    collection.begin();
};
template<class C>
concept MapOfElements = requires(C& collection, typename C::value_type entry) {
    collection.Add(entry.first, std::move(entry.second));
    collection.Clear();
    collection.Count();
    collection.begin();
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
            access.add = [](void* collection, void* key, void* value) {
                static_cast<C*>(collection)
                    ->Add(std::move(*static_cast<Key*>(key)), std::move(*static_cast<Mapped*>(value)));
            };
        } else {
            access.element = &StorageOf<Element>::cStorage;
            access.add = [](void* collection, void* element, void*) {
                if constexpr (ListOfElements<C>)
                    static_cast<C*>(collection)->push_back(std::move(*static_cast<Element*>(element)));
                else
                    static_cast<C*>(collection)->Add(std::move(*static_cast<Element*>(element)));
            };
        }
        if constexpr (MapOfElements<C>)
            access.find = [](const void* collection, const void* key) -> const void* {
                return static_cast<const C*>(collection)
                    ->Find(*static_cast<const std::remove_const_t<typename Element::first_type>*>(key));
            };
        if constexpr (ListOfElements<C> && !std::same_as<Element, bool>)
            access.first = [](void* collection) -> void* { return static_cast<C*>(collection)->data(); };
        access.count = [](const void* collection) {
            if constexpr (ListOfElements<C>)
                return static_cast<const C*>(collection)->size();
            else
                return static_cast<size_t>(static_cast<const C*>(collection)->Count());
        };
        access.clear = [](void* collection) {
            if constexpr (ListOfElements<C>)
                static_cast<C*>(collection)->clear();
            else
                static_cast<C*>(collection)->Clear();
        };
        access.walk = [](const void* collection, void* context, void (*visit)(void*, const void*, const void*)) {
            for (const auto& each : *static_cast<const C*>(collection)) {
                if constexpr (MapOfElements<C>) {
                    visit(context, &each.first, &each.second);
                } else { // the elements of a std::vector<bool> have no addresses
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
