#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

void AViewStrategy::Describe(DescriptionOf<AViewStrategy>& type) { type.Base<Component>(); }

} // namespace ZodaDerira2
