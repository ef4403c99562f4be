#include "slots/strategies/BaseViewStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(BaseViewStrategy, AViewStrategy, (), ())

} // namespace ZodaDerira2::Strategies
