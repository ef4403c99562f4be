#include "expressions/members/InspectionTable.h"

#include "runtime/text/Format.h"
#include "serialization/Markup.h"

namespace Qz::Express {

using namespace Serialization;

QZ_SERIALIZED_RECORD(InspectorEntry, _memberType, _memberName)

void InspectionTable::Describe(DescriptionOf<InspectionTable>& type) {
    type.Mark(SerializedType());
    type.Constructor<>();
    type.Field("_typeID", &InspectionTable::_typeID).Mark(SerializedField());
    type.Field("_inspectors", &InspectionTable::_inspectors).Mark(SerializedField());
}

const std::string& InspectionTable::NameAt(int32_t index) const {
    if (index < 0 || index >= Count())
        throw InvalidOperationException(Format("An expression names member {0} of a table of {1}.", index, Count()));
    const InspectorEntry& entry = _inspectors[static_cast<size_t>(index)];
    if (entry._memberType != InspectorEntry::cField && entry._memberType != InspectorEntry::cProperty)
        throw InvalidOperationException("invalid member type for deserialized InspectorEntry");
    return entry._memberName;
}

int32_t InspectionTable::GetOrAddIndex(const std::string& memberName, const FoundMember& member) {
    for (int32_t i = 0; i < Count(); ++i)
        if (_inspectors[static_cast<size_t>(i)]._memberName == memberName) return i;
    _inspectors.push_back({member.field ? InspectorEntry::cField : InspectorEntry::cProperty, memberName});
    return Count() - 1;
}

} // namespace Qz::Express
