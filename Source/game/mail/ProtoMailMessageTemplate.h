#pragma once
// How a mail in the player's mailbox looks, how long it stays, and what comes with it.
//
//     "system_mail": {"welcome": {"expires_in": "7d", "messages": {"title": "^Hi {Sim.Player.Name}!^"},
//                                 "brief_prefab": "'Mail/Row'", "detailed_prefab": "'Mail/Full'",
//                                 "attached_loot": {…}}}
#include "content/compiler/InterpolatedLocString.h"
#include "game/SimContext.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim::Proto {

// For whatever context surrounds it.
class AnyProtoMailMessageTemplate : public ProtoObject {
public:
    template<class T> using Expression = Ref<Express::AnyCompiledExpression<T>>;

    static void Describe(DescriptionOf<AnyProtoMailMessageTemplate>& type);

    Expression<TimeSpan> ExpiresInExp;
    Dictionary<std::string, Ref<AnyInterpolatedLocString>> MessageMap;
    Dictionary<std::string, Expression<std::string>> ImageExpMap;
    Expression<std::string> BriefViewTemplateExp, DetailedViewTemplateExp;
    Ref<LootTable<IRandomContext>> AttachedLoot; // may be missing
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

} // namespace Brackwen::Sim::Proto
