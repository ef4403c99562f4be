#pragma once
// A stat that follows a curve: for example, it turns strength, after modifiers, into a chance to hit.
//
//     FRatingStat chance(FixedPointNumber(5), {.CurveValue = …, .ClampValue = …}, &ChanceOf, 0, 100, strength, cOps);
//     chance.Current();                    // 5 plus the result of ChanceOf for the modified strength
//     chance.GetValueFromRating(rating);   // for another strength, without the 5
#include "core/stats/ModifiedStat.h"

#include <functional>

namespace Qz::Core::Math {

class FRatingStat final : public FModifiedStat {
public:
    struct RatingCurve {
        FixedPointNumber CurveValue, ClampValue;
    };
    using RatingFunc = std::function<FixedPointNumber(const RatingCurve& curve, FixedPointNumber rating)>;

    // If `ratingFunc` is empty, the stat is its modified value, without a curve.
    FRatingStat(FixedPointNumber baseRatingValue, RatingCurve ratingCurve, RatingFunc ratingFunc, FixedPointNumber min,
                FixedPointNumber max, FixedPointNumber baseValue, std::span<const EAccumulatorOp> ops)
        : FModifiedStat(min, max, baseValue, ops), _baseRatingValue(baseRatingValue), _ratingCurve(ratingCurve),
          _ratingFunc(std::move(ratingFunc)) {
        RememberCurrent();
    }

    FixedPointNumber Current() const override {
        const FixedPointNumber rating = FModifiedStat::Current();
        return _ratingFunc ? _baseRatingValue + GetValueFromRating(rating) : rating;
    }
    FixedPointNumber GetValueFromRating(FixedPointNumber rating) const {
        return _ratingFunc ? _ratingFunc(_ratingCurve, rating) : FixedPointNumber();
    }

private:
    FixedPointNumber _baseRatingValue;
    RatingCurve _ratingCurve;
    RatingFunc _ratingFunc;
};

} // namespace Qz::Core::Math
