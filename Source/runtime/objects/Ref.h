#pragma once
// Ref<T> keeps an object alive. WeakRef<T> refers to an object without keeping it alive.
//
//     Ref<Player> player = New<Player>("Ann");
//     WeakRef<Player> back = player;
//     if (Ref<Player> alive = back.Lock()) alive->Greet();
//     Ref<INamed> named = player;                 // converts to a base or an interface
//     Ref<Player> again = named.As<Player>();     // casts back; empty if it isn't a Player (Cast throws instead)
//     _list->Add(RefTo(this));                    // in member functions and constructors; also WeakTo(this)
//
// Both work with forward-declared classes. Dereferencing an empty Ref throws NullReferenceException. References are
// equal if they refer to the same object, even through different bases or interfaces.
#include "runtime/Exception.h"
#include "runtime/objects/Object.h"
#include "runtime/types/TypeOf.h"

#include <concepts>
#include <cstddef>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <new>
#include <type_traits>
#include <utility>

namespace Qz {

template<class T> class WeakRef;

[[noreturn]] void RaiseNullReference();
[[noreturn]] void RaiseWrongType(const Type& held, const Type& wanted);

// Returns the object for a pointer to the object itself or to one of its interfaces.
template<class T> Object* ObjectOf(T* pointer) noexcept {
    if constexpr (std::derived_from<T, Object>)
        return const_cast<Object*>(static_cast<const Object*>(pointer));
    else
        return pointer ? reinterpret_cast<Object*>(const_cast<void*>(dynamic_cast<const void*>(pointer))) : nullptr;
}

template<class T> class Ref {
public:
    using Target = T;

    Ref() noexcept = default;
    Ref(std::nullptr_t) noexcept {}
    Ref(const Ref& other) noexcept : Ref(other._pointer, other._block) {}
    Ref(Ref&& other) noexcept : _pointer(other._pointer), _block(other._block) { other.ClearPointers(); }
    template<class U>
        requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
    Ref(const Ref<U>& other) noexcept : Ref(other._pointer, other._block) {}
    template<class U>
        requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
    Ref(Ref<U>&& other) noexcept : _pointer(other._pointer), _block(other._block) {
        other.ClearPointers();
    }
    ~Ref() {
        if (_block) _block->Release();
    }
    Ref& operator=(const Ref& other) noexcept { return *this = Ref(other); }
    Ref& operator=(Ref&& other) noexcept {
        T* const pointer = other._pointer;
        ControlBlock* const block = other._block;
        other.ClearPointers();
        ControlBlock* const old = _block;
        _pointer = pointer;
        _block = block;
        if (old) old->Release();
        return *this;
    }

    T* Get() const noexcept { return _pointer; }
    T* operator->() const {
        if (!_pointer) [[unlikely]]
            RaiseNullReference();
        return _pointer;
    }
    template<class U = T> std::add_lvalue_reference_t<U> operator*() const { return *operator->(); }
    explicit operator bool() const noexcept { return _pointer != nullptr; }

    // Returns the object itself, even if T is one of its interfaces. Returns null if the Ref is empty.
    Object* AsObject() const noexcept { return _block ? reinterpret_cast<Object*>(_block + 1) : nullptr; }

    template<class U> Ref<U> As() const {
        if constexpr (std::convertible_to<T*, U*>)
            return *this;
        else
            return Ref<U>(dynamic_cast<U*>(_pointer), _block);
    }
    template<class U> Ref<U> Cast() const {
        Ref<U> result = As<U>();
        if (_pointer && !result) RaiseWrongType(*_block->type, TypeOf<U>());
        return result;
    }

    template<class U> bool operator==(const Ref<U>& other) const noexcept { return _block == other._block; }
    bool operator==(std::nullptr_t) const noexcept { return !_block; }

    // Increments the count of `block`, unless `pointer` is null.
    Ref(T* pointer, ControlBlock* block) noexcept : _pointer(pointer), _block(pointer ? block : nullptr) {
        if (_block) _block->Retain();
    }
    // Takes over a reference that the caller has already counted in `block`.
    static Ref Adopt(T* pointer, ControlBlock* block) noexcept {
        Ref result;
        result._pointer = pointer;
        result._block = block;
        return result;
    }

private:
    template<class U> friend class Ref;
    template<class U> friend class WeakRef;

    void ClearPointers() noexcept {
        _pointer = nullptr;
        _block = nullptr;
    }

    T* _pointer = nullptr;
    ControlBlock* _block = nullptr;
};

template<class T> class WeakRef {
public:
    using Target = T;

    WeakRef() noexcept = default;
    WeakRef(std::nullptr_t) noexcept {}
    WeakRef(const WeakRef& other) noexcept : WeakRef(other._pointer, other._block) {}
    WeakRef(WeakRef&& other) noexcept : _pointer(other._pointer), _block(other._block) { other.ClearPointers(); }
    template<class U>
        requires std::convertible_to<U*, T*>
    WeakRef(const Ref<U>& other) noexcept : WeakRef(other._pointer, other._block) {}
    template<class U>
        requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
    WeakRef(const WeakRef<U>& other) noexcept : WeakRef(other._pointer, other._block) {}
    ~WeakRef() {
        if (_block) _block->ReleaseWeak();
    }
    WeakRef& operator=(const WeakRef& other) noexcept { return *this = WeakRef(other); }
    WeakRef& operator=(WeakRef&& other) noexcept {
        T* const pointer = other._pointer;
        ControlBlock* const block = other._block;
        other.ClearPointers();
        ControlBlock* const old = _block;
        _pointer = pointer;
        _block = block;
        if (old) old->ReleaseWeak();
        return *this;
    }

    // Returns a Ref to the object, or an empty Ref once the object's last Ref is gone.
    Ref<T> Lock() const noexcept { return _block && _block->TryRetain() ? Ref<T>::Adopt(_pointer, _block) : Ref<T>(); }
    bool IsAlive() const noexcept { return _block && _block->strong.load(std::memory_order_acquire) != 0; }
    // Returns whether this WeakRef is null. A WeakRef to a destroyed object isn't.
    bool IsEmpty() const noexcept { return !_block; }
    // Returns the object without keeping it alive, or null if it is gone. Use this only if something else keeps the
    // object alive.
    T* Peek() const noexcept { return IsAlive() ? _pointer : nullptr; }

    bool operator==(const WeakRef& other) const noexcept { return _block == other._block; }
    template<class U> bool operator==(const Ref<U>& other) const noexcept { return _block == other._block; }

    int32_t Hash() const noexcept { return _block ? IdentityHash(_block + 1) : 0; }

    WeakRef(T* pointer, ControlBlock* block) noexcept : _pointer(pointer), _block(pointer ? block : nullptr) {
        if (_block) _block->RetainWeak();
    }

private:
    template<class U> friend class WeakRef;

    void ClearPointers() noexcept {
        _pointer = nullptr;
        _block = nullptr;
    }

    T* _pointer = nullptr;
    ControlBlock* _block = nullptr;
};

template<class T> Ref<T> RefTo(T* object) noexcept {
    return object ? Ref<T>(object, &ObjectOf(object)->Block()) : Ref<T>();
}
template<class T> WeakRef<T> WeakTo(T* object) noexcept {
    return object ? WeakRef<T>(object, &ObjectOf(object)->Block()) : WeakRef<T>();
}

namespace Detail {

// Owns the memory of an object while its constructor runs.
class ObjectMemory {
public:
    ObjectMemory(const Type& type, size_t size)
        : _block(::new(::operator new(sizeof(ControlBlock) + size)) ControlBlock(type)) {}
    ObjectMemory(const ObjectMemory&) = delete;
    ~ObjectMemory() {
        if (!_block) return;
        // The constructor has thrown. If it created WeakRefs, they refer to a destroyed object, and the last of them
        // frees the block.
        _block->strong.store(0, std::memory_order_release);
        _block->ReleaseWeak();
    }

