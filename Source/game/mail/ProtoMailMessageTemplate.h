#pragma once
// A template for mail: its appearance, how long it is kept, and its attachments.
//
//     "system_mail": {"welcome": {"expires_in": "7d", "messages": {"title": "^Hi {Sim.Player.Name}!^"},
//                                 "brief_prefab": "'Mail/Row'", "detailed_prefab": "'Mail/Full'",
//                                 "attached_loot": {…}}}
//
// Mail from outside the game contains JSON data. "proto" in this data names the template, and the template's
// expressions can access the data:
//
//     "external_mail": {"default": {"messages": {"title": "^{Json.AsString(RawJSON, 'title')}^"}, …}}
#include "content/compiler/InterpolatedLocString.h"
#include "game/SimContext.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim::Mail {

// The context of the expressions in external mail.
class ExternalMailContext final : public Object {
public:
    explicit ExternalMailContext(JsonObject data = {}) : RawJSON(std::move(data)) {}
    static void Describe(DescriptionOf<ExternalMailContext>& type);

    const JsonObject RawJSON; // the data sent with the message
};

} // namespace Brackwen::Sim::Mail

namespace Brackwen::Sim::Proto {

// Base class of all mail templates, regardless of the context that their expressions need.
class AnyProtoMailMessageTemplate : public ProtoObject {
public:
    template<class T> using Expression = Ref<Express::AnyCompiledExpression<T>>;

    static void Describe(DescriptionOf<AnyProtoMailMessageTemplate>& type);

    Expression<TimeSpan> ExpiresInExp;
    Dictionary<std::string, Ref<AnyInterpolatedLocString>> MessageMap;
    Dictionary<std::string, Expression<std::string>> ImageExpMap;
    Expression<std::string> BriefViewTemplateExp, DetailedViewTemplateExp;
    Ref<LootTable<IRandomContext>> AttachedLoot; // may be null
};

template<class TContext> class ProtoMailMessageTemplate : public AnyProtoMailMessageTemplate {
public:
    static void Describe(DescriptionOf<ProtoMailMessageTemplate>& type) {
        DescribeFor(type, TypeOf<TContext>(), TypeOf<AnyProtoMailMessageTemplate>(),
                    &NewObject<ProtoMailMessageTemplate>);
    }
};

class ProtoSystemMailTemplate final : public ProtoMailMessageTemplate<ISimContext<MetaSimulation>> {
public:
    static void Describe(DescriptionOf<ProtoSystemMailTemplate>& type);
};

class ProtoExternalMailTemplate final : public ProtoMailMessageTemplate<Mail::ExternalMailContext> {
public:
    static void Describe(DescriptionOf<ProtoExternalMailTemplate>& type);
};

} // namespace Brackwen::Sim::Proto
