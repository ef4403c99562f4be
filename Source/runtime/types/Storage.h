#pragma once
// Describes how a C++ type is stored in memory, with plain functions that take addresses. Values, fields, parameters
// and the serializer use these functions, so they need no template instantiation for each type.
//
//     const Storage& storage = StorageOf<std::optional<int>>::cStorage;
//     storage.type == &TypeOf<int>(), storage.hold == Hold::Optional
//     Value value = storage.read(address);
#include "runtime/text/Text.h"
#include "runtime/types/Access.h"
#include "runtime/types/Equality.h"

#include <new>

namespace Qz {

struct Storage {
    const Type* type;
    Hold hold;
    bool isTrivial; // the value can be copied with memcpy and needs no destructor call
    uint32_t size;
    uint32_t alignment;

    // Each of these functions is null if the type doesn't support it.
    void (*construct)(void* at);                // creates a zero value in raw memory
    void (*copy)(void* at, const void* from);   // copies into raw memory
    void (*assign)(void* to, const void* from); // overwrites an existing value
    void (*destroy)(void* at) noexcept;
    bool (*equal)(const void* a, const void* b);
    int32_t (*hash)(const void* a);
    void (*text)(std::string& out, const void* a, std::string_view format, const Culture& culture);
    Value (*read)(const void* from);
    void (*write)(void* to, const Value& value); // throws the same exceptions as Value::As
    void (*resize)(void* at, size_t count);      // for arrays and lists; new elements are zero

