#include "BrackwenSim/DCC/DCCSyncCmd.h"

#include "serialization/Markup.h"

namespace DCC::Shared {

void DCCSyncCmd::Describe(DescriptionOf<DCCSyncCmd>& type) {
    using Self = DCCSyncCmd;
    type.Implements<ISimCommand>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, VersionHash, SegmentedInfo)
}

QZ_RECORD(DCCUpdateLocalEvent, VersionHash)

} // namespace DCC::Shared
