#pragma once
// Identifies a stored document, or a child inside a document.
//
//     PersistenceID shop("shop");                                   // a document
//     shop.MakeChild(3), shop.MakeChild("offers")                   // its children
//
// Two ids are equal if their numbers are equal. The number is computed from the name. The name itself is kept only for
// readability. Children can't be nested: calling MakeChild(3) on a child returns the same id as calling it on the
// document.
#include "runtime/types/Equality.h"

#include <compare>

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::DeferredSim {

class PersistenceID {
public:
    enum class Flags : uint32_t { Root, ChildIndex, ChildNamed };
    static constexpr int32_t cNameShift = 32;
    static constexpr int32_t cFlagsShift = 30;
    static constexpr uint32_t cFlagsMask = 0xC0000000;
    static constexpr uint32_t cChildMask = 0x3FFFFFFF;

    PersistenceID() = default;
    explicit PersistenceID(std::string name);
    PersistenceID(uint64_t id, std::string name) : _id(id), _name(std::move(name)) {}
    static void Describe(DescriptionOf<PersistenceID>& type);

    PersistenceID MakeChild(int32_t index) const;
    PersistenceID MakeChild(std::string_view childName) const;

    uint64_t ID() const noexcept { return _id; }
    const std::string& Name() const noexcept { return _name; }
    bool IsRootID() const noexcept { return GetFlags(_id) == Flags::Root; }

    static constexpr uint64_t MakeFullID(uint32_t namePart, Flags flags = Flags::Root, uint32_t childPart = 0) {
        return uint64_t{namePart} << cNameShift | static_cast<uint64_t>(flags) << cFlagsShift |
               (childPart & cChildMask);
    }
    static constexpr uint32_t GetNamePart(uint64_t id) { return static_cast<uint32_t>(id >> cNameShift); }
    static constexpr Flags GetFlags(uint64_t id) { return static_cast<Flags>((id & cFlagsMask) >> cFlagsShift); }
    static constexpr uint32_t GetChildPart(uint64_t id) { return static_cast<uint32_t>(id) & cChildMask; }

    friend bool operator==(const PersistenceID& a, const PersistenceID& b) noexcept { return a._id == b._id; }
    friend auto operator<=>(const PersistenceID& a, const PersistenceID& b) noexcept { return a._id <=> b._id; }
    int32_t GetHashCode() const noexcept { return HashOf(_id); }
    std::string ToString() const;

private:
    uint64_t _id = 0; // from the highest bit: 32 bits for the name, 2 for the kind, 30 for the child
    std::string _name;
};

} // namespace Qz::DeferredSim
