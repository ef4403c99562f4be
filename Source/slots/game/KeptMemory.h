#pragma once
// Counts what a slot machine keeps for its scripts, such as texts and pictures, as memory of theirs: scripts that keep
// too much are ended (scripts/Interpreter.h).
//
//     const KeptMemory::Scope scope(account);      // the machine works for a script: what it keeps now is kept for that
//
//     _memory.Set(_pixels.size() * 4);             // bytes; a member of what is kept, and gone with it
//     _memory.Set(SizeOf(value));                  // nothing outside of such a scope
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

    Ref<Account> _account; // none: it is the machine's own
    size_t _bytes = 0;
};

size_t SizeOf(const Value& value); // about; of an object nothing but the place that it takes here

} // namespace ZodaDerira2
