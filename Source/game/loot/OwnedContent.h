#pragma once
// Holds content that applies until its owner removes it, such as the loot tables and roundels that active events add to
// bingo rooms.
//
//     sim->EventLootTables.Add(event, doubleXP);            // done by an effect when the event starts
//     sim->EventLootTables.Remove(event);                   // removes everything that the event added
//     for (const auto& table : sim->EventLootTables.For(context)) …
//
// TProto must have the members PriorityOrder and Requirements. Requirements may be null.
#include "content/IProtoResolver.h"
#include "runtime/collections/Dictionary.h"
#include "simulation/SimObject.h"

#include <algorithm>

namespace Brackwen::Sim {

template<class TProto> class OwnedContent {
public:
    static void Describe(DescriptionOf<OwnedContent>& type) {
        type.Mark(Serialization::SerializedType());
        type.Field("_byOwner", &OwnedContent::_byOwner).Mark(Serialization::SerializedField());
    }

    void Add(const Ref<SimObject>& owner, const ProtoRef<TProto>& proto) { _byOwner[owner].push_back(proto); }
    void Remove(const Ref<SimObject>& owner) { _byOwner.Remove(owner); }

    // Returns the content that applies to the context, in ascending PriorityOrder. The user interface calls this
    // function, too, so it must not modify anything.
    template<class TContext> std::vector<ProtoRef<TProto>> For(const Ref<TContext>& context) const {
        std::vector<ProtoRef<TProto>> found;
        for (const auto& [owner, protos] : _byOwner)
            for (const ProtoRef<TProto>& each : protos) {
                const ProtoRef<TProto> proto = TryResolve(context->Sim(), each);
                if (proto && (!proto->Requirements || proto->Requirements->CheckRequirements(context)))
                    found.push_back(proto);
            }
        std::ranges::stable_sort(found, {}, [](const ProtoRef<TProto>& proto) { return proto->PriorityOrder; });
        return found;
    }

private:
    Dictionary<Ref<SimObject>, std::vector<ProtoRef<TProto>>> _byOwner;
};

} // namespace Brackwen::Sim
