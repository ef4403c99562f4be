#pragma once
// A collection that makes the entries of its category itself, because they aren't all of one class.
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
    // The class of the entry at this path.
    virtual const Type& GetEntryType(const ProtoIDGen& protoPath) const = 0;
    // Returns null if it has recorded why no entry can be made from the value. The compiler records exceptions itself.
    virtual Ref<ProtoIdentifiable> TryMakeEntry(const ProtoIDGen& protoPath, const JsonNode& json) = 0;
};

} // namespace Brackwen::Sim::Proto
