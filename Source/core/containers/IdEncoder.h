#pragma once
// Encodes the index and the version of an IdMap slot as an id.
//
// Integer ids store the index in the lower half and the version in the upper half. Other id types need a nested class
// named IdEncoder, whose objects may hold state that all ids of a map share:
//
//     struct TicketId {
//         struct IdEncoder {
//             uint32_t MaxIndex() const;                                    // the maximum number of slots in a map
//             uint32_t MaxVersion() const;
//             TicketId Create(uint32_t index, uint32_t version) const;
//             uint32_t GetIndex(const TicketId& id) const;
//             uint32_t GetVersion(const TicketId& id) const;
//         };
//     };
#include <concepts>
#include <cstdint>
#include <type_traits>

namespace Qz::Core::Collections {

template<std::integral K> struct HalvesIdEncoder {
    static_assert(sizeof(K) >= 2, "A byte has no room for an index and a version");
    using Bits = std::make_unsigned_t<K>;
    static constexpr int32_t cHalf = 4 * sizeof(K);
    static constexpr uint32_t cHalfMask = static_cast<uint32_t>((uint64_t{1} << cHalf) - 1);

    static constexpr uint32_t MaxIndex() { return cHalfMask; }
    static constexpr uint32_t MaxVersion() { return cHalfMask; }
    static constexpr K Create(uint32_t index, uint32_t version) {
        return static_cast<K>(static_cast<Bits>((uint64_t{version} << cHalf) | (index & cHalfMask)));
    }
    static constexpr uint32_t GetIndex(K id) { return static_cast<uint32_t>(id) & cHalfMask; }
    static constexpr uint32_t GetVersion(K id) { return static_cast<uint32_t>(static_cast<Bits>(id) >> cHalf); }
};

namespace Detail {
struct NoIdEncoder {}; // stands in for a missing encoder: the map type can be named, but not used
template<class K> struct IdEncoderOf {
    using Type = NoIdEncoder;
};
template<std::integral K> struct IdEncoderOf<K> {
    using Type = HalvesIdEncoder<K>;
};
template<class K>
    requires requires { typename K::IdEncoder; }
struct IdEncoderOf<K> {
    using Type = typename K::IdEncoder;
};
} // namespace Detail

template<class K> using IdEncoder = typename Detail::IdEncoderOf<K>::Type;

} // namespace Qz::Core::Collections
