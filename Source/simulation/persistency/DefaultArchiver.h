#pragma once
// Defines how documents of one type are read and written. Archivers are created and registered once, during startup:
//
//     registry.Register<LinkIdManager>(New<DefaultArchiver<LinkIdManager>>());
//     registry.Register<Value>(New<DefaultArchiver<Value>>());               // documents that aren't objects
//
// If a type of document needs special type handlers, derive an archiver for it:
//
//     class ShopArchiver final : public DefaultArchiver<Shop> {
//     protected:
//         Ref<TypeHandler::Cache> CreateNewCache() const override {
//             auto cache = DefaultArchiver::CreateNewCache();
//             TryRegisterLoad(*cache, _protoResolver);
//             return cache;
//         }
//     };
//
// An archiver can be used by any number of stores on different threads.
#include "serialization/binary/Reader.h"
#include "simulation/persistency/LazyRootObject.h"

namespace Qz::DeferredSim {

class Archiver : public Object {
public:
    // Creates the context for reading and writing one document of the store.
    std::unique_ptr<Serialization::SerializationContext> CreateContext(IPersistencyStore& persistencyStore) const;
    virtual Ref<LazyRootObject> CreateRoot() const = 0;

    // Called if a document can't be read. Recovers the value if the data has a known kind of damage. Otherwise, returns
    // false, and the original exception is thrown.
    virtual bool TryRecover(Serialization::Reader& reader, Value& value) const { return false; }

protected:
    // Creates a cache of type handlers for one document. Derived archivers can change the handlers in the cache.
    virtual Ref<Serialization::TypeHandler::Cache> CreateNewCache() const;
};

template<class T> class DefaultArchiver : public Archiver {
public:
    Ref<LazyRootObject> CreateRoot() const final { return New<LazilyLoadedRootObject<T>>(); }
};

} // namespace Qz::DeferredSim
