#pragma once
// The members of one type that the expressions in the content name. Each member has a number, which never changes,
// because stored expressions refer to members only by these numbers.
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
    // Throws if no member has that number.
    const std::string& NameAt(int32_t index) const;
    int32_t IndexOf(const std::string& memberName, const FoundMember& member); // added if it is new

private:
    int32_t _typeID = 0;
    Array<InspectorEntry> _inspectors;
};

} // namespace Qz::Express
