#pragma once
// How a type says that it is stored, in its description (runtime/types/Describe.h).
//
//     void Player::Describe(DescriptionOf<Player>& type) {
//         type.Base<SimObject>().Mark(SerializedType().PostDeserializeRoot(&Player::Subscribe));
//         type.Constructor<>();                                      // or SerializedType().Create(…)
//         type.Field("_coins", &Player::_coins).Mark(SerializedField());
//         type.Property("Name", &Player::Name, &Player::SetName).Mark(SerializedProperty());
//     }
//
//     QZ_SERIALIZED_RECORD(Prize, kind, amount)                      // a record whose fields are all stored
//
// The bytes depend on the names of types and members and on the types of the members: see versions/MemberVersionInfo.h.
// A type may have other members in the next build; data that was stored before is brought up to date when it is read.
#include "runtime/types/Describe.h"
#include "serialization/handlers/TypeHooks.h"

namespace Qz::Serialization {

struct SerializedField {
    // The owner's constructor creates the object. Reading fills it and never replaces it.
    bool keepsObject = false;
};
struct SerializedProperty {};

enum class SerializedTypeVersioning : int32_t { Default, Versioned, NotVersioned };

// For which classes a method is called before writing or after reading.
enum class SerializationMethodInclude : uint8_t { Normal, DeclaredOnly }; // derived classes too, or the class alone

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
    int32_t typeID = 0; // the type's number in stored data; 0: derived from its name
    TypeHooks hooks;
    // Whether the hook only applies to this class, and not to classes derived from it.
    bool preSerializeIsOwn = false, postDeserializeIsOwn = false;
    bool postDeserializeRootIsOwn = false, postDeserializeStreamIsOwn = false;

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
            write(writer, Seen<const T>(value.Address()));
        };
        return *this;
    }

    // Methods without parameters; those of base classes are called first.
    template<class T> SerializedType& PreSerialize(void (T::*method)(), Include include = Include::Normal) {
        hooks.preSerialize = Call(method);
        preSerializeIsOwn = include == Include::DeclaredOnly;
        return *this;
    }
    template<class T> SerializedType& PostDeserialize(void (T::*method)(), Include include = Include::Normal) {
        hooks.postDeserialize = Call(method);
        postDeserializeIsOwn = include == Include::DeclaredOnly;
        return *this;
    }
    template<std::derived_from<Object> T>
    SerializedType& PostDeserializeRoot(void (T::*method)(), Include include = Include::Normal) {
        hooks.postDeserializeRoot = Call(method);
        postDeserializeRootIsOwn = include == Include::DeclaredOnly;
        return *this;
    }
    template<std::derived_from<Object> T>
    SerializedType& PostDeserializeStream(void (T::*method)(), Include include = Include::Normal) {
        hooks.postDeserializeStream = Call(method);
        postDeserializeStreamIsOwn = include == Include::DeclaredOnly;
        return *this;
    }

private:
    // `address` comes from a Place. For objects, it is the address of their Object base.
    template<class T> static T& Seen(auto* address) {
        if constexpr (std::derived_from<T, Object>)
            return *static_cast<T*>(
                static_cast<std::conditional_t<std::is_const_v<T>, const Object, Object>*>(address));
        else
            return *static_cast<T*>(address);
    }
    template<class T> static std::function<void(const Place&)> Call(void (T::*method)()) {
        return [method](const Place& value) { (Seen<T>(value.Address()).*method)(); };
    }
};

} // namespace Qz::Serialization

namespace Qz {

// Nearly every description calls these, so they are compiled only once, in Markup.cpp.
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
