#pragma once
// One field, property or method of one object, reached by name: read, written or called later, like a variable.
//
//     MemberReference level = MemberReference::Create(player, "Level");
//     level.Set(level.Get<int32_t>() + 1);
//     MemberReference greeting = MemberReference::Create(player, "Greet", {"Ann"});   // a method, with its arguments
//     std::string text = greeting.Get<std::string>();                                // calls it
//     auto maximum = MemberReference::Create<Player>("MaxLevel");                    // static
//
// It holds the object. Of a record it has a copy of its own.
#include "runtime/types/Members.h"

namespace Qz::Core {

class MemberReference {
public:
    MemberReference() = default; // none

    // Raises ArgumentNullException for "info" where there is no such member, and InvalidCastException where it doesn't
    // take these arguments. The arguments of a property are its indexes.
    static MemberReference Create(Value target, std::string_view memberName, std::vector<Value> params = {});
    template<class T> static MemberReference Create(std::string_view memberName, std::vector<Value> params = {}) {
        return Require(TryFind(TypeOf<T>(), Value(), memberName, std::move(params)));
    }
    // The same as Create, but gives nothing where there is no such member.
    static std::optional<MemberReference> TryCreate(Value target, std::string_view memberName,
                                                    std::vector<Value> params = {});
    template<class T>
    static std::optional<MemberReference> TryCreate(std::string_view memberName, std::vector<Value> params = {}) {
        return TryFind(TypeOf<T>(), Value(), memberName, std::move(params));
    }

    const Member* Info() const noexcept { return _info; }
    const Type* GetType() const noexcept; // the type of what the member gives; null if it gives nothing
    bool CanRead() const noexcept { return _field || (_getter && _getter->result); }
    bool CanWrite() const noexcept { return _field || (_property && _property->setter); }

    Value GetValue();
    void SetValue(const Value& value);

    // Reads the member as a T. ArgumentException unless a T can stand for what it gives.
    template<class T> T Get() {
        RequireType(TypeOf<T>());
        return GetValue().As<T>();
    }
    template<class T> void Set(T value) {
        RequireType(TypeOf<T>());
        SetValue(Value(std::move(value)));
    }

    // Finds markup of the member, or, if asked for, of its type.
    template<class M> const M* FindMarkup(bool fallbackToType = false) const {
        const M* mark = _info ? _info->FindMarkup<M>() : nullptr;
        return !mark && fallbackToType && GetType() ? GetType()->template FindMarkup<M>(true) : mark;
    }

private:
    static std::optional<MemberReference> TryFind(const Type& type, Value target, std::string_view name,
                                                  std::vector<Value> params);
    static MemberReference Require(std::optional<MemberReference> reference);
    void RequireType(const Type& type) const;

    const Member* _info = nullptr;
    const Field* _field = nullptr;       // one of these,
    const Property* _property = nullptr; // which also has a getter,
    const Method* _getter = nullptr;     // or a method alone
    Value _target;
    std::vector<Value> _params;
};

} // namespace Qz::Core
