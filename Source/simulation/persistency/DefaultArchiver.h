#pragma once
// An archiver knows how the documents of one type are read and written. Archivers are made and registered once, at
// start:
//
//     registry.Register<LinkIdManager>(New<DefaultArchiver<LinkIdManager>>());
//     registry.Register<Value>(New<DefaultArchiver<Value>>());               // documents that aren't objects
//
// If the objects in a document need other type handlers than usual, derive an archiver for them:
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
// An archiver serves any number of stores, on their threads.
#include "serialization/binary/Reader.h"
#include "simulation/persistency/LazyRootObject.h"

namespace Qz::DeferredSim {

class Archiver : public Object {
public:
    // Makes the context in which one document of the store is read and written.
    std::unique_ptr<Serialization::SerializationContext> CreateContext(IPersistencyStore& persistencyStore) const;
    virtual Ref<LazyRootObject> CreateRoot() const = 0;

    // Called if a document can't be read. Reads the value nevertheless if the data has a known kind of damage.
    // Otherwise, returns false, and the first exception is thrown.
    virtual bool TryRecover(Serialization::Reader& reader, Value& value) const { return false; }

protected:
    // Makes a cache of type handlers for one document. Derived archivers change the handlers in it.
    virtual Ref<Serialization::TypeHandler::Cache> CreateNewCache() const;
};

template<class T> class DefaultArchiver : public Archiver {
public:
    Ref<LazyRootObject> CreateRoot() const final { return New<LazilyLoadedRootObject<T>>(); }
};

} // namespace Qz::DeferredSim
