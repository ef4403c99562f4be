#pragma once
// A TypeHandler has functions that change how values of its type are read and written. They apply wherever its cache is
// used.
//
//     auto cache = TypeHandler::Cache::Global()->CreateCache();
//     cache->GetHandler(TypeOf<Player>()).hooks.create = [this](const Type&) { return CreatePlayer(); };
//     SerializationContext context(cache);
//
// A cache inherits the changes of the cache that it was created from. Change its handlers on one thread, before it is
// used. After that, any number of contexts and caches may use it.
#include "serialization/versions/TypeRegistry.h"

#include <deque>
#include <unordered_map>

namespace Qz::Serialization {

class TypeHandler {
public:
    class Cache;

    explicit TypeHandler(const TypeRecord& record) : _record(&record) {}

    // Functions that are set here replace the type's own, and those that the cache inherits.
    TypeHooks hooks;

    const TypeRecord& Record() const noexcept { return *_record; }
    const std::string& FullName() const noexcept { return _record->fullName; }
    int32_t TypeID() const noexcept { return _record->typeID; }
    const TypeVersionInfo* CurrentVersion() const noexcept { return _record->current; }

private:
    const TypeRecord* _record;
};

class TypeHandler::Cache : public Object {
public:
    // The cache from which all others are created. A change to its handlers applies to the whole process, and has to be
    // made when the program starts.
    static const Ref<Cache>& Global();

    explicit Cache(Ref<Cache> parent = {}) : _parent(std::move(parent)) {}
    Ref<Cache> CreateCache() { return New<Cache>(RefTo(this)); }

    // The handler that this cache has for the type. Null if the type can't be stored.
    TypeHandler* TryGetHandler(const Type& type);
    TypeHandler& GetHandler(const Type& type); // throws SerializationException

    // All functions that apply to the type; null if there are none. If they come from several handlers, they are
    // combined in `made`, which has to live as long as they are used.
    const TypeHooks* FindHooks(const TypeRecord& record, std::deque<TypeHooks>& made) const;

private:
    Ref<Cache> _parent;
    std::unordered_map<const TypeRecord*, TypeHandler> _handlers; // references to the handlers stay valid
};

} // namespace Qz::Serialization
