#pragma once
// Evaluates segmentation trees (SegmentationManager.h) to find a player's current offers.
//
//     for (const Ref<ProtoSegmentationOffer>& offer : SegmentationWalk(sim).Evaluate(trees)) …
#include "game/segmentation/ProtoSegmentation.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Sim::Meta {

class SegmentationWalk {
public:
    using Offers = std::vector<Ref<ProtoSegmentationOffer>>;

    explicit SegmentationWalk(const Ref<MetaSimulation>& sim) : _sim(*sim), _context(New<MetaSimContext>(sim)) {}

    Offers Evaluate(const JsonValue& trees) const; // in the order of the trees

    // Parses a duration such as "1d,2h,30m". If a unit is repeated, only its first occurrence counts.
    static TimeSpan ParseTimeSpan(std::string_view text);

private:
    using Tactics = std::vector<JsonValue>;

    void CollectTactics(const JsonValue& node, Tactics& tactics) const;               // `node`: a tree or a bucket
    Value ValueOf(const JsonValue& field, const ProtoSegmentationField& proto) const; // the value that picks the bucket
    bool AppliesNow(const JsonValue& tactic, const ProtoSegmentationTactic& proto) const;
    void AddOffers(const JsonValue& tactic, Offers& offers) const;
    template<class T> Ref<T> Find(const char* kind, const std::string& name) const;

    const MetaSimulation& _sim;
    Ref<MetaSimContext> _context;
};

} // namespace Brackwen::Sim::Meta
