#pragma once
// The base class of everything that is passed by reference.
//
//     class Player : public Object, public INamed {      // Object, or a class derived from it, must come first
//     public:
//         explicit Player(std::string name);
//     };
//     Ref<Player> player = New<Player>("Ann");            // the only way to make one
//
// There is no garbage collector: ownership goes down the tree, back-pointers are weak. An object may hand out `Ref`s
// and `WeakRef`s to itself from its constructor on (see Ref.h).
#include <atomic>
#include <cstdint>
#include <string>

namespace Qz {

class Type;

// Counts the `Ref`s and `WeakRef`s to an object. The block is right before the object, in the same allocation, and
// outlives it while there is a `WeakRef`.
struct alignas(__STDCPP_DEFAULT_NEW_ALIGNMENT__) ControlBlock {
    std::atomic<uint32_t> strong{1};
    std::atomic<uint32_t> weak{1}; // all strong holders together count as one
    const Type* type;

    explicit ControlBlock(const Type& objectType) : type(&objectType) {}

    void Retain() noexcept;
    void Release() noexcept;
    bool TryRetain() noexcept; // fails from the moment the last strong holder is gone
    void RetainWeak() noexcept { weak.fetch_add(1, std::memory_order_relaxed); }
    void ReleaseWeak() noexcept;

private:
    void DestroyObject() noexcept;
};

class Object {
public:
    virtual ~Object() = default;
    Object(const Object&) : Object() {} // a copy is an object of its own
    Object& operator=(const Object&) { return *this; }

    // The type that the object was created as, even while its constructors run.
    const Type& GetType() const noexcept { return *Block().type; }

    virtual bool Equals(const Object& other) const { return this == &other; }
    virtual int32_t GetHashCode() const;
    virtual std::string ToString() const;

    ControlBlock& Block() const noexcept { return reinterpret_cast<ControlBlock*>(const_cast<Object*>(this))[-1]; }

    static void* operator new(size_t) = delete; // use New<T>()

protected:
    Object() = default;
};

// A hash of the object's address: always equal for one object, and rarely for two.
int32_t IdentityHash(const void* object) noexcept;

// Tells whether weakly held objects may have been destroyed since the last call, for containers that remove dead
// entries lazily.
class DeathWatch {
public:
    bool SomethingDied() noexcept;

private:
    uint64_t _seen = 0;
};

} // namespace Qz
