#pragma once
// The category "strings" contains the game's texts that don't belong to any other content, by key. HardCodedStrings.h
// lists the texts that code uses.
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
