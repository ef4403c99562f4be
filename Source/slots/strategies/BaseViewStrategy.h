#pragma once
// A strategy without methods of its own. Sequences use it to wait, change the state or send events.
//
//     "Strategies": {"Start": {"Type": "BaseViewStrategy"}}, … "wait Start InitializationComplete"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class BaseViewStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BaseViewStrategy>& type);
};

} // namespace ZodaDerira2::Strategies
