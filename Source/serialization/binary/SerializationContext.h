#pragma once
// The settings with which values are written and read: the type handlers (TypeHandler.h), and the options.
//
//     SerializationContext context(cache);             // `cache` is optional
//     context.directLoad = true;                       // before reading
//     Writer writer(context);
//
// A context is used by one thread at a time and must outlive its readers and writers. Change the cache before the
// context is used, and not after.
#include "serialization/SerializationException.h"
#include "serialization/handlers/TypeHandler.h"

#include "runtime/collections/Dictionary.h"

#include <map>

namespace Qz::Serialization {

class SerializationContext {
public:
    explicit SerializationContext(Ref<TypeHandler::Cache> cache = TypeHandler::Cache::Global());
    SerializationContext(const SerializationContext&) = delete;

    // Whether objects are created directly from the bytes. This only works if all types in them are stored in their
    // current versions. If false, values are read through the value tree, which also converts the data of older builds.
    bool directLoad = false;
    bool onlyAllowCurrentVersion = false;
    // Set this for data from untrusted sources. Reading throws if the same data is referred to too often, if an object
    // contains itself (it would stay in memory for ever), or if a dictionary or set has too many keys. Not for direct
    // loads.
    bool limitsReferences = false;
    size_t maxUnfolded = 128 << 10;      // with limitsReferences: how many bytes may be read again for references
    int32_t maxBinarySize = INT32_MAX;   // the longest value that is accepted from a connection
    int32_t maxExceptionDataSize = 1024; // the longest encoded data that an exception carries
    // Called with "exception" and "encoded_data" if the encoded data is longer than `maxExceptionDataSize`.
    std::function<void(const std::map<std::string, std::string>&)> handleLargeExceptionData;

    const Ref<TypeHandler::Cache>& TypeHandlerCache() const; // ObjectDisposedException after Dispose()
    void Dispose();

    // The functions that this context's handlers have for values of the type; null if there are none.
    const TypeHooks* HooksOf(const TypeRecord& record) {
        if (record.index < _hooks.size()) [[likely]]
            if (const TypeHooks* known = _hooks[record.index]; known != &cUnknown) return known;
        return FindHooks(record);
    }
    // The current version of a type. Throws SerializationException if the type can't be stored.
    const TypeVersionInfo& VersionOf(const Type& type) {
        if (&type == _lastType) return *_lastVersion;
        return FindVersion(type);
    }
    // The type that has this id in stored data; null if there is none.
    const TypeRecord* RecordOf(int32_t typeID) {
        if (_lastRecord && _lastRecord->typeID == typeID) return _lastRecord;
        return FindRecord(typeID);
    }
    const TypeVersionInfo& ObjectTypeVersion() const { return *_objectVersion; }

    bool isReading = false; // true while a reader reads a value

private:
    static const TypeHooks cUnknown;
    const TypeHooks* FindHooks(const TypeRecord& record);
    const TypeVersionInfo& FindVersion(const Type& type);
    const TypeRecord* FindRecord(int32_t typeID);

    Ref<TypeHandler::Cache> _cache;
    const TypeVersionInfo* _objectVersion;
    std::vector<const TypeHooks*> _hooks; // indexed by TypeRecord::index
    std::deque<TypeHooks> _madeHooks;
    Dictionary<const Type*, const TypeVersionInfo*> _versions;
    const Type* _lastType = nullptr;
    const TypeVersionInfo* _lastVersion = nullptr;
    Dictionary<int32_t, const TypeRecord*> _records;
    const TypeRecord* _lastRecord = nullptr;
};

} // namespace Qz::Serialization
