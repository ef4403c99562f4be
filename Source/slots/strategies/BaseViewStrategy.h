#pragma once
// For sequences that only wait, change the state or send events: it does what all strategies can, and no more.
//
//     "Strategies": {"Start": {"Type": "BaseViewStrategy"}}, … "wait Start InitializationComplete"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class BaseViewStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BaseViewStrategy>& type);
};

} // namespace ZodaDerira2::Strategies
