#pragma once
// Implemented by collections that create their entries themselves, for example because the entries have different
// classes.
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
    // Returns the class of the entry at this path.
    virtual const Type& GetEntryType(const ProtoIDGen& protoPath) const = 0;
    // Creates an entry from its JSON. On failure, either records an error and returns null, or throws. The compiler
    // records exceptions as errors.
    virtual Ref<ProtoIdentifiable> TryMakeEntry(const ProtoIDGen& protoPath, const JsonNode& json) = 0;
};

} // namespace Brackwen::Sim::Proto
