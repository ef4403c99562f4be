#pragma once
// The members of a type that expressions in the content refer to. The index of a member never changes, because stored
// expressions refer to members only by index.
#include "expressions/members/MemberLookup.h"
#include "runtime/objects/Ref.h"
#include "runtime/types/Array.h"

namespace Qz::Express {

struct InspectorEntry {
    enum : uint8_t { cField = 4, cProperty = 16 };

    uint8_t _memberType = cProperty;
    std::string _memberName;

    static void Describe(DescriptionOf<InspectorEntry>& type);
};

class InspectionTable : public Object {
public:
    InspectionTable() = default;
    explicit InspectionTable(int32_t typeId) : _typeID(typeId) {}
    static void Describe(DescriptionOf<InspectionTable>& type);

    int32_t Count() const noexcept { return static_cast<int32_t>(_inspectors.size()); }
    // Throws if there is no member with this index.
    const std::string& NameAt(int32_t index) const;
    int32_t GetOrAddIndex(const std::string& memberName, const FoundMember& member); // adds the member if it is new

private:
    int32_t _typeID = 0;
    Array<InspectorEntry> _inspectors;
};

} // namespace Qz::Express
