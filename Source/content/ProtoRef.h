#pragma once
// A reference to content, for use in everything that is stored or sent. It is an id that is bound to one version of the
// content.
//
//     ProtoRef<ProtoZidorRoom> _room;                  // a forward declaration of the class is enough
//     if (_room) Show(_room->FriendlyName);            // throws NullReferenceException if there is no such content
//     Ref<ProtoZidorRoom> room = _room.Proto();        // keeps the content alive; null if there is none
//     _room = room;                                    // a plain pointer works, too, such as `this`
//     _room = sim->ProtoResolver()->CreateProtoRef<ProtoZidorRoom>(id);
//
// Only the id is stored. A reference that is deserialized through a cache with TryRegisterLoad() (IProtoResolver.h) is
// bound to that resolver's content. Any other deserialized reference is unbound, and its Proto() is null. Two
// references are equal if their ids are equal.
#include "content/ProtoEntry.h"
#include "runtime/types/Array.h"

namespace Qz::DeferredSim {

class IProtoResolver;

// Thrown if a required reference to content is missing.
QZ_EXCEPTION(ProtoNullReferenceException, NullReferenceException, "Content reference not set to any content.");

// The part of ProtoRef<T> that doesn't depend on T.
class AnyProtoRef {
public:
    static constexpr int32_t NULL_ID = 0;

    AnyProtoRef() = default;
    explicit AnyProtoRef(Object* proto); // throws InvalidCastException if the object isn't content
    AnyProtoRef(int32_t protoID, Ref<ProtoEntry> entry) : _protoID(protoID), _entry(std::move(entry)) {}

    int32_t ProtoID() const noexcept { return _protoID; }
    bool HasValue() const noexcept { return _protoID != NULL_ID; }
    ProtoIdentifiable* Find() const { return _entry ? _entry->Find() : nullptr; }
    const Ref<ProtoEntry>& Entry() const noexcept { return _entry; }

    bool operator==(const AnyProtoRef& other) const noexcept { return _protoID == other._protoID; }
    int32_t GetHashCode() const noexcept { return _protoID; }

    // Binds the reference to the resolver's content with the same id, or to nothing if that content isn't a
    // `protoType`.
    void Bind(IProtoResolver& resolver, const Type& protoType);

protected:
    Ref<ProtoIdentifiable> AnyProto() const { return RefTo(Find()); }
    static void Describe(TypeDescription& type, const Storage& ref, const Storage& proto);
    std::string ToString(const Type& protoType) const;

    int32_t _protoID = NULL_ID;
    Ref<ProtoEntry> _entry;
};

template<class T> class ProtoRef : public AnyProtoRef {
public:
    using AnyProtoRef::AnyProtoRef;
    ProtoRef(std::nullptr_t) {}
    template<class U>
        requires std::convertible_to<U*, T*>
    ProtoRef(const Ref<U>& proto) : AnyProtoRef(proto.AsObject()) {}
    ProtoRef(T* proto) : AnyProtoRef(ObjectOf(proto)) {}
    // Returns an unbound reference that only keeps the id.
    static ProtoRef CreateInvalid(int32_t protoID) { return {protoID, nullptr}; }

    // Returns the content, or null if there is none. Throws InvalidCastException if the content isn't a T.
    T* Get() const {
        ProtoIdentifiable* proto = Find();
        return proto ? Qz::Detail::PointerAs<T>(proto) : nullptr;
    }
    Ref<T> Proto() const {
        ProtoIdentifiable* proto = Find();
        return proto ? Ref<T>(Qz::Detail::PointerAs<T>(proto), &proto->Block()) : nullptr;
    }
    T* operator->() const {
        T* proto = Get();
        if (!proto) [[unlikely]]
            RaiseNullReference();
        return proto;
    }
    explicit operator bool() const { return Get() != nullptr; }

    template<class U> ProtoRef<U> Cast() const { return {_protoID, _entry}; }
    std::string ToString() const { return AnyProtoRef::ToString(TypeOf<T>()); }

    static void Describe(DescriptionOf<ProtoRef>& type);
};

} // namespace Qz::DeferredSim

namespace Qz {

template<class T> struct Detail::AlikeOf<DeferredSim::ProtoRef<T>> {
    using Type = DeferredSim::AnyProtoRef;
};

} // namespace Qz

namespace Qz::DeferredSim {

template<class T> void ProtoRef<T>::Describe(DescriptionOf<ProtoRef>& type) {
    static constexpr Storage cProto = [] {
        Storage storage = Qz::Detail::MakeStorage<Ref<ProtoIdentifiable>>();
        storage.type = &TypeOf<T>();
        return storage;
    }();
    AnyProtoRef::Describe(type, StorageOf<ProtoRef>::cStorage, cProto);
}

} // namespace Qz::DeferredSim
