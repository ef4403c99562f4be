#pragma once
// What a type, or whoever reads and writes it, does in its own way. Empty functions are the usual way.
//
//     TypeHandler& players = cache->GetHandler(TypeOf<Player>());       // for this cache alone
//     players.hooks.create = [factory](const Type&) { return factory->CreatePlayer(); };
//     players.hooks.postDeserialize = [resolver](const Place& player) { … };
//
// Hooks of a generic definition, such as TypeOf<ProtoRef<Param<0>>>(), serve all its instances; each call says which
// type it is for.
#include "runtime/types/Value.h"

#include <functional>

namespace Qz::Serialization {

class ITypeValue;
class LoadObject;
class Writer;
struct TypeVersionInfo;

struct TypeHooks {
    std::function<Ref<Object>(const Type& type)> create;
    std::function<Value(const Type& type)> createBlank; // what a member is that older data doesn't have
    // Makes the value of all its loaded parts at once. An object that refers to itself finds nothing there.
    std::function<Value(const LoadObject& parts)> load;
    std::function<Value(ITypeValue& node)> loadNode; // of the value tree, in place of all else; a direct load raises
    std::function<void(const TypeVersionInfo& version, Writer& writer, const ValueView& value)> write; // its data

    std::function<void(const Place& value)> preSerialize;
    std::function<void(const Place& value)> postDeserialize;       // as soon as it is complete
    std::function<void(const Place& value)> postDeserializeRoot;   // objects only: once the whole root value is there
    std::function<void(const Place& value)> postDeserializeStream; // objects only: when the reader is closed
};

} // namespace Qz::Serialization
