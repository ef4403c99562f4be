#pragma once
// Everything that is stored or sent refers to content by a ProtoRef. It is an id, bound to the version of the content
// that its holder uses.
//
//     ProtoRef<ProtoZidorRoom> _room;                  // the class needs only to be declared
//     if (_room) Show(_room->FriendlyName);            // throws NullReferenceException if there is no such content
//     Ref<ProtoZidorRoom> room = _room.Proto();        // to keep it alive; null if there is no such content
//     _room = room;                                    // also from a content object, and from `this`
//     _room = sim->ProtoResolver()->CreateProtoRef<ProtoZidorRoom>(id);
//
// Only the id is stored. A reference that is read through a cache with TryRegisterLoad() (IProtoResolver.h) is bound to
// that resolver's content. If it is read in any other way, it leads nowhere. Two references are equal if their ids are.
#include "content/ProtoEntry.h"
#include "runtime/types/Array.h"

namespace Qz::DeferredSim {

class IProtoResolver;

// A required reference to content is missing.
QZ_EXCEPTION(ProtoNullReferenceException, NullReferenceException, "Content reference not set to any content.");

// The part of a reference that doesn't depend on the class of the content.
class AnyProtoRef {
public:
    static constexpr int32_t NULL_ID = 0;

    AnyProtoRef() = default;
    explicit AnyProtoRef(Object* proto); // throws InvalidCastException unless it is content
    AnyProtoRef(int32_t protoID, Ref<ProtoEntry> entry) : _protoID(protoID), _entry(std::move(entry)) {}

    int32_t ProtoID() const noexcept { return _protoID; }
    bool HasValue() const noexcept { return _protoID != NULL_ID; }
    ProtoIdentifiable* Find() const { return _entry ? _entry->Find() : nullptr; }
    const Ref<ProtoEntry>& Entry() const noexcept { return _entry; }

    bool operator==(const AnyProtoRef& other) const noexcept { return _protoID == other._protoID; }
    int32_t GetHashCode() const noexcept { return _protoID; }

    // From now on the reference leads to the resolver's content with its id, or nowhere if that isn't a `protoType`.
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
    // A reference that keeps the id and leads nowhere.
    static ProtoRef CreateInvalid(int32_t protoID) { return {protoID, nullptr}; }

    // Returns the content, or null if there is none. Throws InvalidCastException for content of another class.
    T* Get() const {
        ProtoIdentifiable* proto = Find();
        return proto ? Qz::Detail::SeenAs<T>(proto) : nullptr;
    }
    Ref<T> Proto() const {
        ProtoIdentifiable* proto = Find();
        return proto ? Ref<T>(Qz::Detail::SeenAs<T>(proto), &proto->Block()) : nullptr;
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
