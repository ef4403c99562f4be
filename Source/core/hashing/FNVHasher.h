#pragma once
// Stable 32-bit hashes, used as identifiers in stored data and between client and server.
//
//     int32_t id = HashingExt::FNVHash("Prizes/Gold");                       // the hash of a name
//     int32_t key = HashingUtils::Combine(_type, _version);                  // the hash of a value, for GetHashCode
//     int32_t state = FNVHasher::Create().Combine(tick).Combine(name).Hash(); // a hash built step by step
//
// The algorithm is FNV-1a over the bytes of 32-bit numbers, most significant byte first. Strings are hashed as one
// number per UTF-16 code unit. Lengths aren't included, so empty strings and empty lists don't change the hash.
#include "runtime/types/Equality.h"

namespace Qz::Core::Hashing {

namespace HashingExt {
int32_t FNVHash(std::string_view text);
}

class FNVHasher {
public:
    static constexpr uint32_t Offset = 2166136261u;
    static constexpr uint32_t Prime = 16777619u;

    static constexpr FNVHasher Create() { return {}; }
    constexpr int32_t Hash() const { return static_cast<int32_t>(_hash); }

    constexpr FNVHasher& Combine(uint8_t byte) {
        _hash = (_hash ^ byte) * Prime;
        return *this;
    }
    constexpr FNVHasher& Combine(int32_t number) {
        for (int shift = 24; shift >= 0; shift -= 8) Combine(static_cast<uint8_t>(number >> shift));
        return *this;
    }
    FNVHasher& Combine(std::string_view text);

    // Adds the elements of a list. Bytes are added directly, and all other elements by their hash.
    template<class List>
        requires(!std::convertible_to<const List&, std::string_view>) && requires(const List& list) { list.begin(); }
    constexpr FNVHasher& Combine(const List& list) {
        using Element = std::remove_cvref_t<decltype(*list.begin())>;
        for (const Element& element : list) {
            if constexpr (std::same_as<Element, uint8_t>)
                Combine(element);
            else
                Combine(HashOfPart(element));
        }
        return *this;
    }

    // Like HashOf, but also stable for strings. HashOf hashes strings differently in each process.
    template<class T> static constexpr int32_t HashOfPart(const T& part) {
        if constexpr (std::convertible_to<const T&, std::string_view>)
            return HashingExt::FNVHash(part);
        else
            return HashOf(part);
    }

private:
    uint32_t _hash = Offset;
};

namespace HashingUtils {
template<class A, class B, class... More> int32_t Combine(const A& first, const B& second, const More&... more) {
    FNVHasher hasher;
    hasher.Combine(FNVHasher::HashOfPart(first)).Combine(FNVHasher::HashOfPart(second));
    (hasher.Combine(FNVHasher::HashOfPart(more)), ...);
    return hasher.Hash();
}
template<class List> int32_t Combine(const List& list) { return FNVHasher::Create().Combine(list).Hash(); }
} // namespace HashingUtils

} // namespace Qz::Core::Hashing
