#pragma once
// A Value can hold anything, together with its type. It is empty, contains a value (a number, a string, a record or an
// enumerator), or refers to an object.
//
//     Value v = 5;             // also strings, records, enumerators, Refs; nullptr and an empty Ref make it empty
//     v.Is<int>(), v.GetType().FullName(), v == Value(5), v.GetHashCode(), v.ToString();
//     int n = v.As<int>();     // the exact type: any other throws InvalidCastException. An empty Value throws
//                              // NullReferenceException, unless a Ref or optional is requested
//
// For Is(), an enumerator isn't an integer, but As() converts between an enumerator and its underlying integer type.
// Copies are cheap: strings and large records are shared until one of the copies is changed (see Place).
//
// A ValueView refers to a value that is stored elsewhere. It copies nothing, and must not outlive that value. A Place
// is a ValueView that can also be written to. It is needed for writing fields and calling methods (see Members.h).
#include "runtime/objects/Ref.h"
#include "runtime/types/Storage.h"

#include <cstring>

namespace Qz {

namespace Detail {
template<class T>
concept IntegerOrEnumeration = std::is_integral_v<T> || std::is_enum_v<T>;
template<class T> struct IsRefLike : std::false_type {};
template<class T> struct IsRefLike<Ref<T>> : std::true_type {};
template<class T> struct IsRefLike<WeakRef<T>> : std::true_type {};
template<class T> struct IsOptional : std::false_type {};
template<class T> struct IsOptional<std::optional<T>> : std::true_type {};

// As<T>() returns scalars, Refs, optionals and Values by value, and everything else by reference.
template<class T>
using AsResult =
    std::conditional_t<std::is_scalar_v<T> || IsRefLike<T>::value || IsOptional<T>::value || std::same_as<T, Value>, T,
                       const T&>;
} // namespace Detail

class ValueView {
public:
    ValueView() noexcept = default;
    ValueView(const Type& type, const void* address) noexcept : _type(&type), _address(address) {}
    ValueView(const Value& value) noexcept;
    ValueView(const Object& object) noexcept : _type(&object.GetType()), _address(&object) {}

    // Returns a view of the value in a variable, field or element. For an empty Ref or optional, the view is empty.
    template<class T> static ValueView Of(const T& stored) noexcept;

    bool IsEmpty() const noexcept { return !_type; }
    const Type& GetType() const {
        if (!_type) RaiseNullReference();
        return *_type;
    }
    const void* Address() const noexcept { return _address; } // for an object, the address of its Object base

    template<class T> bool Is() const { return _type && _type->IsA(TypeOf<T>()); }
    template<class T> Detail::AsResult<T> As() const;

    bool operator==(const ValueView& other) const;
    int32_t GetHashCode() const;
    std::string ToString() const;
    std::string ToString(std::string_view format, const Culture& culture) const;

protected:
    const Type* _type = nullptr;
    const void* _address = nullptr;
};

class Place : public ValueView {
public:
    Place(Value& value); // copies the payload first if other Values share it
    Place(Object& object) noexcept : ValueView(object) {}
    Place(const Type& type, void* address) noexcept : ValueView(type, address) {}
    template<class T> static Place Of(T& stored) noexcept {
        ValueView view = ValueView::Of(stored);
        return view.IsEmpty() ? Place() : Place(view.GetType(), const_cast<void*>(view.Address()));
    }
    Place() noexcept = default;

    void* Address() const noexcept { return const_cast<void*>(_address); }
};

class Value {
public:
    Value() noexcept = default;
    Value(std::nullptr_t) noexcept {}
    Value(const char* text) : Value(std::string(text)) {}
    Value(std::string_view text) : Value(std::string(text)) {}
    template<class T>
        requires(!std::derived_from<std::remove_cvref_t<T>, ValueView> &&
                 !std::same_as<std::remove_cvref_t<T>, Value> && std::copy_constructible<std::remove_cvref_t<T>> &&
                 !std::is_pointer_v<std::decay_t<T>>)
    Value(T&& stored) {
        using S = std::remove_cvref_t<T>;
        if constexpr (Detail::IsOptional<S>::value) {
            if (stored) *this = Value(*std::forward<T>(stored));
        } else if constexpr (requires { stored.Lock(); } && Detail::IsRefLike<S>::value) {
            HoldObject(stored.Lock().AsObject());
        } else if constexpr (Detail::IsRefLike<S>::value) {
            HoldObject(stored.AsObject());
        } else if constexpr (cFitsInline<S>) {
            SetType(TypeOf<S>(), cInline);
            ::new (static_cast<void*>(_payload)) S(stored);
        } else {
            const Storage& storage = StorageOf<S>::cStorage;
            Box* box = MakeBox(storage);
            try {
                ::new (box->Payload()) S(std::forward<T>(stored));
            } catch (...) {
                FreeBox(box);
                throw;
            }
            HoldBox(storage, box);
        }
    }
    explicit Value(const ValueView& view); // copies the value that the view refers to
    Value(const Value& other) noexcept { CopyFrom(other); }
    Value(Value&& other) noexcept { TakeFrom(other); }
    Value& operator=(const Value& other) noexcept {
        if (this != &other) {
            Value old(std::move(*this));
            CopyFrom(other);
        }
        return *this;
    }
    Value& operator=(Value&& other) noexcept {
        if (this != &other) {
            Value old(std::move(*this));
            TakeFrom(other);
        }
        return *this;
    }
    ~Value() {
        if ((_typeAndHold & cHoldMask) != cInline) Release();
    }

