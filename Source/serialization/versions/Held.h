#pragma once
// Holds one value whose type is only known at run time, from its Storage.
//
//     Held held(*step.storage);
//     step.storage->write(held.Address(), value);
#include "runtime/Exception.h"
#include "runtime/types/Members.h"

#include <new>

namespace Qz::Serialization {

class Held {
public:
    explicit Held(const Storage& storage) : _storage(storage) {
        if (!storage.construct) throw NotSupportedException(storage.type->FullName() + " has no zero value.");
        if (storage.size > sizeof _inside || storage.alignment > alignof(std::max_align_t))
            _address = ::operator new(storage.size, std::align_val_t(storage.alignment));
        try {
            storage.construct(_address);
        } catch (...) {
            Free();
            throw;
        }
    }
    ~Held() {
        _storage.destroy(_address);
        Free();
    }
    Held(const Held&) = delete;

    void* Address() noexcept { return _address; }
    Value Read() const { return _storage.read(_address); }

private:
    void Free() noexcept {
        if (_address != _inside) ::operator delete(_address, std::align_val_t(_storage.alignment));
    }

    const Storage& _storage;
    alignas(std::max_align_t) std::byte _inside[64];
    void* _address = _inside;
};

} // namespace Qz::Serialization
