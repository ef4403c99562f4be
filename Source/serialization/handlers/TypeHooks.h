#pragma once
// Hooks with which a type or a cache of handlers customizes reading and writing. An empty function keeps the default
// behaviour.
//
//     TypeHandler& players = cache->GetHandler(TypeOf<Player>());       // only for contexts with this cache
//     players.hooks.create = [factory](const Type&) { return factory->CreatePlayer(); };
//     players.hooks.postDeserialize = [resolver](const Place& player) { … };
//
// The hooks of a generic definition, such as TypeOf<ProtoRef<Param<0>>>(), apply to all its instances. Each call
// identifies the actual type.
#include "runtime/types/Value.h"

#include <functional>

namespace Qz::Serialization {

class ITypeValue;
class LoadObject;
class Writer;
struct TypeVersionInfo;

struct TypeHooks {
    std::function<Ref<Object>(const Type& type)> create;
    std::function<Value(const Type& type)> createBlank; // creates the type's default value (VersionTypeData.h)
    // Creates the value after all its members are loaded. If a member refers back to the value, that reference is null.
    std::function<Value(const LoadObject& parts)> load;
    // Creates the value from its node in the value tree, instead of using `create` and `load`. Direct loads of such a
    // type throw.
    std::function<Value(ITypeValue& node)> loadNode;
    // Writes the data of a value. The caller writes the length and type in front of it.
    std::function<void(const TypeVersionInfo& version, Writer& writer, const ValueView& value)> write;

    std::function<void(const Place& value)> preSerialize;
    std::function<void(const Place& value)> postDeserialize;       // as soon as all members are loaded
    std::function<void(const Place& value)> postDeserializeRoot;   // objects only: once the whole root value is loaded
    std::function<void(const Place& value)> postDeserializeStream; // objects only: when the reader is closed
};

} // namespace Qz::Serialization
