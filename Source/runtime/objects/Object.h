#pragma once
// The base class of all reference-counted objects.
//
//     class Player : public Object, public INamed {      // Object, or a class derived from it, must be the first base
//     public:
//         explicit Player(std::string name);
//     };
//     Ref<Player> player = New<Player>("Ann");           // the only way to create an object
//
// There is no garbage collector: parents own their children through `Ref`s, and children refer to their parents through
// `WeakRef`s. An object may create `Ref`s and `WeakRef`s to itself, even in its constructor (see Ref.h).
#include <atomic>
#include <cstdint>
#include <string>

namespace Qz {

class Type;

// Counts the `Ref`s and `WeakRef`s to an object. The block is located immediately before the object, in the same
// allocation. It outlives the object as long as there is a `WeakRef`.
struct alignas(__STDCPP_DEFAULT_NEW_ALIGNMENT__) ControlBlock {
    std::atomic<uint32_t> strong{1};
    std::atomic<uint32_t> weak{1}; // all `Ref`s together count as one
    const Type* type;

    explicit ControlBlock(const Type& objectType) : type(&objectType) {}

    void Retain() noexcept;
    void Release() noexcept;
    bool TryRetain() noexcept; // returns false once the last `Ref` is gone
    void RetainWeak() noexcept { weak.fetch_add(1, std::memory_order_relaxed); }
    void ReleaseWeak() noexcept;

private:
    void DestroyObject() noexcept;
};

class Object {
public:
    virtual ~Object() = default;
    Object(const Object&) : Object() {} // a copy is a separate object
    Object& operator=(const Object&) { return *this; }

    // Returns the type with which the object was created, even while its constructors run.
    const Type& GetType() const noexcept { return *Block().type; }

    virtual bool Equals(const Object& other) const { return this == &other; }
    virtual int32_t GetHashCode() const;
    virtual std::string ToString() const;

    ControlBlock& Block() const noexcept { return reinterpret_cast<ControlBlock*>(const_cast<Object*>(this))[-1]; }

    static void* operator new(size_t) = delete; // use New<T>()

protected:
    Object() = default;
};

// Returns a hash of the object's address. Different objects rarely have the same hash.
int32_t IdentityHash(const void* object) noexcept;

// Detects whether weakly referenced objects may have been destroyed since the last call. Containers use this to remove
// dead entries lazily.
class DeathWatch {
public:
    bool SomethingDied() noexcept;

private:
    uint64_t _seen = 0;
};

} // namespace Qz
