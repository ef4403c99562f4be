#pragma once
// A category whose entries are made by the collection itself, not by one class for all.
//
//     void ProtoSimCommandCollection::Describe(…) { …; b.CustomCollection("meta_sim_commands"); }
#include "content/JsonNode.h"
#include "content/Names.h"
#include "content/ProtoIdentifiable.h"
#include "content/compiler/ProtoIDGen.h"

namespace Brackwen::Sim::Proto {

class ICustomProtoCollection {
public:
    virtual ~ICustomProtoCollection() = default;
    // The class that the entry at this path has.
    virtual const Type& GetEntryType(const ProtoIDGen& protoPath) const = 0;
    // Empty if the value is no such entry.
    virtual Ref<ProtoIdentifiable> TryMakeEntry(const ProtoIDGen& protoPath, const JsonNode& json) = 0;
};

} // namespace Brackwen::Sim::Proto
