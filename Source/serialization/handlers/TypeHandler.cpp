#include "serialization/handlers/TypeHandler.h"

#include "serialization/SerializationException.h"

namespace Qz::Serialization {

const Ref<TypeHandler::Cache>& TypeHandler::Cache::Global() {
    static const Ref<Cache> sGlobal = New<Cache>();
    return sGlobal;
}

TypeHandler* TypeHandler::Cache::TryGetHandler(const Type& type) {
    const TypeRecord* record = TypeRegistry::Find(type);
    if (!record) return nullptr;
    return &_handlers.try_emplace(record, *record).first->second;
}

TypeHandler& TypeHandler::Cache::GetHandler(const Type& type) {
    if (TypeHandler* handler = TryGetHandler(type)) return *handler;
    throw SerializationException("unable to find type handler for type " + type.FullName());
}

static void Override(TypeHooks& hooks, const TypeHooks& by) {
    auto take = [](auto& function, const auto& other) {
        if (other) function = other;
    };
    take(hooks.create, by.create);
    take(hooks.createBlank, by.createBlank);
    take(hooks.load, by.load);
    take(hooks.loadNode, by.loadNode);
    take(hooks.write, by.write);
    take(hooks.preSerialize, by.preSerialize);
    take(hooks.postDeserialize, by.postDeserialize);
    take(hooks.postDeserializeRoot, by.postDeserializeRoot);
    take(hooks.postDeserializeStream, by.postDeserializeStream);
}

const TypeHooks* TypeHandler::Cache::FindHooks(const TypeRecord& record, std::deque<TypeHooks>& made) const {
    std::vector<const TypeHooks*> changes; // highest priority first
    for (const Cache* cache = this; cache; cache = cache->_parent.Get())
        for (const TypeRecord* known : {&record, static_cast<const TypeRecord*>(record.definition)})
            if (auto own = cache->_handlers.find(known); own != cache->_handlers.end())
                changes.push_back(&own->second.hooks);
    if (changes.empty()) return record.hasHooks ? &record.hooks : nullptr;

    TypeHooks& changed = made.emplace_back(record.hooks);
    for (auto change = changes.rbegin(); change != changes.rend(); ++change) Override(changed, **change);
    return &changed;
}

} // namespace Qz::Serialization
