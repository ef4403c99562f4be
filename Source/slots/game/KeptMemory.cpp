#include "slots/game/KeptMemory.h"

namespace ZodaDerira2 {

static thread_local KeptMemory::Account* tAccount = nullptr;

KeptMemory::Scope::Scope(Account& account) : _previous(std::exchange(tAccount, &account)) {}
KeptMemory::Scope::~Scope() { tAccount = _previous; }

void KeptMemory::Set(size_t bytes) {
    Release();
    if (!tAccount) return;
    _account = RefTo(tAccount);
    _bytes = bytes;
    _account->bytes += bytes;
}

void KeptMemory::Release() noexcept {
    if (_account) _account->bytes -= _bytes;
    _account = nullptr;
    _bytes = 0;
}

size_t SizeOf(const Value& value) {
    if (value.IsEmpty()) return sizeof(Value);
    if (value.Is<std::string>()) return sizeof(Value) + value.As<std::string>().size();
    const Storage* storage = value.GetType().IsHeldByRef() ? nullptr : value.GetType().ValueStorage();
    if (!storage) return sizeof(Value);
    const ElementAccess* elements = storage->elements;
    if (!elements) return sizeof(Value) + storage->size;
    const size_t each = elements->element->size + (elements->value ? elements->value->size : 0);
    return sizeof(Value) + elements->count(ValueView(value).Address()) * each;
}

} // namespace ZodaDerira2
