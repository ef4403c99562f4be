#pragma once
// A text in the content that is shown to players. The text is an expression, so it can contain values.
//
//     Ref<InterpolatedLocString> _name;                            // "^Belwick^"
//     Ref<InterpolatedLocStringOf<IShopItemContext>> _title;       // "^Only {Proto.Price}!^"
//     label->_text = TextOf(_title->Evaluate(context));
//
// An InterpolatedLocString is read from JSON like any other field. A null Ref means no text.
#include "content/Names.h"
#include "content/ProtoDescription.h"
#include "core/localization/LocalizedString.h"
#include "expressions/CompiledExpression.h"

namespace Brackwen::Sim::Proto {

// A text that is evaluated for the same type as the other expressions in the enclosing content.
class AnyInterpolatedLocString : public ProtoIdentifiable {
public:
    static void Describe(DescriptionOf<AnyInterpolatedLocString>& type);

    Ref<LocalizedString> Evaluate(const Express::Context& context) const { return _locExp->Evaluate(context); }
    bool TryEvaluate(const Express::Context& context, Ref<LocalizedString>& text) const {
        return _locExp->TryEvaluate(context, text);
    }

private:
    static bool ReadFromText(const JsonNode& json, const Storage& storage, void* at);

    Ref<Express::AnyCompiledExpression<Ref<LocalizedString>>> _locExp;
};

template<class TContext> class InterpolatedLocStringOf : public AnyInterpolatedLocString {
public:
    using Context = Express::ContextOf<TContext>;

    static void Describe(DescriptionOf<InterpolatedLocStringOf>& type) {
        DescribeFor(type, TypeOf<TContext>(), TypeOf<AnyInterpolatedLocString>(), &NewObject<InterpolatedLocStringOf>);
    }

    Ref<LocalizedString> Evaluate(const Context& context) const { return AnyInterpolatedLocString::Evaluate(context); }
    bool TryEvaluate(const Context& context, Ref<LocalizedString>& text) const {
        return AnyInterpolatedLocString::TryEvaluate(context, text);
    }
};

// A text that is evaluated without a context.
class InterpolatedLocString : public InterpolatedLocStringOf<Object> {
public:
    static void Describe(DescriptionOf<InterpolatedLocString>& type);

    Ref<LocalizedString> Evaluate() const; // throws CircularReferenceException if the text contains itself
    std::string ToString() const override { return TextOf(Evaluate()); }
};

// Returns the text with this id, or an empty string if there is none.
std::string TextIn(IProtoResolver& content, int32_t id);

} // namespace Brackwen::Sim::Proto
