#pragma once
// Counts the memory that a slot machine uses for its scripts, such as for texts and pictures. Scripts that use too much
// are stopped (scripts/Interpreter.h).
//
//     const KeptMemory::Scope scope(account);      // a script calls the machine: memory now counts for the script
//
//     _memory.Set(_pixels.size() * 4);             // in bytes; `_memory` is a member of the object that is kept
//     _memory.Set(SizeOf(value));                  // has no effect outside of a Scope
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
        Account* _before;
    };

    KeptMemory() = default;
    KeptMemory(KeptMemory&& other) noexcept
        : _account(std::move(other._account)), _bytes(std::exchange(other._bytes, 0)) {}
    ~KeptMemory() { Release(); }
    void Set(size_t bytes);

private:
    void Release() noexcept;

    Ref<Account> _account; // null if the memory doesn't count for scripts
    size_t _bytes = 0;
};

size_t SizeOf(const Value& value); // an estimate in bytes; for an object, only the size of a reference

} // namespace ZodaDerira2
