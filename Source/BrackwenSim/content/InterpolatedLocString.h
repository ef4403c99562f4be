#pragma once
// A text that players read, as content writes it: an expression, so that values can stand in it.
//
//     Ref<InterpolatedLocString> _name;                            // "^Belwick^"
//     Ref<InterpolatedLocStringOf<IShopItemContext>> _title;       // "^Only {Proto.Price}!^"
//     label->SetText(TextOf(_title->Evaluate(context)));
//
// Content reads it like any other field. An empty Ref is no text.
#include "BrackwenSim/Names.h"
#include "QzDeferredSim/content/JsonReaders.h"
#include "QzDeferredSim/content/ProtoIdentifiable.h"
#include "core/localization/LocalizedString.h"
#include "expressions/CompiledExpression.h"
#include "serialization/Markup.h"

namespace Brackwen::Sim::Proto {

bool ReadInterpolatedLocString(const JsonNode& json, const Storage& storage, void* at);

template<class TContext> class InterpolatedLocStringOf : public ProtoIdentifiable {
public:
    using Expression = Express::CompiledExpression<TContext, Ref<LocalizedString>>;

    static void Describe(DescriptionOf<InterpolatedLocStringOf>& type) {
        type.template Base<ProtoIdentifiable>().Mark(Serialization::SerializedType());
        type.template Constructor<>();
        type.Mark(ReadsFromJson{&ReadInterpolatedLocString});
        type.Field("_locExp", &InterpolatedLocStringOf::_locExp).Mark(Serialization::SerializedField());
    }

    Ref<LocalizedString> Evaluate(const TContext* context) const { return _locExp->Evaluate(context); }
    Ref<LocalizedString> Evaluate(const Ref<TContext>& context) const { return _locExp->Evaluate(context); }
    bool TryEvaluate(const Ref<TContext>& context, Ref<LocalizedString>& text) const {
        return _locExp->TryEvaluate(context, text);
    }

private:
    Ref<Expression> _locExp;
};

// One that needs nothing around it.
class InterpolatedLocString : public InterpolatedLocStringOf<Object> {
public:
    static void Describe(DescriptionOf<InterpolatedLocString>& type);

    Ref<LocalizedString> Evaluate() const { return InterpolatedLocStringOf::Evaluate(nullptr); }
    std::string ToString() const override { return TextOf(Evaluate()); }
};

} // namespace Brackwen::Sim::Proto