    void* Address() const noexcept { return _block + 1; }
    ControlBlock* TakeBlock(const Object* object) noexcept {
        if (object == Address()) return std::exchange(_block, nullptr);
        std::fputs("Object, or a class derived from it, must be the first base of a class.\n", stderr);
        std::abort();
    }

private:
    ControlBlock* _block;
};

template<class T, class... Args> T* Create(ControlBlock*& block, size_t extraBytes, Args&&... args) {
    static_assert(std::derived_from<T, Object>, "New makes objects: derive the class from Object");
    static_assert(alignof(T) <= alignof(ControlBlock) && alignof(ControlBlock) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__,
                  "An object is aligned to 16 bytes at most");
    ObjectMemory memory(TypeOf<T>(), sizeof(T) + extraBytes);
    T* object = ::new (memory.Address()) T(std::forward<Args>(args)...);
    block = memory.TakeBlock(object);
    return object;
}

} // namespace Detail

// Creates an object followed by `extraBytes` bytes of memory, for classes that store data there.
template<class T, class... Args> Ref<T> NewWithExtraBytes(size_t extraBytes, Args&&... args) {
    ControlBlock* block;
    T* object = Detail::Create<T>(block, extraBytes, std::forward<Args>(args)...);
    return Ref<T>::Adopt(object, block);
}

template<class T, class... Args> Ref<T> New(Args&&... args) {
    return NewWithExtraBytes<T>(0, std::forward<Args>(args)...);
}

// Like New, but faster to compile, for callers that don't need a Ref<T>.
template<class T, class... Args> Ref<Object> NewObject(Args&&... args) {
    ControlBlock* block;
    Object* object = Detail::Create<T>(block, 0, std::forward<Args>(args)...);
    return Ref<Object>::Adopt(object, block);
}

} // namespace Qz

template<class T> struct std::hash<Qz::Ref<T>> {
    size_t operator()(const Qz::Ref<T>& ref) const noexcept {
        return static_cast<uint32_t>(Qz::IdentityHash(ref.AsObject()));
    }
};
template<class T> struct std::hash<Qz::WeakRef<T>> {
    size_t operator()(const Qz::WeakRef<T>& ref) const noexcept { return static_cast<uint32_t>(ref.Hash()); }
};

// New<Box<int>>() also uses TypeOf<int>(), which needs the templates in Value.h. Value.h itself includes this header,
// so it must be included last.
#include "runtime/types/Value.h"
