#pragma once
// Removes, in a single call, everything that an object has added to stats and tags. Unlike a WeakToken, the token can
// be saved and loaded with the state.
//
//     _effects->Add(stat->AddToAccumulator(0, FixedPointNumber(5)));
//     _effects->Add(tags, tags->Add("cant_act", owner), owner);
//     _effects->Invoke();
//
// The token doesn't keep objects alive, and skips those that have been destroyed.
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
    // Removes everything that was added to stats and tags, but doesn't clear the token.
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
