#include "core/utilities/ISpendable.h"

#include "runtime/types/Describe.h"

namespace Qz::Core {

void ISpendable::Describe(DescriptionOf<ISpendable>& type) {
    type.Method("GetName", &ISpendable::GetName);
    type.Method("GetProtoId", &ISpendable::GetProtoId);
    type.Method("GetAmount", &ISpendable::GetAmount);
    type.Method("CanSpend", &ISpendable::CanSpend, {"amount"});
    type.Method("Spend", &ISpendable::Spend, {"amount"});
}

void ICreditable::Describe(DescriptionOf<ICreditable>& type) {
    type.Method("GetName", &ICreditable::GetName);
    type.Method("Credit", &ICreditable::Credit, {"amount"});
}

} // namespace Qz::Core
