#pragma once
// The resources that belong to live events.
//
//     "event_resources": ["resources.party_hats"]                  // whose amounts events may set
//     "event_resources_anim": ["resources.party_hats"]             // which the client shows as rewards of events
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Proto {

class ProtoResource;

class ProtoEventResourceList : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoEventResourceList>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    bool IsEventResource(const ProtoRef<ProtoResource>& resource) const {
        return resource.HasValue() && _resources.Contains(resource);
    }

private:
    HashSet<ProtoRef<ProtoResource>> _resources;
};

class ProtoEventResourceAnimList final : public ProtoEventResourceList {
public:
    static void Describe(DescriptionOf<ProtoEventResourceAnimList>& type);
};

} // namespace Brackwen::Sim::Proto
