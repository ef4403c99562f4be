#pragma once
// Takes back, in one call, what an object has added to stats and tags, even after the state was stored and loaded. (A
// WeakToken only works within one session.)
//
//     _effects->Add(stat->AddToAccumulator(0, FixedPointNumber(5)));
//     _effects->Add(tags, tags->Add("cant_act", owner), owner);
//     _effects->Invoke();
//
// It keeps nothing alive, and skips objects that have been destroyed by then.
#include "core/stats/AccumulatedValue.h"
#include "game/tags/TagCollection.h"

namespace Brackwen::Sim {

class SerializableRemovalToken final : public Object {
public:
    static void Describe(DescriptionOf<SerializableRemovalToken>& type);

    void Add(const Ref<AccumulatedQuantity>& quantity) { _quantities.push_back(quantity); }
    void Add(const Ref<TagCollection>& tags, const Ref<Tag>& tag, const Ref<Object>& owner) {
        _tags.push_back({tags, tag, owner});
    }
    // Doesn't clear the lists.
    void Invoke();

    struct TagOwnership {
        WeakRef<TagCollection> tags;
        WeakRef<Tag> tag;
        WeakRef<Object> owner;
        static void Describe(DescriptionOf<TagOwnership>& type);
    };

private:
    std::vector<WeakRef<AccumulatedQuantity>> _quantities;
    std::vector<TagOwnership> _tags;
};

} // namespace Brackwen::Sim
