#include "slots/controls/elements/SidebarCollectionOverrideComponent.h"

namespace ZodaDerira2 {

QZ_COMPONENT(SidebarCollectionOverrideComponent, Component)

} // namespace ZodaDerira2
