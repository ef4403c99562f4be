#include "game/resources/ProtoLineItems.h"

#include "content/FollowingReference.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

template<class Target> void ProtoLineItem<Target>::Describe(DescriptionOf<ProtoLineItem>& type) {
    ProtoDescription b(type);
    b.Ignored();
    QZ_KEY(IncludeIf, "include_if");
    QZ_KEY(What, LineItemForm<Target>::cKey);
    QZ_KEY(Amount, "amount");
    QZ_KEY(Other, "ref");
}

template<class Target> void ProtoLineItems<Target>::Describe(DescriptionOf<ProtoLineItems>& type) {
    type.template Base<ProtoIdentifiable>().template Implements<IProtoArrayOfObjectsParsed>();
    type.template Implements<IProtoValidated>().template Implements<IAmountSource<Target>>();
    type.Mark(Serialization::SerializedType());
    type.Field("_items", &ProtoLineItems::_items).Mark(Serialization::SerializedField());
}

template<class Target>
void ProtoLineItems<Target>::AddAmounts(const Express::Context& context, Amounts& amounts) const {
    for (const auto& item : _items) {
        if (item->Other) {
            const FollowingReference following(*this, context.Self());
            if (const auto other = item->Other->Evaluate(context)) other->AddAmounts(context, amounts);
        } else if (!item->IncludeIf || item->IncludeIf->Evaluate(context)) {
            const Ref<Target> target = item->What->Evaluate(context);
            if (target) amounts.push_back({target, item->Amount->Evaluate(context)});
        }
    }
}

template<class Target>
void ProtoLineItems<Target>::InitFromJsonNode(ProtoParsingServices&, const std::vector<JsonNode>& nodes) {
    _items.resize(nodes.size());
    for (size_t i = 0; i < nodes.size(); ++i)
        if (!nodes[i].GetValue(_items[i])) _items[i] = New<ProtoLineItem<Target>>();
}

template<class Target> void ProtoLineItems<Target>::Validate(IValidationServices& services) {
    using Form = LineItemForm<Target>;
    for (const auto& item : _items) {
        if (item->Other && (item->What || item->Amount))
            services.RecordError(Format(
                "{0} line items that define a 'ref' {1} expression can't include a '{2}' or 'amount' expression.",
                Form::cName, Form::cRef, Form::cKey));
        if (item->Other) continue;
        if (!item->What)
            services.RecordError(Format("{0} line item must define an '{1}' expression", Form::cName, Form::cKey));
        if (!item->Amount)
            services.RecordError(Format("{0} line item must define an 'amount' expression", Form::cName));
    }
}

template class ProtoLineItems<ISpendable>;
template class ProtoLineItems<ICreditable>;
template void ProtoLineItem<Param<0>>::Describe(DescriptionOf<ProtoLineItem>&);
template void ProtoLineItems<Param<0>>::Describe(DescriptionOf<ProtoLineItems>&);

} // namespace Brackwen::Sim::Proto
