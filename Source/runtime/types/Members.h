#pragma once
// The described members of types. They are read, written and called only through Values.
//
//     const Field* coins = type.FindField("_coins");
//     int had = coins->Read(*player).As<int>();
//     coins->Write(*player, had + 5);
//
//     Value arguments[] = {Value("Ann"), Value(3)};
//     Value answer = type.FindMethod("Greet")->Invoke(*player, arguments);   // by-reference ones are updated in place
//     Value made = type.Constructors()[0].Invoke(arguments);
//
// `player` is an object, a record or a Value that holds one; see Place in Value.h.
#include "runtime/types/Value.h"

#include <array>

namespace Qz {

struct Method;

struct Member {
    std::string name;
    const Type* declaringType = nullptr;
    std::vector<Value> markup;      // described records that tell other code how to treat the member
    const Method* invoke = nullptr; // if the member is or returns a delegate: the method that calls the delegate

    template<class M> Member& Mark(M mark) {
        markup.emplace_back(std::move(mark));
        return *this;
    }
    template<class M> const M* FindMarkup() const { return Find<M>(markup); }

    template<class M> static const M* Find(std::span<const Value> markup) {
        for (const Value& mark : markup)
            if (ValueView view(mark); &view.GetType() == &TypeOf<M>()) return static_cast<const M*>(view.Address());
        return nullptr;
    }
};

// Returns the address of the instance as `type` sees it, for calling described functions: `type` is the instance's own
// type, a base or an interface. Throws if it is none of these.
const void* SeenAs(const Type& type, const ValueView& instance);

struct Field : Member {
    const Storage* storage = nullptr;
    uint32_t offset = 0; // from the start of the declaring type

    const Type& GetType() const noexcept { return *storage->type; }
    const void* AddressIn(const ValueView& instance) const; // throws if the instance isn't of the declaring type
    Value Read(const ValueView& instance) const { return storage->read(AddressIn(instance)); }
    void Write(const Place& instance, const Value& value) const {
        storage->write(const_cast<void*>(AddressIn(instance)), value);
    }
};

// A field that a container fills with the service of its type (core/injection/Container.h).
struct InjectedField : Field {
    bool isOptional = false; // stays empty if there is no such service
};

struct Parameter {
    std::string name;
    const Storage* storage = nullptr;
    bool isByReference = false;
    std::optional<Value> defaultValue; // an optional parameter; those after it are optional too
};

struct Method : Member {
    std::vector<Parameter> parameters;
    const Storage* result = nullptr; // null if the method returns nothing
    bool isStatic = false;

    // Throws ArgumentException for a wrong number of arguments; trailing optional ones may be left out.
    Value Invoke(const Place& instance, std::span<Value> arguments = {}) const;

    // Makes the last parameters optional. `values` are their defaults, in the order of the parameters.
    Method& Defaults(std::initializer_list<Value> values);

    // Makes the method generic: declares the types of the Values that the function takes and returns. Each Param<N>
    // stands for a type that depends on the arguments of the call:
    //     type.Method("First", [](const Value& list) { … }).Generic<Param<0>(std::vector<Param<0>>)>();
    template<class Signature> Method& Generic();

    // `function` is the described function, and `call` calls it.
    struct Function {
        std::array<std::byte, 16> pointer{}; // points to a function or a member function of any type
        const void* subject = nullptr;       // data for `call`, if that function serves many methods
    };
    Function function;
    Value (*call)(const Function& function, void* instance, Value* arguments) = nullptr;
    // Getters are called often, so two kinds of them have a shortcut. `look` calls a getter that returns a reference,
    // and returns the address it refers to. `compute` calls a getter whose result is copied as bytes, and writes these
    // bytes to `result`.
    const void* (*look)(const Function& function, void* instance) = nullptr;
    void (*compute)(const Function& function, void* instance, void* result) = nullptr;
};

struct Property : Member {
    Method getter; // its parameters are the property's indexes
    std::optional<Method> setter;

    const Type& GetType() const noexcept { return *getter.result->type; }
    Value Read(const Place& instance, std::span<Value> indexes = {}) const { return getter.Invoke(instance, indexes); }
    void Write(const Place& instance, const Value& value, std::span<const Value> indexes = {}) const;
};

struct Constructor : Method {
    Value Invoke(std::span<Value> arguments = {}) const { return Method::Invoke(Place(), arguments); }
};

// A conversion operator declared by a type, from or to itself.
struct Conversion : Method {
    bool isImplicit = false;

    const Type& From() const noexcept { return *parameters[0].storage->type; }
    const Type& To() const noexcept { return *result->type; }
    Value Convert(Value value) const { return Method::Invoke(Place(), {&value, 1}); }
};

struct Enumerator : Member {
    int64_t value = 0;
};

template<class M> const M* Type::FindMarkup(bool alsoOnBases) const {
    for (const Type* type = this; type; type = alsoOnBases ? type->Base() : nullptr)
        if (const M* mark = Member::Find<M>(type->Markup())) return mark;
    return nullptr;
}

} // namespace Qz
