#pragma once
// A dependency injection container. It provides objects with the services that they need, by type.
//
//     Ref<Container> container = New<Container>();
//     container->AddInstance<IClock>(clock);                      // registered as IClock
//     container->AddSingle<Shop, IShop>();                        // created once, on first use; registered as both
//     container->AddSingle<IBank>([](Container& c) { return OpenBank(c.Resolve<IClock>()); });
//     container->AddTransient<Receipt>();                         // a new object each time
//     Ref<IShop> shop = container->Resolve<IShop>();
//     Ref<Offer> offer = container->Create<Offer>(5);             // constructs any class and injects its fields
//
//     type.Constructor<Ref<IClock>, int32_t>({"clock", "level"}); // Create resolves missing arguments
//     type.Injects(&Offer::_shop, &Offer::_bank);                 // set by Create and Inject
//     type.InjectsIfThere(&Offer::_telemetry);                    // stays null if there is no such service
//
// The container owns its singles, and is itself available as a service. Singles must refer to the container by WeakRef,
// and also to each other if they would otherwise form a reference cycle.
#include "runtime/objects/Ref.h"
#include "runtime/types/Members.h"

#include <functional>
#include <memory>

namespace Qz::Core {

class Container : public Object {
public:
    using Maker = std::function<Ref<Object>(Container&)>;

    Container() = default;
    Container(const Container&) = delete;
    ~Container() override; // destroys the singles in reverse order of creation

    template<class... As, class T> void AddInstance(const Ref<T>& instance) {
        if constexpr (sizeof...(As) == 0)
            Add({&TypeOf<T>()}, nullptr, true, RefTo(instance.AsObject()));
        else
            Add({&TypeOf<As>()...}, nullptr, true, RefTo(instance.AsObject()));
    }
    template<class T, class... As> void AddSingle() { Add({&TypeOf<T>(), &TypeOf<As>()...}, MakerOf<T>(), true); }
    template<class T> void AddSingle(std::function<Ref<T>(Container&)> make) {
        Add({&TypeOf<T>()}, ToMaker(std::move(make)), true);
    }
    template<class T, class... As> void AddTransient() { Add({&TypeOf<T>(), &TypeOf<As>()...}, MakerOf<T>(), false); }
    template<class T> void AddTransient(std::function<Ref<T>(Container&)> make) {
        Add({&TypeOf<T>()}, ToMaker(std::move(make)), false);
    }

    template<class T> bool Has() const { return _services.contains(&TypeOf<T>()); }
    template<class T> bool Remove() { return _services.erase(&TypeOf<T>()) != 0; }

    template<class T> Ref<T> Resolve() { return Resolve(TypeOf<T>()).template Cast<T>(); } // throws if there is none
    Ref<Object> Resolve(const Type& type);
    template<class T> Ref<T> TryResolve() { return Has<T>() ? Resolve<T>() : nullptr; }

    template<class T, class... Args> Ref<T> Create(Args&&... arguments) {
        return Create(TypeOf<T>(), {Value(std::forward<Args>(arguments))...}).template Cast<T>();
    }
    // Each constructor parameter takes the first remaining argument of a matching type.
    Ref<Object> Create(const Type& type, std::vector<Value> arguments = {});
    void Inject(Object& object);

private:
    struct Service {
        Maker make;
        bool isSingle;
        Ref<Object> made;
        bool isBeingMade = false;
    };
    void Add(std::initializer_list<const Type*> types, Maker make, bool isSingle, Ref<Object> made = {});
    Ref<Object> Construct(const Type& type, std::vector<Value> arguments);
    Value ArgumentFor(const Parameter& parameter, std::vector<Value>& given);

    template<class T> static Maker MakerOf() {
        return [](Container& container) { return container.Construct(TypeOf<T>(), {}); };
    }
    template<class T> static Maker ToMaker(std::function<Ref<T>(Container&)> make) {
        return [make = std::move(make)](Container& container) { return RefTo(make(container).AsObject()); };
    }

    std::unordered_map<const Type*, std::shared_ptr<Service>> _services;
    std::vector<std::weak_ptr<Service>> _singles; // in order of creation
};

} // namespace Qz::Core
