#include "screens/binding/binders/IdBinders.h"

#include "engine/ui/DescribeComponent.h"
#include "screens/binding/binders/ComponentField.h"

namespace Brackwen::Client {

void PrefixedIdBinder::Describe(DescriptionOf<PrefixedIdBinder>& type) {
    type.Base<SmartBinder<PrimitiveModel>>();
    type.Field("PrefixID", &PrefixedIdBinder::PrefixID);
}
QZ_COMPONENT(IDBinder, PrefixedIdBinder)
QZ_COMPONENT(TapTipTargetIdBinder, PrefixedIdBinder)
QZ_COMPONENT(LootVomitTargetIdBinder, PrefixedIdBinder)
QZ_COMPONENT(FlyoffSourceIdBinder, PrefixedIdBinder)

void PrefixedIdBinder::WriteIdTo(std::string_view component, std::string_view field) const {
    SetField(Owner(), component, field, Id());
}

void IDBinder::Apply() {
    if (auto* named = Owner().Get<IBindableID>()) named->SetBindableID(Id());
}

} // namespace Brackwen::Client
