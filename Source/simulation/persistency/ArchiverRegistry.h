#pragma once
// Holds an archiver for each type of document. The registry is filled once, during startup, and can then be shared by
// any number of stores.
//
//     registry->Register<Shop>(New<ShopArchiver>(protoResolver));            // see DefaultArchiver.h
#include "runtime/collections/Dictionary.h"
#include "runtime/objects/Ref.h"

namespace Qz::DeferredSim {

class Archiver;
template<class T> class DefaultArchiver;

class ArchiverRegistry : public Object {
public:
    class IPopulator {
    public:
        virtual ~IPopulator() = default;
        virtual void PopulateRegistry(ArchiverRegistry& archiverRegistry) = 0;
    };

    ArchiverRegistry();

    template<class T> void Register(const Ref<DefaultArchiver<T>>& archiver) { Add(TypeOf<T>(), archiver); }
    // Throws KeyNotFoundException if the type has no archiver. The exception's Data() contains the type's name under
    // the key "type".
    const Archiver& GetArchiver(const Type& type) const;

private:
    void Add(const Type& type, const Ref<Archiver>& archiver);

    Dictionary<const Type*, Ref<Archiver>> _archivers;
};

} // namespace Qz::DeferredSim
