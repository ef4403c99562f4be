#pragma once
// Lists of the resources that belong to live events.
//
//     "event_resources": ["resources.party_hats"]                  // events may set the amounts of these
//     "event_resources_anim": ["resources.party_hats"]             // the client shows these as event rewards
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
