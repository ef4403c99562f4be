#pragma once
// The functions with which a type, or a cache of handlers, replaces or extends the default way of reading and writing.
// An empty function leaves the default as it is.
//
//     TypeHandler& players = cache->GetHandler(TypeOf<Player>());       // for this cache alone
//     players.hooks.create = [factory](const Type&) { return factory->CreatePlayer(); };
//     players.hooks.postDeserialize = [resolver](const Place& player) { … };
//
// The hooks of a generic definition, such as TypeOf<ProtoRef<Param<0>>>(), serve all its instances. Each call says for
// which type it is.
#include "runtime/types/Value.h"

#include <functional>

namespace Qz::Serialization {

class ITypeValue;
class LoadObject;
class Writer;
struct TypeVersionInfo;

struct TypeHooks {
    std::function<Ref<Object>(const Type& type)> create;
    std::function<Value(const Type& type)> createBlank; // the value of a member that older data doesn't have
    // Creates the value from all its loaded parts together. If a part refers back to the object, that reference is
    // null.
    std::function<Value(const LoadObject& parts)> load;
    // Creates the value from its node in the value tree, and replaces `create` and `load`. Such a type can't be loaded
    // directly: LoadDirectly() throws.
    std::function<Value(ITypeValue& node)> loadNode;
    // Writes the data of a value: what follows its length and type.
    std::function<void(const TypeVersionInfo& version, Writer& writer, const ValueView& value)> write;

    std::function<void(const Place& value)> preSerialize;
    std::function<void(const Place& value)> postDeserialize;       // as soon as all members are loaded
    std::function<void(const Place& value)> postDeserializeRoot;   // objects only: once the whole root value is loaded
    std::function<void(const Place& value)> postDeserializeStream; // objects only: when the reader is closed
};

} // namespace Qz::Serialization
