#pragma once
// Finds the best combination of weighted criteria that a sequence of values can meet. Each value counts for only one
// criterion.
//
//     auto matcher = Criteria::CreateMatcher<Card, int32_t>();           // adds the weights; the highest sum wins
//     matcher.Add([](const Card& c) { return c.isGold; }, 10);
//     matcher.Add([](const Card& c) { return c.number == 7; }, 5);
//     BitIndexField best = matcher.GetBestMatch(cards);                  // the indexes of the met criteria
//     bool isComplete = matcher.All(cards);
//
// The best combination is the one with the highest weight. If several have the same weight, the one with the most
// criteria wins, then the one that was found first. Values are processed in order: each extends the combinations found
// so far by one criterion. The extended combinations replace all others, unless the value can't extend any.
#include "core/queries/Cursors.h"
#include "runtime/Exception.h"
#include "runtime/collections/HashSet.h"
#include "toolkit/bits/BitIndexField.h"

#include <vector>

namespace Qz::Core {

template<class T, class Weight> class CriteriaMatcher {
public:
    using BitIndexField = Bitwise::BitIndexField;
    using Combine = std::function<Weight(const Weight& combination, const Weight& criterion)>;
    using Compare = std::function<int32_t(const Weight&, const Weight&)>; // positive if the first weight ranks higher

    CriteriaMatcher(Combine combineWeights, Compare compareWeights, Weight defaultWeight = {})
        : _combineWeights(std::move(combineWeights)), _compareWeights(std::move(compareWeights)),
          _defaultWeight(std::move(defaultWeight)) {}

    void Add(std::function<bool(const T&)> predicate) { Add(std::move(predicate), _defaultWeight); }
    void Add(std::function<bool(const T&)> predicate, Weight weight) {
        if (_criteria.size() == 32) throw InvalidOperationException("A matcher holds at most 32 criteria.");
        _criteria.push_back({std::move(predicate), std::move(weight)});
    }
    void Clear() { _criteria.clear(); }

    template<class S> BitIndexField GetBestMatch(const S& values) {
        return GetBestMatch(values, [](BitIndexField, const Weight&) {});
    }
    // Also passes each of the largest combinations to `returnMatch`, with its weight.
    template<class S, class ReturnMatch> BitIndexField GetBestMatch(const S& values, const ReturnMatch& returnMatch) {
        if (_criteria.empty()) return {};
        _matches.clear();
        _known.Clear();
        Match best;
        for (auto cursor = CursorOver(values); cursor.Next();) {
            _extended.clear();
            for (size_t i = 0; i < _criteria.size(); ++i)
                if (_criteria[i].predicate(cursor.Current())) ExtendMatches(static_cast<int32_t>(i), best);
            if (!_extended.empty()) std::swap(_matches, _extended);
        }
        for (const Match& match : _matches) returnMatch(match.indexes, match.weight);
        _matches.clear();
        _extended.clear();
        return best.indexes;
    }

    // Whether the values can meet every criterion at the same time.
    template<class S> bool All(const S& values) {
        return GetBestMatch(values).Count() == static_cast<int32_t>(_criteria.size());
    }

private:
    struct Criterion {
        std::function<bool(const T&)> predicate;
        Weight weight;
    };
    struct Match {
        BitIndexField indexes;
        Weight weight{};
    };

    void ExtendMatches(int32_t index, Match& best) {
        const Weight& weight = _criteria[static_cast<size_t>(index)].weight;
        if (_matches.empty()) AddMatch({BitIndexField().Set(index), weight}, best);
        for (const Match& match : _matches)
            if (const BitIndexField indexes = match.indexes.Set(index); !_known.Contains(indexes))
                AddMatch({indexes, _combineWeights(match.weight, weight)}, best);
    }
    void AddMatch(Match match, Match& best) {
        _known.Add(match.indexes);
        if (IsBetter(match, best)) best = match;
        _extended.push_back(std::move(match));
    }
    bool IsBetter(const Match& next, const Match& current) const {
        if (current.indexes == BitIndexField()) return true;
        const int32_t order = _compareWeights(next.weight, current.weight);
        return order > 0 || (order == 0 && next.indexes.Count() > current.indexes.Count());
    }

    Combine _combineWeights;
    Compare _compareWeights;
    Weight _defaultWeight;
    std::vector<Criterion> _criteria;

    // The state of a search. It is a member only so that searches reuse its memory.
    std::vector<Match> _matches, _extended;
    HashSet<BitIndexField> _known;
};

namespace Criteria {

// Creates a matcher without weights.
template<class T> CriteriaMatcher<T, int32_t> CreateMatcher() {
    const auto none = [](int32_t, int32_t) { return 0; };
    return {none, none};
}
template<class T, class Weight> CriteriaMatcher<T, Weight> CreateMatcher() {
    return {[](const Weight& a, const Weight& b) { return static_cast<Weight>(a + b); },
            [](const Weight& a, const Weight& b) { return (b < a) - (a < b); }};
}

} // namespace Criteria

} // namespace Qz::Core
