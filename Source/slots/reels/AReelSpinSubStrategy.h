#pragma once
// Base class of strategies that act during a reel's spin. The reel starts each routine at the corresponding point of
// the spin and doesn't wait for it to finish.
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
    virtual Routine ContinueSpin(ReelSpinStrategy&) { return Nothing(); } // when the reel has reached full speed
    virtual Routine DoSpinMiddle(ReelSpinStrategy&) { return Nothing(); } // at the start of each step by one symbol
    virtual Routine StopSpin(ReelSpinStrategy&, ReelOutcome) { return Nothing(); }
    virtual Routine DoSpinEnding(ReelSpinStrategy&) { return Nothing(); } // in each frame while the reel overshoots
    virtual Routine DoEndingDelay(ReelSpinStrategy&) { return Nothing(); }
    virtual Routine PlayIntro(ReelSpinStrategy&) { return Nothing(); }
    virtual Routine PlayOutro(ReelSpinStrategy&) { return Nothing(); }

protected:
    static Routine Nothing() { co_await NextFrame(); }
    Handle<ReelSpinStrategy> _spin;
};

} // namespace ZodaDerira2::Strategies
