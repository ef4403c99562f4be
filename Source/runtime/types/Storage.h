#pragma once
// How a C++ type is held in memory, as plain functions over addresses: what
// values, fields, parameters and the serializer work with, so that they need no
// template a type.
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
    bool isTrivial; // copied as bytes, and nothing to destroy
    uint32_t size;
    uint32_t alignment;
    void (*construct)(void* at); // the zero value; none if the type can't be made
                                 // without arguments
    void (*copy)(void* at,
                 const void* from);             // into raw memory; none if it can't be copied
    void (*assign)(void* to, const void* from); // over a living value
    void (*destroy)(void* at) noexcept;
    bool (*equal)(const void*,
                  const void*); // none if the type has no equality; the same for
                                // hash and text
    int32_t (*hash)(const void*);
    void (*text)(std::string& out, const void*, std::string_view format, const Culture& culture);
    Value (*read)(const void* from);
    void (*write)(void* to, const Value& value); // raises what Value::As raises
    void (*resize)(void* at,
                   size_t count);   // of arrays and lists; new elements are zero
    const RefAccess* ref;           // of references
    const OptionalAccess* optional; // of optionals
    const ElementAccess* elements;  // of lists, sets and dictionaries
};

namespace Detail {
template<class S> Value ReadStored(const void* from);             // in Value.h
template<class S> void WriteStored(void* to, const Value& value); //

template<class S> constexpr Storage MakeStorage() {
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
} // namespace Detail

template<class S> struct StorageOf {
    static const Storage cStorage;
};
template<class S> constinit const Storage StorageOf<S>::cStorage = Detail::MakeStorage<S>();

// What nearly every type has members of is compiled once, in Storage.cpp.
#define QZ_COMMON_STORAGE(DO)                                                                                          \
    DO(bool)                                                                                                           \
    DO(char16_t)                                                                                                       \
    DO(int8_t) DO(uint8_t) DO(int16_t) DO(uint16_t) DO(int32_t) DO(uint32_t) DO(int64_t) DO(uint64_t) DO(float)        \
        DO(double) DO(std::string) DO(Value) DO(Ref<Object>) DO(std::optional<std::string>) DO(std::optional<int32_t>) \
            DO(std::vector<int32_t>) DO(std::vector<std::string>) DO(std::vector<Param<0>>) DO(Param<0>) DO(Param<1>)
#define QZ_ELSEWHERE(TYPE) extern template struct StorageOf<TYPE>;
QZ_COMMON_STORAGE(QZ_ELSEWHERE)
#undef QZ_ELSEWHERE

} // namespace Qz
