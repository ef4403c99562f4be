#pragma once
// The registry has an archiver for each type of document. It is filled once, at start. From then on any store may use
// it.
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
    // Throws KeyNotFoundException for a type without an archiver. The exception's data names the "type".
    const Archiver& GetArchiver(const Type& type) const;

private:
    void Add(const Type& type, const Ref<Archiver>& archiver);

    Dictionary<const Type*, Ref<Archiver>> _archivers;
};

} // namespace Qz::DeferredSim
