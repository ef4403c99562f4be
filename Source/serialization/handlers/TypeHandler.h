#pragma once
// A cache of handlers says how its owner reads and writes values: as their types say, but for the functions that the
// owner has set in a handler.
//
//     auto cache = TypeHandler::Cache::Global()->CreateCache();
//     cache->GetHandler(TypeOf<Player>()).hooks.create = [this](const Type&) { return CreatePlayer(); };
//     SerializationContext context(cache);
//
// A cache sees the changes of the one that it was made from; its own are its own. The handlers of a cache are changed
// before it is used, by one thread; after that any number of contexts and caches may stand on it.
#include "serialization/versions/TypeRegistry.h"

#include <deque>
#include <unordered_map>

namespace Qz::Serialization {

class TypeHandler {
public:
    class Cache;

    explicit TypeHandler(const TypeRecord& record) : _record(&record) {}

    // The functions that are set here take the place of the type's own, and of those that the cache sees from others.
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
    // The one that all others were made from. A change of its handlers counts for the whole process, and belongs into
    // the start of the program.
    static const Ref<Cache>& Global();

    explicit Cache(Ref<Cache> parent = {}) : _parent(std::move(parent)) {}
    Ref<Cache> CreateCache() { return New<Cache>(RefTo(this)); }

    // The handler that this cache has for the type. Null if the type can't be stored.
    TypeHandler* TryGetHandler(const Type& type);
    TypeHandler& GetHandler(const Type& type); // raises SerializationException

    // All functions that count for the type; null if there are none. Those that come from several handlers are put
    // together in `made`, which has to live as long as they are used.
    const TypeHooks* FindHooks(const TypeRecord& record, std::deque<TypeHooks>& made) const;

private:
    Ref<Cache> _parent;
    std::unordered_map<const TypeRecord*, TypeHandler> _handlers; // nodes stay where they are
};

} // namespace Qz::Serialization
