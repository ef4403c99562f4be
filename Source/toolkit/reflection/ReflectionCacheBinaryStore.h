#pragma once
// Stores lists of types and members that are slow to collect: a build step writes them to a file, and the program loads
// them from there. The program accesses the lists through ReflectionCache.h.
//
//     ReflectionCacheBinaryStore store;
//     store.StoreCache("handlers", handlers);                                 // a single value or a std::vector
//     Write(store.ToBinary());
//
//     auto loaded = ReflectionCacheBinaryStore::FromBinary(bytes);
//     if (loaded.TryLoadCache("handlers", handlers)) …
//
// Stored values must be equality-comparable, and have a Serialize function that both writes and reads them:
//
//     struct HandlerInfo {
//         const Type* handler = nullptr;
//         const Method* call = nullptr;
//         bool operator==(const HandlerInfo&) const = default;
//         void Serialize(ReflectionCacheSerializer& serializer) {
//             serializer.Serialize(handler);
//             serializer.Serialize(call);
//         }
//     };
//
// Types are stored by name. Types that the program doesn't know are loaded as null.
#include "runtime/collections/Dictionary.h"
#include "toolkit/reflection/ReflectionTables.h"

namespace Qz::Core::TypeCache {

class ReflectionCacheSerializer {
public:
    explicit ReflectionCacheSerializer(ReflectionTables& tables) : _tables(tables) {} // for writing
    ReflectionCacheSerializer(ReflectionTables& tables, std::span<const uint8_t> payload)
        : _tables(tables), _reader(payload) {}

    // Writing a null type or member throws. An entry that equals T() may still contain null pointers, because only a
    // flag is stored for it.
    void Serialize(const Type*& type) { SerializeIndex(type, _tables.types); }
    template<std::derived_from<Member> M> void Serialize(const M*& member) {
        if constexpr (std::same_as<M, Method>)
            SerializeIndex(member, _tables.methods);
        else if constexpr (std::same_as<M, Property>)
            SerializeIndex(member, _tables.properties);
        else
            SerializeIndex(member, _tables.fields);
    }
    template<class T>
        requires requires(T& entry, ReflectionCacheSerializer& serializer) { entry.Serialize(serializer); }
    void Serialize(T& entry) {
        if (SerializeFlag(entry == T()))
            entry = T();
        else
            entry.Serialize(*this);
    }
    template<class T> void Serialize(std::vector<T>& list) {
        list.resize(SerializeCount(list.size()));
        for (T& each : list) Serialize(each);
    }

    std::vector<uint8_t> TakeWritten() { return _writer.TakeBytes(); }

private:
    // When writing, these functions write and return their argument. When reading, they ignore it and return the value
    // from the payload.
    int32_t SerializeNumber(int32_t number);
    bool SerializeFlag(bool flag);
    size_t SerializeCount(size_t count);

    template<class T> void SerializeIndex(const T*& item, const std::vector<const T*>& table) {
        const auto index = static_cast<uint32_t>(SerializeNumber(_reader ? 0 : _tables.Store(item)));
        if (index >= table.size()) throw ArgumentOutOfRangeException("index");
        item = table[index];
    }

    ReflectionTables& _tables;
    std::optional<ByteReader> _reader; // empty while writing
    ByteWriter _writer;
};

class ReflectionCacheBinaryStore {
public:
    static ReflectionCacheBinaryStore FromBinary(std::span<const uint8_t> data);
    std::vector<uint8_t> ToBinary() const;

    template<class V> void StoreCache(std::string uniqueName, V values) {
        ReflectionCacheSerializer serializer(_tables);
        serializer.Serialize(values);
        _caches.Add(std::move(uniqueName), serializer.TakeWritten());
    }
    // If there is no cache with that name, returns false and leaves `values` unchanged.
    template<class V> bool TryLoadCache(std::string_view uniqueName, V& values) {
        const std::vector<uint8_t>* payload = _caches.Find(uniqueName);
        if (!payload) return false;
        ReflectionCacheSerializer(_tables, *payload).Serialize(values);
        return true;
    }

private:
    ReflectionTables _tables;
    Dictionary<std::string, std::vector<uint8_t>> _caches;
};

} // namespace Qz::Core::TypeCache
