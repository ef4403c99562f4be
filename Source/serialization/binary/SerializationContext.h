#pragma once
// Settings for reading and writing values: the type handlers (TypeHandler.h) and various options.
//
//     SerializationContext context(cache);             // `cache` is optional
//     context.directLoad = true;                       // options must be set before reading
//     Writer writer(context);
//
// A context may only be used by one thread at a time, and must outlive its readers and writers. The cache must not be
// changed once the context is in use.
#include "serialization/SerializationException.h"
#include "serialization/handlers/TypeHandler.h"

#include "runtime/collections/Dictionary.h"

#include <map>

namespace Qz::Serialization {

class SerializationContext {
public:
    explicit SerializationContext(Ref<TypeHandler::Cache> cache = TypeHandler::Cache::Global());
    SerializationContext(const SerializationContext&) = delete;

    // If true, objects are created directly from the data. All types in the data must then be in their current version.
    // If false, values are loaded through the value tree, and data from older builds is converted.
    bool directLoad = false;
    bool onlyAllowCurrentVersion = false;
    // Enables stricter checks for untrusted data. Reading throws if the same data is referred to too often, if an
    // object contains itself and would never be freed, or if a dictionary or set has too many keys. Not for direct
    // loads.
    bool limitsReferences = false;
    size_t maxRereadSize = 128 << 10;    // with limitsReferences: memory limit for values that are read repeatedly
    int32_t maxBinarySize = INT32_MAX;   // maximum size of a value received from a connection
    int32_t maxExceptionDataSize = 1024; // maximum size of the encoded data in an exception
    // Called with "exception" and "encoded_data" if the encoded data is longer than `maxExceptionDataSize`.
    std::function<void(const std::map<std::string, std::string>&)> handleLargeExceptionData;

    const Ref<TypeHandler::Cache>& TypeHandlerCache() const; // throws ObjectDisposedException after Dispose()
    void Dispose();

    // Returns the hooks that this context uses for the type, or null if there are none.
    const TypeHooks* HooksOf(const TypeRecord& record) {
        if (record.index < _hooks.size()) [[likely]]
            if (const TypeHooks* known = _hooks[record.index]; known != &cUnknown) return known;
        return FindHooks(record);
    }
    // Returns the current version of a type. Throws SerializationException if the type isn't serializable.
    const TypeVersionInfo& VersionOf(const Type& type) {
        if (&type == _lastType) return *_lastVersion;
        return FindVersion(type);
    }
    // Returns the type with this id in serialized data, or null if there is none.
    const TypeRecord* RecordOf(int32_t typeID) {
        if (_lastRecord && _lastRecord->typeID == typeID) return _lastRecord;
        return FindRecord(typeID);
    }
    const TypeVersionInfo& ObjectTypeVersion() const { return *_objectVersion; }

    bool isReading = false; // true while a value is being read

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
