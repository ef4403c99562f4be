#pragma once
// Takes part in the spin of a reel. Each of these routines starts at its moment, and isn't waited for.
#include "slots/reels/ReelOutcome.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class ReelSpinStrategy;

class AReelSpinSubStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AReelSpinSubStrategy>& type);

    virtual void Init(ReelSpinStrategy& spin) { _spin = &spin; }
    virtual Routine StartSpin(ReelSpinStrategy&) { return Nothing(); }
    virtual Routine DoSpinBeginning(ReelSpinStrategy&) { return Nothing(); }
    virtual Routine ContinueSpin(ReelSpinStrategy&) { return Nothing(); } // it turns freely
    virtual Routine DoSpinMiddle(ReelSpinStrategy&) { return Nothing(); } // each step by a symbol
    virtual Routine StopSpin(ReelSpinStrategy&, ReelOutcome) { return Nothing(); }
    virtual Routine DoSpinEnding(ReelSpinStrategy&) { return Nothing(); } // each frame of its swing
    virtual Routine DoEndingDelay(ReelSpinStrategy&) { return Nothing(); }
    virtual Routine PlayIntro(ReelSpinStrategy&) { return Nothing(); }
    virtual Routine PlayOutro(ReelSpinStrategy&) { return Nothing(); }

protected:
    static Routine Nothing() { co_await NextFrame(); }
    Handle<ReelSpinStrategy> _spin;
};

} // namespace ZodaDerira2::Strategies
