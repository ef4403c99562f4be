#pragma once
// A stat that is computed from a modified rating by a curve, such as a chance to hit that depends on strength.
//
//     FRatingStat chance(FixedPointNumber(5), {.CurveValue = …, .ClampValue = …}, &ChanceOf, 0, 100, strength, cOps);
//     chance.Current();                    // 5 plus the result of ChanceOf for the modified strength
//     chance.GetValueFromRating(rating);   // the result of ChanceOf for another strength
#include "core/stats/ModifiedStat.h"

#include <functional>

namespace Qz::Core::Math {

class FRatingStat final : public FModifiedStat {
public:
    struct RatingCurve {
        FixedPointNumber CurveValue, ClampValue;
    };
    using RatingFunc = std::function<FixedPointNumber(const RatingCurve& curve, FixedPointNumber rating)>;

    // If `ratingFunc` is empty, the stat is the modified rating itself.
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