    const RefAccess* ref;           // null unless the type is a reference
    const OptionalAccess* optional; // null unless the type is an optional
    const ElementAccess* elements;  // null unless the type is a list, a set or a dictionary
};

namespace Detail {
template<class S> Value ReadStored(const void* from); // defined in Value.h
template<class S> void WriteStored(void* to, const Value& value);

template<class S> constexpr Storage MakeOwnStorage() {
    Storage storage{.type = &TypeOf<S>(),
                    .hold = cHold<S>,
                    .isTrivial = std::is_trivially_copyable_v<S>,
                    .size = sizeof(S),
                    .alignment = alignof(S),
                    .destroy = [](void* at) noexcept { static_cast<S*>(at)->~S(); }};
    if constexpr (std::is_default_constructible_v<S>) storage.construct = [](void* at) { ::new (at) S(); };
    if constexpr (std::is_copy_constructible_v<S>) {
        storage.copy = [](void* at, const void* from) { ::new (at) S(*static_cast<const S*>(from)); };
        storage.read = &ReadStored<S>;
    }
    if constexpr (std::is_copy_assignable_v<S>) {
        storage.assign = [](void* to, const void* from) { *static_cast<S*>(to) = *static_cast<const S*>(from); };
        storage.write = &WriteStored<S>;
    }
    if constexpr (!std::is_void_v<typename ElementOf<S>::Type> && requires(S& list) { list.resize(size_t{}); })
        storage.resize = [](void* at, size_t count) { static_cast<S*>(at)->resize(count); };
    if constexpr (cHold<S> == Hold::ByRef || cHold<S> == Hold::Weakly) storage.ref = &RefAccessOf<S>::cAccess;
    if constexpr (cHold<S> == Hold::Optional) storage.optional = &OptionalAccessOf<S>::cAccess;
    if constexpr (ListOfElements<S> || SetOfElements<S> || MapOfElements<S>)
        storage.elements = &ElementAccessOf<S>::cAccess;
    if constexpr (HasEquality<S>)
        storage.equal = [](const void* a, const void* b) {
            return AreEqual(*static_cast<const S*>(a), *static_cast<const S*>(b));
        };
    if constexpr (HasHash<S>) storage.hash = [](const void* a) { return HashOf(*static_cast<const S*>(a)); };
    if constexpr (HasText<S>)
        storage.text = [](std::string& out, const void* a, std::string_view format, const Culture& culture) {
            AppendText(out, *static_cast<const S*>(a), format, culture);
        };
    return storage;
}

// All references have the same memory layout, regardless of the type they refer to. The same is true for an enumeration
// and its underlying integer, and for lists of such types. Types with the same AlikeOf::Type share functions that are
// compiled only once. Otherwise, a thousand classes would take minutes to compile.
template<class S> struct AlikeOf {
    using Type = void;
};
template<class E>
    requires std::is_enum_v<E>
struct AlikeOf<E> {
    using Type = std::underlying_type_t<E>;
};
template<class T> struct AlikeOf<Ref<T>> {
    using Type = Ref<Object>;
};
template<class T> struct AlikeOf<WeakRef<T>> {
    using Type = WeakRef<Object>;
};
template<class T>
    requires(!std::is_void_v<typename AlikeOf<T>::Type> && std::is_void_v<typename ElementOf<T>::Type>)
struct AlikeOf<std::vector<T>> {
    using Type = std::vector<typename AlikeOf<T>::Type>;
};
template<class T> struct AlikeOf<Array<T>> : AlikeOf<std::vector<T>> {};
// Dictionaries of references with the most common key types also share their functions.
template<class K, class T, class H, class E>
    requires(std::same_as<K, std::string> || std::same_as<K, int32_t>)
struct AlikeOf<Dictionary<K, Ref<T>, H, E>> {
    using Type = Dictionary<K, Ref<Object>, H, E>;
};

// These functions are defined in AlikeFunctions.h.
template<class Alike> struct AlikeFunctions {
    static void Construct(void* at);
    static void Copy(void* at, const void* from);
    static void Assign(void* to, const void* from);
    static void Destroy(void* at) noexcept;
    static bool Equal(const void* a, const void* b);
    static int32_t Hash(const void* a);
    static void Text(std::string& out, const void* a, std::string_view format, const Culture& culture);

    static Object* Target(const void* ref);

    static void Resize(void* collection, size_t count);
    static size_t Count(const void* collection);
    static void* First(void* collection);
    static void Walk(const void* collection, void* context, void (*visit)(void*, const void*, const void*));
    static void Add(void* collection, void* element, void* value);
    static void Clear(void* collection);
    static const void* Find(const void* collection, const void* key);
};
// These three functions also need to know the exact type.
void SetRefAlike(void* ref, Object* object, const Storage& storage);
Value ReadAlike(const void* from, const Storage& storage);
void WriteAlike(void* to, const Value& value, const Storage& storage);

template<class S> struct AlikeRef {
    static constexpr RefAccess cAccess{
        .target = &AlikeFunctions<typename AlikeOf<S>::Type>::Target,
        .set = [](void* ref, Object* object) { SetRefAlike(ref, object, StorageOf<S>::cStorage); }};
};
template<class S> struct AlikeElements {
    using Functions = AlikeFunctions<typename AlikeOf<S>::Type>;
    static constexpr ElementAccess cAccess{.element = &StorageOf<typename ElementOf<S>::Type>::cStorage,
                                           .count = &Functions::Count,
                                           .first = &Functions::First,
                                           .walk = &Functions::Walk,
                                           .add = &Functions::Add,
                                           .clear = &Functions::Clear};
};

template<class K, class T, class H, class E> struct AlikeElements<Dictionary<K, Ref<T>, H, E>> {
    using Functions = AlikeFunctions<Dictionary<K, Ref<Object>, H, E>>;
    static constexpr ElementAccess cAccess{.element = &StorageOf<K>::cStorage,
                                           .value = &StorageOf<Ref<T>>::cStorage,
                                           .count = &Functions::Count,
                                           .walk = &Functions::Walk,
                                           .add = &Functions::Add,
                                           .clear = &Functions::Clear,
                                           .find = &Functions::Find};
};

template<class S> constexpr Storage MakeAlikeStorage() {
    using Alike = typename AlikeOf<S>::Type;
    using Functions = AlikeFunctions<Alike>;
    Storage storage{.type = &TypeOf<S>(),
                    .hold = cHold<S>,
                    .isTrivial = std::is_enum_v<S>,
                    .size = sizeof(S),
                    .alignment = alignof(S),
                    .construct = &Functions::Construct,
                    .copy = &Functions::Copy,
                    .assign = &Functions::Assign,
                    .destroy = &Functions::Destroy,
                    .equal = &Functions::Equal,
                    .hash = &Functions::Hash,
                    .read = &ReadStored<S>,
                    .write = &WriteStored<S>};
    if constexpr (std::is_enum_v<S>)
        storage.text = [](std::string& out, const void* a, std::string_view format, const Culture& culture) {
            AppendText(out, *static_cast<const S*>(a), format, culture);
        };
    else if constexpr (HasText<Alike>)
        storage.text = &Functions::Text;
    if constexpr (!std::is_void_v<typename ElementOf<S>::Type>) {
        storage.resize = &Functions::Resize;
        storage.elements = &AlikeElements<S>::cAccess;
    } else if constexpr (cKind<S> == TypeKind::Collection) {
        storage.elements = &AlikeElements<S>::cAccess;
    } else if constexpr (cHold<S> != Hold::InPlace) {
        storage.ref = &AlikeRef<S>::cAccess;
    }
    return storage;
}

template<class S> constexpr Storage MakeStorage() {
    if constexpr (std::is_void_v<typename AlikeOf<S>::Type>)
        return MakeOwnStorage<S>();
    else
        return MakeAlikeStorage<S>();
}
} // namespace Detail

template<class S> struct StorageOf {
    static const Storage cStorage;
};
template<class S> constinit const Storage StorageOf<S>::cStorage = Detail::MakeStorage<S>();

// The storage of the most common member types is compiled once, in Storage.cpp.
#define QZ_COMMON_STORAGE(DO)                                                                                          \
    DO(bool)                                                                                                           \
    DO(char16_t)                                                                                                       \
    DO(int8_t)                                                                                                         \
    DO(uint8_t)                                                                                                        \
    DO(int16_t)                                                                                                        \
    DO(uint16_t)                                                                                                       \
    DO(int32_t)                                                                                                        \
    DO(uint32_t)                                                                                                       \
    DO(int64_t)                                                                                                        \
    DO(uint64_t)                                                                                                       \
    DO(float)                                                                                                          \
    DO(double)                                                                                                         \
    DO(std::string)                                                                                                    \
    DO(Value)                                                                                                          \
    DO(Ref<Object>)                                                                                                    \
    DO(std::optional<std::string>)                                                                                     \
    DO(std::optional<int32_t>)                                                                                         \
    DO(std::vector<int32_t>)                                                                                           \
    DO(std::vector<std::string>)                                                                                       \
    DO(std::vector<Param<0>>)                                                                                          \
    DO(Param<0>)                                                                                                       \
    DO(Param<1>)
#define QZ_INSTANTIATED_ELSEWHERE(TYPE) extern template struct StorageOf<TYPE>;
QZ_COMMON_STORAGE(QZ_INSTANTIATED_ELSEWHERE)
#undef QZ_INSTANTIATED_ELSEWHERE

} // namespace Qz
