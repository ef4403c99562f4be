#include "runtime/types/Value.h"

#include "runtime/types/Members.h"

namespace Qz {

void RaiseNullReference() { throw NullReferenceException(); }
void RaiseWrongType(const Type& held, const Type& wanted) {
    throw InvalidCastException("Unable to cast object of type '" + held.FullName() + "' to type '" + wanted.FullName() +
                               "'.");
}

bool ValueView::operator==(const ValueView& other) const {
    if (IsEmpty() || other.IsEmpty()) return IsEmpty() == other.IsEmpty();
    if (_type->IsHeldByRef())
        return other._type->IsHeldByRef() &&
               (_address == other._address ||
                static_cast<const Object*>(_address)->Equals(*static_cast<const Object*>(other._address)));
    if (_type != other._type) return false;
    const Storage& storage = *_type->ValueStorage();
    if (!storage.equal) throw NotSupportedException(_type->FullName() + " has no equality: give it an operator==.");
    return storage.equal(_address, other._address);
}

int32_t ValueView::GetHashCode() const {
    if (IsEmpty()) return 0;
    if (_type->IsHeldByRef()) return static_cast<const Object*>(_address)->GetHashCode();
    const Storage& storage = *_type->ValueStorage();
    if (!storage.hash) throw NotSupportedException(_type->FullName() + " has no hash: give it a GetHashCode().");
    return storage.hash(_address);
}

std::string ValueView::ToString() const { return ToString({}, InvariantCulture()); }

std::string ValueView::ToString(std::string_view format, const Culture& culture) const {
    if (IsEmpty()) return {};
    if (_type->IsHeldByRef()) return static_cast<const Object*>(_address)->ToString();
    const Storage& storage = *_type->ValueStorage();
    if (!storage.text) return _type->FullName();
    std::string text;
    storage.text(text, _address, format, culture);
    return text;
}

Place::Place(Value& value) {
    value.CopyIfShared();
    static_cast<ValueView&>(*this) = ValueView(value);
}

Value::Value(const ValueView& view) {
    if (view.IsEmpty()) return;
    const Type& type = view.GetType();
    if (type.IsHeldByRef()) {
        HoldObject(static_cast<Object*>(const_cast<void*>(view.Address())));
        return;
    }
    const Storage& storage = *type.ValueStorage();
    if (FitsInline(storage)) {
        std::memcpy(_payload, view.Address(), storage.size);
        SetType(type, cInline);
        return;
    }
    if (!storage.copy) throw NotSupportedException(type.FullName() + " can't be copied.");
    Box* box = MakeBox(storage);
    try {
        storage.copy(box->Payload(), view.Address());
    } catch (...) {
        FreeBox(box);
        throw;
    }
    HoldBox(storage, box);
}

Value::Box* Value::MakeBox(const Storage& storage) {
    static_assert(sizeof(Box) % alignof(Box) == 0);
    void* memory = ::operator new(sizeof(Box) + storage.size);
    Box* box = ::new (memory) Box;
    box->storage = &storage;
    return box;
}

void Value::FreeBox(Box* box) noexcept { ::operator delete(box); }

void Value::HoldBox(const Storage& storage, Box* box) noexcept {
    SetType(*storage.type, cBoxed);
    std::memcpy(_payload, &box, sizeof box);
}

void Value::HoldObject(Object* object) noexcept {
    if (!object) return;
    object->Block().Retain();
    SetType(object->GetType(), cObject);
    std::memcpy(_payload, &object, sizeof object);
}

void Value::CopyFrom(const Value& other) noexcept {
    _typeAndHold = other._typeAndHold;
    std::memcpy(_payload, other._payload, cInlineSize);
    switch (_typeAndHold & cHoldMask) {
    case cBoxed: Pointer<Box>()->holders.fetch_add(1, std::memory_order_relaxed); break;
    case cObject: Pointer<Object>()->Block().Retain(); break;
    }
}

void Value::Release() noexcept {
    uintptr_t hold = std::exchange(_typeAndHold, 0) & cHoldMask;
    if (hold == cObject) return Pointer<Object>()->Block().Release();
    Box* box = Pointer<Box>();
    if (box->holders.fetch_sub(1, std::memory_order_acq_rel) != 1) return;
    box->storage->destroy(box->Payload());
    FreeBox(box);
}

void Value::CopyIfShared() {
    if ((_typeAndHold & cHoldMask) == cBoxed && Pointer<Box>()->holders.load(std::memory_order_acquire) > 1)
        *this = Value(ValueView(*this));
}

const void* Value::PayloadAddress() const noexcept {
    switch (_typeAndHold & cHoldMask) {
    case cBoxed: return Pointer<Box>()->Payload();
    case cObject: return Pointer<Object>();
    default: return IsEmpty() ? nullptr : _payload;
    }
}

} // namespace Qz
