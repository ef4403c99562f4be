#pragma once
// Tracks the memory that a slot machine uses on behalf of its scripts, for example for strings and pictures. Scripts
// that use too much memory are stopped (scripts/Interpreter.h).
//
//     const KeptMemory::Scope scope(account);      // from now on, memory counts towards the script's limit
//
//     _memory.Set(_pixels.size() * 4);             // in bytes; `_memory` is a member of the object that uses them
//     _memory.Set(SizeOf(value));                  // outside of a Scope, the memory isn't counted
#include "slots/Names.h"

namespace ZodaDerira2 {

class KeptMemory {
public:
    struct Account final : Object {
        static void Describe(DescriptionOf<Account>&) {}
        size_t bytes = 0;
    };
    class Scope {
    public:
        explicit Scope(Account& account);
        ~Scope();
        Scope(const Scope&) = delete;

    private:
        Account* _previous;
    };

    KeptMemory() = default;
    KeptMemory(KeptMemory&& other) noexcept
        : _account(std::move(other._account)), _bytes(std::exchange(other._bytes, 0)) {}
    ~KeptMemory() { Release(); }
    void Set(size_t bytes);

private:
    void Release() noexcept;

    Ref<Account> _account; // null if the memory isn't counted
    size_t _bytes = 0;
};

size_t SizeOf(const Value& value); // estimated size in bytes; for an object, only the size of a reference

} // namespace ZodaDerira2
