#pragma once
// How one owner reads and writes values: as their types say, but for what it changed.
//
//     auto cache = TypeHandler::Cache::Global()->CreateCache();
//     cache->GetHandler(TypeOf<Player>()).hooks.create = [this](const Type&) { return CreatePlayer(); };
//     SerializationContext context(cache);
//
// A cache sees the changes of the one it was made from; its own are its own. It is changed before it is used, by one
// thread; after that any number of contexts and caches may stand on it.
#include "serialization/versions/TypeRegistry.h"

#include <deque>
#include <unordered_map>

namespace Qz::Serialization {

class TypeHandler {
public:
    class Cache;

    explicit TypeHandler(const TypeRecord& record) : _record(&record) {}

    TypeHooks hooks; // in place of what the type says, and of what the caches say that this one was made from

    const TypeRecord& Record() const noexcept { return *_record; }
    const std::string& FullName() const noexcept { return _record->fullName; }
    int32_t TypeID() const noexcept { return _record->typeID; }
    const TypeVersionInfo* CurrentVersion() const noexcept { return _record->current; }

private:
    const TypeRecord* _record;
};

class TypeHandler::Cache : public Object {
public:
    static const Ref<Cache>& Global(); // what types say themselves; nobody changes it

    explicit Cache(Ref<Cache> parent = {}) : _parent(std::move(parent)) {}
    Ref<Cache> CreateCache() { return New<Cache>(RefTo(this)); }

    // This cache's own handler. Null if the type can't be stored.
    TypeHandler* TryGetHandler(const Type& type);
    TypeHandler& GetHandler(const Type& type); // raises SerializationException

    // What to do with values of the type; null if nothing is special about it. What has to be put together for it is
    // kept in `made`.
    const TypeHooks* FindHooks(const TypeRecord& record, std::deque<TypeHooks>& made) const;

private:
    Ref<Cache> _parent;
    std::unordered_map<const TypeRecord*, TypeHandler> _handlers; // nodes stay where they are
};

} // namespace Qz::Serialization
