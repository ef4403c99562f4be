#pragma once
// Markup that selects which types and members are serialized. It is part of a type's description
// (runtime/types/Describe.h).
//
//     void Player::Describe(DescriptionOf<Player>& type) {
//         type.Base<SimObject>().Mark(SerializedType().PostDeserializeRoot(&Player::Subscribe));
//         type.Constructor<>();                                      // or SerializedType().Create(…)
//         type.Field("_coins", &Player::_coins).Mark(SerializedField());
//         type.Property("Name", &Player::Name, &Player::SetName).Mark(SerializedProperty());
//     }
//
//     QZ_SERIALIZED_RECORD(Prize, kind, amount)                      // describes a record and serializes these fields
//
// The serialized format depends on the names of types and members, and on the types of the members
// (versions/MemberVersionInfo.h). Members may change from build to build: data from older builds is converted when it
// is read.
#include "runtime/types/Describe.h"
#include "serialization/handlers/TypeHooks.h"

namespace Qz::Serialization {

struct SerializedField {
    // True if the owner's constructor creates the object. Reading then fills this object instead of replacing it.
    bool keepsObject = false;
};
struct SerializedProperty {};

enum class SerializedTypeVersioning : int32_t { Default, Versioned, NotVersioned };

// Normal: derived classes inherit the hook. DeclaredOnly: the hook only applies to the class that declares it.
enum class SerializationMethodInclude : uint8_t { Normal, DeclaredOnly };

class SerializedType {
public:
    using Include = SerializationMethodInclude;

    SerializedType();
    SerializedType(const SerializedType&);
    SerializedType(SerializedType&&) noexcept;
    SerializedType& operator=(const SerializedType&);
    SerializedType& operator=(SerializedType&&) noexcept;
    ~SerializedType();

    SerializedTypeVersioning versioning = SerializedTypeVersioning::Default;
    int32_t typeID = 0; // id of the type in serialized data; 0: the hash of its name
    TypeHooks hooks;
    // True if derived classes don't inherit the hook.
    bool preSerializeDeclaredOnly = false, postDeserializeDeclaredOnly = false;
    bool postDeserializeRootDeclaredOnly = false, postDeserializeStreamDeclaredOnly = false;

    SerializedType& Versioning(SerializedTypeVersioning value) {
        versioning = value;
        return *this;
    }
    SerializedType& TypeID(uint32_t value) {
        typeID = static_cast<int32_t>(value);
        return *this;
    }
    template<class T> SerializedType& Create(Ref<T> (*make)()) {
        hooks.create = [make](const Type&) -> Ref<Object> { return make(); };
        return *this;
    }
    template<class T> SerializedType& CreateBlank(T (*make)()) {
        hooks.createBlank = [make](const Type&) { return Value(make()); };
        return *this;
    }
    template<class T> SerializedType& Load(T (*load)(const LoadObject& parts)) {
        hooks.load = [load](const LoadObject& parts) { return Value(load(parts)); };
        return *this;
    }
    template<class T> SerializedType& Write(void (*write)(Writer& writer, const T& value)) {
        hooks.write = [write](const TypeVersionInfo&, Writer& writer, const ValueView& value) {
            write(writer, ValueAt<const T>(value.Address()));
        };
        return *this;
    }

    // Hooks are methods without parameters. Those of base classes are called first.
    template<class T> SerializedType& PreSerialize(void (T::*method)(), Include include = Include::Normal) {
        hooks.preSerialize = MakeCall(method);
        preSerializeDeclaredOnly = include == Include::DeclaredOnly;
        return *this;
    }
    template<class T> SerializedType& PostDeserialize(void (T::*method)(), Include include = Include::Normal) {
        hooks.postDeserialize = MakeCall(method);
        postDeserializeDeclaredOnly = include == Include::DeclaredOnly;
        return *this;
    }
    template<std::derived_from<Object> T>
    SerializedType& PostDeserializeRoot(void (T::*method)(), Include include = Include::Normal) {
        hooks.postDeserializeRoot = MakeCall(method);
        postDeserializeRootDeclaredOnly = include == Include::DeclaredOnly;
        return *this;
    }
    template<std::derived_from<Object> T>
    SerializedType& PostDeserializeStream(void (T::*method)(), Include include = Include::Normal) {
        hooks.postDeserializeStream = MakeCall(method);
        postDeserializeStreamDeclaredOnly = include == Include::DeclaredOnly;
        return *this;
    }

private:
    // `address` is the address in a Place. For objects, it points to their Object base.
    template<class T> static T& ValueAt(auto* address) {
        if constexpr (std::derived_from<T, Object>)
            return *static_cast<T*>(
                static_cast<std::conditional_t<std::is_const_v<T>, const Object, Object>*>(address));
        else
            return *static_cast<T*>(address);
    }
    template<class T> static std::function<void(const Place&)> MakeCall(void (T::*method)()) {
        return [method](const Place& value) { (ValueAt<T>(value.Address()).*method)(); };
    }
};

} // namespace Qz::Serialization

namespace Qz {

// Nearly every type description uses these instantiations, so they are compiled only once, in Markup.cpp.
extern template TypeDescription& TypeDescription::Mark(Serialization::SerializedType);
extern template Member& Member::Mark(Serialization::SerializedField);
extern template Member& Member::Mark(Serialization::SerializedProperty);

} // namespace Qz

#define QZ_SERIALIZED_FIELD(NAME) type.Field(#NAME, &Self::NAME).Mark(::Qz::Serialization::SerializedField());
#define QZ_SERIALIZED_RECORD(TYPE, ...)                                                                                \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self = TYPE;                                                                                             \
        type.Mark(::Qz::Serialization::SerializedType());                                                              \
        QZ_EACH(QZ_SERIALIZED_FIELD, __VA_ARGS__)                                                                      \
    }
