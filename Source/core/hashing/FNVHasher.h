#pragma once
// Stable 32-bit hashes, which identify things in stored data and between client and server.
//
//     int32_t id = HashingExt::FNVHash("Prizes/Gold");                       // a name's hash
//     int32_t key = HashingUtils::Combine(_type, _version);                  // a value's hash, for its GetHashCode
//     int32_t state = FNVHasher::Create().Combine(tick).Combine(name).Hash(); // the hash of anything, step by step
//
// The algorithm is FNV-1a over the bytes of 32-bit numbers, the highest byte first. Text is hashed as one number for
// each UTF-16 unit. Lengths aren't included, so empty text and empty lists change nothing.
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

    // Adds the elements of a list: bytes as they are, everything else by its hash.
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

    // Like HashOf, except for strings, which HashOf hashes differently in each process.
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