    bool IsEmpty() const noexcept { return !_typeAndHold; }
    const Type& GetType() const { return ValueView(*this).GetType(); }
    template<class T> bool Is() const { return ValueView(*this).Is<T>(); }
    template<class T> Detail::AsResult<T> As() const { return ValueView(*this).As<T>(); }

    bool operator==(const Value& other) const { return ValueView(*this) == ValueView(other); }
    int32_t GetHashCode() const { return ValueView(*this).GetHashCode(); }
    std::string ToString() const { return ValueView(*this).ToString(); }
    std::string ToString(std::string_view format, const Culture& culture) const {
        return ValueView(*this).ToString(format, culture);
    }

private:
    friend class ValueView;
    friend class Place;

    // The two lowest bits of `_typeAndHold` say how the payload is held. The other bits are the address of the type.
    static constexpr uintptr_t cInline = 0, cBoxed = 1, cObject = 2, cHoldMask = 3;
    static constexpr size_t cInlineSize = 24;
    template<class S>
    static constexpr bool cFitsInline = std::is_trivially_copyable_v<S> && sizeof(S) <= cInlineSize && alignof(S) <= 8;

    // Values that are too large to be stored in place, or not trivially copyable, are in a Box that all copies share.
    struct alignas(__STDCPP_DEFAULT_NEW_ALIGNMENT__) Box {
        std::atomic<uint32_t> holders{1};
        const Storage* storage;
        void* Payload() noexcept { return this + 1; }
    };
    static bool FitsInline(const Storage& storage) noexcept {
        return storage.isTrivial && storage.size <= cInlineSize && storage.alignment <= 8;
    }
    static Box* MakeBox(const Storage& storage);
    static void FreeBox(Box* box) noexcept;

    void SetType(const Type& type, uintptr_t hold) noexcept {
        _typeAndHold = reinterpret_cast<uintptr_t>(&type) | hold;
    }
    const Type* HeldType() const noexcept { return reinterpret_cast<const Type*>(_typeAndHold & ~cHoldMask); }
    void HoldObject(Object* object) noexcept;
    void HoldBox(const Storage& storage, Box* box) noexcept;
    void CopyFrom(const Value& other) noexcept;
    void TakeFrom(Value& other) noexcept {
        _typeAndHold = std::exchange(other._typeAndHold, 0);
        std::memcpy(_payload, other._payload, cInlineSize);
    }
    void Release() noexcept;
    void CopyIfShared(); // copies the payload if other Values share it
    template<class P> P* Pointer() const noexcept {
        P* pointer;
        std::memcpy(&pointer, _payload, sizeof pointer);
        return pointer;
    }
    const void* PayloadAddress() const noexcept;

    uintptr_t _typeAndHold = 0;
    alignas(8) std::byte _payload[cInlineSize];
};

template<class T> ValueView ValueView::Of(const T& stored) noexcept {
    if constexpr (std::same_as<T, Value>)
        return ValueView(stored);
    else if constexpr (Detail::IsOptional<T>::value)
        return stored ? Of(*stored) : ValueView();
    else if constexpr (Detail::IsRefLike<T>::value)
        return stored.AsObject() ? ValueView(*stored.AsObject()) : ValueView();
    else if constexpr (std::derived_from<T, Object>)
        return ValueView(static_cast<const Object&>(stored));
    else
        return ValueView(TypeOf<T>(), &stored);
}

template<class T> Detail::AsResult<T> ValueView::As() const {
    if constexpr (std::same_as<T, Value>) {
        return Value(*this);
    } else if constexpr (Detail::IsOptional<T>::value) {
        return IsEmpty() ? T() : T(As<typename T::value_type>());
    } else if constexpr (Detail::IsRefLike<T>::value) {
        if (IsEmpty()) return T();
        if (!_type->IsHeldByRef()) RaiseWrongType(*_type, TypeOf<T>());
        auto* object = static_cast<Object*>(const_cast<void*>(_address));
        auto* target = dynamic_cast<typename T::Target*>(object);
        if (!target) RaiseWrongType(*_type, TypeOf<T>());
        return T(target, &object->Block());
    } else {
        const Type& type = GetType();
        if constexpr (Detail::IntegerOrEnumeration<T>) {
            // An enumerator and its underlying integer have the same representation in memory.
            if (&type != &TypeOf<T>() && type.UnderlyingType() != &TypeOf<T>() && TypeOf<T>().UnderlyingType() != &type)
                RaiseWrongType(type, TypeOf<T>());
            T value;
            std::memcpy(&value, _address, sizeof value);
            return value;
        } else {
            if (&type != &TypeOf<T>()) RaiseWrongType(type, TypeOf<T>());
            return *static_cast<const T*>(_address);
        }
    }
}

inline ValueView::ValueView(const Value& value) noexcept : _type(value.HeldType()), _address(value.PayloadAddress()) {}

namespace Detail {
template<class S> Value ReadStored(const void* from) {
    if constexpr (std::is_void_v<typename AlikeOf<S>::Type>)
        return Value(*static_cast<const S*>(from));
    else
        return ReadAlike(from, StorageOf<S>::cStorage);
}
template<class S> void WriteStored(void* to, const Value& value) {
    if constexpr (!std::is_void_v<typename AlikeOf<S>::Type>)
        WriteAlike(to, value, StorageOf<S>::cStorage);
    else if constexpr (std::same_as<S, Value>)
        *static_cast<Value*>(to) = value;
    else
        *static_cast<S*>(to) = value.As<S>();
}
} // namespace Detail

} // namespace Qz
