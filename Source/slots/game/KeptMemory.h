#pragma once
// Counts memory that a slot machine uses for its scripts, such as texts and pictures, as memory of the scripts. Scripts
// that use too much are stopped (scripts/Interpreter.h).
//
//     const KeptMemory::Scope scope(account);      // a script calls the machine: memory now counts for the script
//
//     _memory.Set(_pixels.size() * 4);             // in bytes; `_memory` is a member of what is kept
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

    Ref<Account> _account; // null: it is the machine's own memory
    size_t _bytes = 0;
};

size_t SizeOf(const Value& value); // roughly; for an object, only the reference to it

} // namespace ZodaDerira2
