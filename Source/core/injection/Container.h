#pragma once
// Gives objects the services that they need, by type.
//
//     Ref<Container> container = New<Container>();
//     container->AddInstance<IClock>(clock);                      // found as IClock
//     container->AddSingle<Shop, IShop>();                        // made once, when first asked for; found as both
//     container->AddSingle<IBank>([](Container& c) { return OpenBank(c.Resolve<IClock>()); });
//     container->AddTransient<Receipt>();                         // a new one each time
//     Ref<IShop> shop = container->Resolve<IShop>();
//     Ref<Offer> offer = container->Create<Offer>(5);             // any class: constructor, then injected fields
//
//     type.Constructor<Ref<IClock>, int32_t>({"clock", "level"}); // Create resolves arguments that it isn't given
//     type.Injects(&Offer::_shop, &Offer::_bank);                 // filled by Create and Inject
//     type.InjectsIfThere(&Offer::_telemetry);                    // stays null if there is no such service
//
// The container owns its singles, and resolves itself as a service. Singles must refer to it by WeakRef, and also to
// each other if they form a cycle.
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
    ~Container() override; // destroys the newest singles first

    template<class... As, class T> void AddInstance(const Ref<T>& instance) {
        if constexpr (sizeof...(As) == 0)
            Add({&TypeOf<T>()}, nullptr, true, RefTo(instance.AsObject()));
        else
            Add({&TypeOf<As>()...}, nullptr, true, RefTo(instance.AsObject()));
    }
    template<class T, class... As> void AddSingle() { Add({&TypeOf<T>(), &TypeOf<As>()...}, MakerOf<T>(), true); }
    template<class T> void AddSingle(std::function<Ref<T>(Container&)> make) {
        Add({&TypeOf<T>()}, Erase(std::move(make)), true);
    }
    template<class T, class... As> void AddTransient() { Add({&TypeOf<T>(), &TypeOf<As>()...}, MakerOf<T>(), false); }
    template<class T> void AddTransient(std::function<Ref<T>(Container&)> make) {
        Add({&TypeOf<T>()}, Erase(std::move(make)), false);
    }

    template<class T> bool Has() const { return _services.contains(&TypeOf<T>()); }
    template<class T> bool Remove() { return _services.erase(&TypeOf<T>()) != 0; }

    template<class T> Ref<T> Resolve() { return Resolve(TypeOf<T>()).template Cast<T>(); } // throws if there is none
    Ref<Object> Resolve(const Type& type);
    template<class T> Ref<T> TryResolve() { return Has<T>() ? Resolve<T>() : nullptr; }

    template<class T, class... Args> Ref<T> Create(Args&&... arguments) {
        return Create(TypeOf<T>(), {Value(std::forward<Args>(arguments))...}).template Cast<T>();
    }
    // Each argument goes to the first parameter that takes its type.
    Ref<Object> Create(const Type& type, std::vector<Value> arguments = {});
    void Inject(Object& object);

private:
    struct Service {
        Maker make;
        bool isSingle;
        Ref<Object> made;
        bool isBeingMade = false;
    };
    void Add(std::initializer_list<const Type*> as, Maker make, bool isSingle, Ref<Object> made = {});
    Ref<Object> Construct(const Type& type, std::vector<Value> arguments);
    Value ArgumentFor(const Parameter& parameter, std::vector<Value>& given);

    template<class T> static Maker MakerOf() {
        return [](Container& container) { return container.Construct(TypeOf<T>(), {}); };
    }
    template<class T> static Maker Erase(std::function<Ref<T>(Container&)> make) {
        return [make = std::move(make)](Container& container) { return RefTo(make(container).AsObject()); };
    }

    std::unordered_map<const Type*, std::shared_ptr<Service>> _services;
    std::vector<std::weak_ptr<Service>> _singles; // in the order in which they were made
};

} // namespace Qz::Core
