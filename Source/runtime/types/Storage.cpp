#include "runtime/types/AlikeFunctions.h"
#include "runtime/types/Members.h"

namespace Qz {

#define QZ_INSTANTIATE(TYPE) template struct StorageOf<TYPE>;
QZ_COMMON_STORAGE(QZ_INSTANTIATE)

namespace Detail {

template struct AlikeFunctions<Ref<Object>>;
template struct AlikeFunctions<WeakRef<Object>>;
template struct AlikeFunctions<std::vector<Ref<Object>>>;
template struct AlikeFunctions<std::vector<WeakRef<Object>>>;
#define QZ_ENUMERATIONS_OF(INTEGER)                                                                                    \
    template struct AlikeFunctions<INTEGER>;                                                                           \
    template struct AlikeFunctions<std::vector<INTEGER>>;
QZ_ENUMERATIONS_OF(int8_t)
QZ_ENUMERATIONS_OF(uint8_t)
QZ_ENUMERATIONS_OF(int16_t)
QZ_ENUMERATIONS_OF(uint16_t)
QZ_ENUMERATIONS_OF(int32_t)
QZ_ENUMERATIONS_OF(uint32_t)
QZ_ENUMERATIONS_OF(int64_t)
QZ_ENUMERATIONS_OF(uint64_t)

void SetRefAlike(void* ref, Object* object, const Storage& storage) {
    // A reference to an interface stores the address of the interface within the object, not the address of the object
    // itself.
    auto* seen =
        object ? static_cast<Object*>(const_cast<void*>(PointerAs(*storage.type, ValueView(*object)))) : nullptr;
    ControlBlock* const block = object ? &object->Block() : nullptr;
    if (storage.hold == Hold::Weakly)
        *static_cast<WeakRef<Object>*>(ref) = WeakRef<Object>(seen, block);
    else
        *static_cast<Ref<Object>*>(ref) = Ref<Object>(seen, block);
}

Value ReadAlike(const void* from, const Storage& storage) {
    if (!storage.ref) return Value(ValueView(*storage.type, from));
    if (storage.hold == Hold::Weakly) return Value(*static_cast<const WeakRef<Object>*>(from));
    return Value(*static_cast<const Ref<Object>*>(from));
}

void WriteAlike(void* to, const Value& value, const Storage& storage) {
    if (storage.ref && value.IsEmpty()) return SetRefAlike(to, nullptr, storage);
    const ValueView view(value);
    const Type &held = view.GetType(), &wanted = *storage.type;
    const bool canHold = storage.ref ? held.IsHeldByRef() : &held == &wanted || wanted.UnderlyingType() == &held;
    if (!canHold) RaiseWrongType(held, wanted);
    if (storage.ref)
        SetRefAlike(to, static_cast<Object*>(const_cast<void*>(view.Address())), storage);
    else
        storage.assign(to, view.Address());
}

} // namespace Detail

} // namespace Qz
