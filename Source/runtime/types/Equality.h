#pragma once
// Defines equality and hashes for values of all types. Dictionaries, sets and Values use these functions.
//
//     AreEqual(first, second);      // both must have the same type
//     int32_t hash = HashOf(key);   // only for containers: don't store or send it
//     if constexpr (HasHash<T>) …   // a type needs no equality or hash unless they are used
//
// A type is supported if it has `operator==` and a member function `int32_t GetHashCode() const`. Classes derived from
// Object override `Equals` and `GetHashCode` instead, and `Ref`s to such objects use these. NaN equals NaN here, so
// that every floating-point number can be a key. 0.0 equals -0.0.
//
// The hashes of strings differ from process to process, so that attackers can't choose keys that slow down a
// dictionary. For stable hashes, see core/hashing.
#include "runtime/numbers/Checked.h"

#include <bit>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

namespace Qz {

template<class T> class Ref;
template<class T> class WeakRef;
int32_t IdentityHash(const void* object) noexcept;

template<class T> bool AreEqual(const T& left, const T& right);
template<class T> int32_t HashOf(const T& value);

namespace Detail {

inline int32_t FoldHash(uint64_t bits) { return static_cast<int32_t>(static_cast<uint32_t>(bits ^ (bits >> 32))); }

// Combines the hashes of a value's parts. The order of the parts matters.
inline int32_t JoinHashes(int32_t soFar, int32_t next) {
    uint32_t mixed = static_cast<uint32_t>(soFar ^ next) * 0x9E3779B1u;
    return static_cast<int32_t>(std::rotl(mixed, 15));
}

// The random numbers with which this process hashes strings.
struct TextSecret {
    uint64_t start, factor, last;
};
TextSecret MakeTextSecret() noexcept;

inline int32_t HashOfText(std::string_view text) {
    static const TextSecret sSecret = MakeTextSecret();
    // Each step computes a 128-bit product and folds it to 64 bits. Without the secret, collisions can't be predicted.
    const auto mix = [](uint64_t a, uint64_t b) {
        const UInt128 product = WideProduct(a, b);
        return static_cast<uint64_t>(product) ^ static_cast<uint64_t>(product >> 64);
    };
    uint64_t hash = sSecret.start ^ text.size();
    const char* at = text.data();
    size_t left = text.size();
    for (; left >= 8; at += 8, left -= 8) {
        uint64_t word;
        std::memcpy(&word, at, 8);
        hash = mix(hash ^ word, sSecret.factor);
    }
    uint64_t rest = 0;
    for (size_t i = 0; i < left; ++i) rest |= static_cast<uint64_t>(static_cast<uint8_t>(at[i])) << (8 * i);
    return FoldHash(mix(hash ^ rest, sSecret.last));
}

// Defines the equality and the hash of a type. This is the general case; specializations follow below.
template<class T> struct EqualityRule {
    static constexpr bool cHasEquality = requires(const T& value) {
        { value == value } -> std::convertible_to<bool>;
    };
    static constexpr bool cHasHash = requires(const T& value) {
        { value.GetHashCode() } -> std::convertible_to<int32_t>;
    };
    static bool AreEqual(const T& left, const T& right) { return left == right; }
    static int32_t Hash(const T& value) { return value.GetHashCode(); }
};

struct HasEqualityAndHash {
    static constexpr bool cHasEquality = true;
    static constexpr bool cHasHash = true;
};

template<class T>
    requires std::integral<T> || std::is_enum_v<T>
struct EqualityRule<T> : HasEqualityAndHash {
    static bool AreEqual(T left, T right) { return left == right; }
    static int32_t Hash(T value) {
        if constexpr (sizeof(T) > 4)
            return FoldHash(static_cast<uint64_t>(value));
        else
            return static_cast<int32_t>(value);
    }
};

template<std::floating_point T> struct EqualityRule<T> : HasEqualityAndHash {
    static bool AreEqual(T left, T right) { return left == right || (left != left && right != right); }
    static int32_t Hash(T value) {
        if (value == 0) return 0;
        if (value != value) return 0x7FC00000;
        if constexpr (sizeof(T) == 4)
            return std::bit_cast<int32_t>(value);
        else
            return FoldHash(std::bit_cast<uint64_t>(value));
    }
};

// Pointers are equal if they point to the same address. Pointers to characters have no hash, because they might be
// meant as strings.
template<class T>
    requires(!std::same_as<std::remove_cv_t<T>, char>)
struct EqualityRule<T*> : HasEqualityAndHash {
    static bool AreEqual(const T* left, const T* right) { return left == right; }
    static int32_t Hash(const T* value) { return IdentityHash(value); }
};

template<> struct EqualityRule<std::string_view> : HasEqualityAndHash {
    static bool AreEqual(std::string_view left, std::string_view right) { return left == right; }
    static int32_t Hash(std::string_view value) { return HashOfText(value); }
};
template<> struct EqualityRule<std::string> : EqualityRule<std::string_view> {};

template<class T> struct EqualityRule<Ref<T>> : HasEqualityAndHash {
    static bool AreEqual(const Ref<T>& left, const Ref<T>& right) {
        auto* first = left.AsObject();
        auto* second = right.AsObject();
        return first == second || (first && second && first->Equals(*second));
    }
    static int32_t Hash(const Ref<T>& value) {
        auto* object = value.AsObject();
        return object ? object->GetHashCode() : 0;
    }
};

template<class T> struct EqualityRule<WeakRef<T>> : HasEqualityAndHash {
    static bool AreEqual(const WeakRef<T>& left, const WeakRef<T>& right) { return left == right; }
    static int32_t Hash(const WeakRef<T>& value) { return value.Hash(); }
};

template<class T> struct EqualityRule<std::optional<T>> {
    static constexpr bool cHasEquality = EqualityRule<T>::cHasEquality;
    static constexpr bool cHasHash = EqualityRule<T>::cHasHash;
    static bool AreEqual(const std::optional<T>& left, const std::optional<T>& right) {
        return left && right ? Qz::AreEqual(*left, *right) : left.has_value() == right.has_value();
    }
    static int32_t Hash(const std::optional<T>& value) { return value ? HashOf(*value) : 0; }
};

template<class T, class A> struct EqualityRule<std::vector<T, A>> {
    static constexpr bool cHasEquality = EqualityRule<T>::cHasEquality;
    static constexpr bool cHasHash = EqualityRule<T>::cHasHash;
    static bool AreEqual(const std::vector<T, A>& left, const std::vector<T, A>& right) {
        if (left.size() != right.size()) return false;
        for (size_t i = 0; i < left.size(); ++i)
            if (!Qz::AreEqual<T>(left[i], right[i])) return false;
        return true;
    }
    static int32_t Hash(const std::vector<T, A>& value) {
        int32_t hash = static_cast<int32_t>(value.size());
        for (const T& part : value) hash = JoinHashes(hash, HashOf(part));
        return hash;
    }
};

template<class Tuple, class... Parts> struct TupleRule {
    static constexpr bool cHasEquality = (EqualityRule<Parts>::cHasEquality && ...);
    static constexpr bool cHasHash = (EqualityRule<Parts>::cHasHash && ...);
    static bool AreEqual(const Tuple& left, const Tuple& right) {
        return [&]<size_t... I>(std::index_sequence<I...>) {
            return (Qz::AreEqual<Parts>(std::get<I>(left), std::get<I>(right)) && ...);
        }(std::index_sequence_for<Parts...>());
    }
    static int32_t Hash(const Tuple& value) {
        int32_t hash = 0;
        std::apply([&](const Parts&... part) { ((hash = JoinHashes(hash, HashOf(part))), ...); }, value);
        return hash;
    }
};
template<class A, class B>
struct EqualityRule<std::pair<A, B>> : TupleRule<std::pair<A, B>, std::remove_cv_t<A>, std::remove_cv_t<B>> {};
template<class... Parts>
struct EqualityRule<std::tuple<Parts...>> : TupleRule<std::tuple<Parts...>, std::remove_cvref_t<Parts>...> {};

} // namespace Detail

template<class T>
concept HasEquality = Detail::EqualityRule<T>::cHasEquality;
template<class T>
concept HasHash = Detail::EqualityRule<T>::cHasHash;

template<class T> bool AreEqual(const T& left, const T& right) {
    static_assert(HasEquality<T>, "This type has no equality: give it an operator==");
    return Detail::EqualityRule<T>::AreEqual(left, right);
}

template<class T> int32_t HashOf(const T& value) {
    static_assert(HasHash<T>, "This type has no hash: give it a member `int32_t GetHashCode() const`");
    return Detail::EqualityRule<T>::Hash(value);
}

// AreEqual and HashOf as function objects, for containers. A string key can be looked up by any type of string.
struct Hasher {
    template<class T> int32_t operator()(const T& value) const { return HashOf(value); }
};
struct Equality {
    template<class T> bool operator()(const T& left, const T& right) const { return AreEqual(left, right); }
    bool operator()(std::string_view left, std::string_view right) const { return left == right; }
};

} // namespace Qz
