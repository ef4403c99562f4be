#pragma once
// A reference to a field, property or method of an object. The member is looked up by name once, and can be read,
// written or called later.
//
//     MemberReference level = MemberReference::Create(player, "Level");
//     level.Set(level.Get<int32_t>() + 1);
//     MemberReference greeting = MemberReference::Create(player, "Greet", {"Ann"});  // a method with its arguments
//     std::string text = greeting.Get<std::string>();                                // calls the method
//     auto maximum = MemberReference::Create<Player>("MaxLevel");                    // a static member
//
// The reference keeps the object alive. If the target is a record, the reference holds a copy of it.
#include "runtime/types/Members.h"

namespace Qz::Core {

class MemberReference {
public:
    MemberReference() = default; // refers to no member

    // Throws ArgumentNullException for "info" if there is no such member, and InvalidCastException if it doesn't accept
    // these arguments. For an indexed property, `params` are the indexes.
    static MemberReference Create(Value target, std::string_view memberName, std::vector<Value> params = {});
    template<class T> static MemberReference Create(std::string_view memberName, std::vector<Value> params = {}) {
        return Require(TryFind(TypeOf<T>(), Value(), memberName, std::move(params)));
    }
    // The same as Create, but returns an empty optional if there is no such member.
    static std::optional<MemberReference> TryCreate(Value target, std::string_view memberName,
                                                    std::vector<Value> params = {});
    template<class T>
    static std::optional<MemberReference> TryCreate(std::string_view memberName, std::vector<Value> params = {}) {
        return TryFind(TypeOf<T>(), Value(), memberName, std::move(params));
    }

    const Member* Info() const noexcept { return _info; }
    const Type* GetType() const noexcept; // the type of the member's value or result; null if it has none
    bool CanRead() const noexcept { return _field || (_getter && _getter->result); }
    bool CanWrite() const noexcept { return _field || (_property && _property->setter); }

    Value GetValue();
    void SetValue(const Value& value);

    // Reads the member as a T. Throws ArgumentException unless the member's type is assignable to T.
    template<class T> T Get() {
        RequireType(TypeOf<T>());
        return GetValue().As<T>();
    }
    template<class T> void Set(T value) {
        RequireType(TypeOf<T>());
        SetValue(Value(std::move(value)));
    }

    // Returns the member's markup of type M. If there is none and `fallbackToType` is true, returns that of the
    // member's type.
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
    const Field* _field = nullptr;
    const Property* _property = nullptr;
    const Method* _getter = nullptr; // the property's getter, or the method itself
    Value _target;
    std::vector<Value> _params;
};

} // namespace Qz::Core
