#pragma once
// The category "strings" has the texts of the game that belong to no other content, one under each key.
// HardCodedStrings.h names those that code uses.
#include "content/ProtoCollection.h"
#include "content/compiler/ICustomProtoCollection.h"
#include "content/compiler/InterpolatedLocString.h"

namespace Brackwen::Sim::Proto {

class ProtoLocStringCollection : public ProtoCollection<InterpolatedLocString>, public ICustomProtoCollection {
public:
    static void Describe(DescriptionOf<ProtoLocStringCollection>& type);

    const Type& GetEntryType(const ProtoIDGen&) const override { return TypeOf<InterpolatedLocString>(); }
    Ref<ProtoIdentifiable> TryMakeEntry(const ProtoIDGen& protoPath, const JsonNode& json) override;
};

} // namespace Brackwen::Sim::Proto
