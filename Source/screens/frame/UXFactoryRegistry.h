#pragma once
// Creates the objects that represent simulation objects on the screen.
//
//     registry->RegisterFactory<Daubing, DaubingUX>(factory);            // an IUXObjectFactory<Daubing, DaubingUX>
//     if (Ref<IUXObject> shown = registry->TryCreateUX(daubing)) …
#include "runtime/collections/Dictionary.h"
#include "simulation/ISimInstance.h"

#include <functional>

namespace Qz::DeferredClient {

class IUXObject {
public:
    virtual ~IUXObject() = default;
    virtual Ref<Object> SceneObject() const = 0; // the engine's scene object
    virtual void Shutdown() = 0;
};

template<class TSimInst, class TUXObj> class IUXObjectFactory {
public:
    virtual ~IUXObjectFactory() = default;
    virtual Ref<TUXObj> Create(const Ref<TSimInst>& simObject) = 0; // may return null
};

class UXFactoryRegistry final : public Object {
public:
    // Applies only to objects of exactly class TSimInst. Later factories replace earlier ones.
    template<class TSimInst, class TUXObj> void RegisterFactory(Ref<IUXObjectFactory<TSimInst, TUXObj>> factory) {
        _registeredFactoryMethods[&TypeOf<TSimInst>()] = [factory =
                                                              std::move(factory)](const SimInstance& simInstance) {
            return Ref<IUXObject>(factory->Create(simInstance.template Cast<TSimInst>()));
        };
    }
    // Returns null if no factory is registered for the class of `simInstance`.
    Ref<IUXObject> TryCreateUX(const Ref<DeferredSim::ISimInstance>& simInstance) const;

private:
    using SimInstance = Ref<DeferredSim::ISimInstance>;

    Dictionary<const Type*, std::function<Ref<IUXObject>(const SimInstance&)>> _registeredFactoryMethods;
};

} // namespace Qz::DeferredClient
