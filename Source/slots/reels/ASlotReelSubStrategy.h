#pragma once
// Base class of strategies that run after a reel has started to spin and after it has stopped. The reel waits for them
// to finish.
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotReelStrategy;

class ASlotReelSubStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ASlotReelSubStrategy>& type);
    virtual void Init(SlotReelStrategy& reel) { SlotReelStgy = &reel; }
    virtual Routine OnReelStart() = 0;
    virtual Routine OnReelStop() = 0;

    Handle<SlotReelStrategy> SlotReelStgy;
};

} // namespace ZodaDerira2::Strategies
