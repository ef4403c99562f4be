#include "serialization/binary/SerializationContext.h"

namespace Qz::Serialization {

const TypeHooks SerializationContext::cUnknown;

SerializationContext::SerializationContext(Ref<TypeHandler::Cache> cache)
    : _cache(std::move(cache)), _objectVersion(&TypeRegistry::ObjectVersion()) {
    TypeRegistry::RaiseIfFailed();
}

const Ref<TypeHandler::Cache>& SerializationContext::TypeHandlerCache() const {
    if (!_cache) throw ObjectDisposedException("Cannot access a disposed object: SerializationContext");
    return _cache;
}

void SerializationContext::Dispose() {
    _cache = {};
    _hooks.clear();
    _versions.Clear();
    _lastType = nullptr;
}

const TypeHooks* SerializationContext::FindHooks(const TypeRecord& record) {
    if (record.index >= _hooks.size()) _hooks.resize(record.index + 64, &cUnknown);
    return _hooks[record.index] = TypeHandlerCache()->FindHooks(record, _madeHooks);
}

const TypeVersionInfo& SerializationContext::FindVersion(const Type& type) {
    const TypeVersionInfo** known = _versions.Find(&type);
    if (!known) known = &_versions.Add(&type, &TypeRegistry::CurrentVersion(type));
    _lastType = &type;
    _lastVersion = *known;
    return *_lastVersion;
}

const TypeRecord* SerializationContext::FindRecord(int32_t typeID) {
    const TypeRecord** known = _records.Find(typeID);
    if (!known) {
        const TypeRecord* record = TypeRegistry::Find(typeID);
        if (!record) return nullptr;
        known = &_records.Add(typeID, record);
    }
    return _lastRecord = *known;
}

} // namespace Qz::Serialization
