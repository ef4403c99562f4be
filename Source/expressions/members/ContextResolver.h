#pragma once
// Creates the instances of the global contexts that expressions use.
//
//     Ref<ContextResolver> resolver = New<ContextResolver>();
//     resolver->SetCustomCreateInstance<Env>([env] { return env; });
//     registry->SetContextResolver(resolver);
//
// Types without a custom function are created with their default constructor, if they have one.
#include "runtime/collections/Dictionary.h"
#include "runtime/objects/Ref.h"

#include <functional>

namespace Qz::Express {

class IContextResolver {
public:
    virtual ~IContextResolver() = default;
    virtual bool CanCreateInstance(const Type* type) const = 0;
    virtual Value CreateInstance(const Type* type) const = 0; // empty if the type can't be instantiated
};

class ContextResolver : public Object, public IContextResolver {
public:
    static void Describe(DescriptionOf<ContextResolver>& type);

    bool CanCreateInstance(const Type* type) const override;
    Value CreateInstance(const Type* type) const override;

    void DisableCreateInstance(const Type& type) { _createFuncs[&type] = nullptr; }
    void EnableDefaultCreateInstance(const Type& type) { _createFuncs.Remove(&type); }
    template<class T> void SetCustomCreateInstance(std::function<Ref<T>()> create) {
        _createFuncs[&TypeOf<T>()] = create ? std::function<Value()>(std::move(create)) : nullptr;
    }

private:
    // An empty function means that the type can't be instantiated.
    Dictionary<const Type*, std::function<Value()>> _createFuncs;
};

} // namespace Qz::Express
