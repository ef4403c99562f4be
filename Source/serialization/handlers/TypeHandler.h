#pragma once
// A TypeHandler customizes how values of one type are read and written. Its hooks apply to all contexts that use its
// cache.
//
//     auto cache = TypeHandler::Cache::Global()->CreateCache();
//     cache->GetHandler(TypeOf<Player>()).hooks.create = [this](const Type&) { return CreatePlayer(); };
//     SerializationContext context(cache);
//
// A cache inherits the hooks of the cache that it was created from. Set its hooks on one thread, before it is first
// used. After that, any number of contexts and caches can share it.
#include "serialization/versions/TypeRegistry.h"

#include <deque>
#include <unordered_map>

namespace Qz::Serialization {

class TypeHandler {
public:
    class Cache;

    explicit TypeHandler(const TypeRecord& record) : _record(&record) {}

    // These hooks override the type's own hooks and those that the cache inherits.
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
    // Returns the root of all caches. Its hooks apply to the whole process and must be set during startup.
    static const Ref<Cache>& Global();

    explicit Cache(Ref<Cache> parent = {}) : _parent(std::move(parent)) {}
    Ref<Cache> CreateCache() { return New<Cache>(RefTo(this)); }

    // Returns this cache's handler for the type, or null if the type isn't serializable.
    TypeHandler* TryGetHandler(const Type& type);
    TypeHandler& GetHandler(const Type& type); // throws SerializationException instead of returning null

    // Returns all hooks that apply to the type, or null if there are none. If several handlers have hooks, they are
    // merged into a new entry of `made`. `made` must outlive the result.
    const TypeHooks* FindHooks(const TypeRecord& record, std::deque<TypeHooks>& made) const;

private:
    Ref<Cache> _parent;
    std::unordered_map<const TypeRecord*, TypeHandler> _handlers; // never moves its elements: callers refer to them
};

} // namespace Qz::Serialization
