#pragma once
// The described members of types. They are read, written and called with Values.
//
//     const Field* coins = type.FindField("_coins");
//     int had = coins->Read(*player).As<int>();
//     coins->Write(*player, had + 5);
//
//     Value arguments[] = {Value("Ann"), Value(3)};
//     Value answer = type.FindMethod("Greet")->Invoke(*player, arguments);   // updates by-reference arguments
//     Value made = type.Constructors()[0].Invoke(arguments);
//
// `player` can be an object, a record, or a Value that holds either of them: see Place in Value.h.
#include "runtime/types/Value.h"

#include <array>

namespace Qz {

struct Method;

struct Member {
    std::string name;
    const Type* declaringType = nullptr;
    std::vector<Value> markup;      // records that tell other code how to treat the member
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

// Casts the address of an instance to `type`, for calling described functions. `type` must be the instance's own type,
// one of its base classes, or one of its interfaces. Otherwise, throws InvalidCastException.
const void* PointerAs(const Type& type, const ValueView& instance);

struct Field : Member {
    const Storage* storage = nullptr;
    uint32_t offset = 0; // in bytes, from the start of the declaring type

    const Type& GetType() const noexcept { return *storage->type; }
    const void* AddressIn(const ValueView& instance) const; // throws if the instance isn't of the declaring type
    Value Read(const ValueView& instance) const { return storage->read(AddressIn(instance)); }
    void Write(const Place& instance, const Value& value) const {
        storage->write(const_cast<void*>(AddressIn(instance)), value);
    }
};

// A field into which a container injects the service of the field's type (see core/injection/Container.h).
struct InjectedField : Field {
    bool isOptional = false; // if true, the field stays empty if there is no such service
};

struct Parameter {
    std::string name;
    const Storage* storage = nullptr;
    bool isByReference = false;
    std::optional<Value> defaultValue; // if set, this parameter and all later ones are optional
};

struct Method : Member {
    std::vector<Parameter> parameters;
    const Storage* result = nullptr; // null if the method returns nothing
    bool isStatic = false;

    // Throws ArgumentException if the number of arguments is wrong. Trailing optional arguments may be omitted.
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
        const void* subject = nullptr;       // data for `call`, if several methods use the same `call`
    };
    Function function;
    Value (*call)(const Function& function, void* instance, Value* arguments) = nullptr;
    // Faster alternatives to `call` for two kinds of getters, because getters are called often. `getAddress` calls a
    // getter that returns a reference, and returns the referenced address. `compute` calls a getter that returns a
    // trivially copyable value, and copies that value to `result`.
    const void* (*getAddress)(const Function& function, void* instance) = nullptr;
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

// A conversion operator that a type declares. It converts from or to that type.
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
