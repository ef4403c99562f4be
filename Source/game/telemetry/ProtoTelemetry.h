#pragma once
// The settings of the telemetry in the content: which records are dropped, and which details are added to the others.
//
//     "telemetry": {"block_on_server": [{"type": "ScreenInteraction"}], "debug_events": [{"type": "DebugLog"}],
//                   "publisher_details": {"LevelUp": {"*": {"vip": "Sim.Loyalty.VIPLevel", "xp": "null"}}}}
//
// The publisher gets a copy of each record, and the game's own statistics get the record itself: TelemetryChain.h.
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "expressions/CompiledExpression.h"
#include "game/MetaSimContext.h"

namespace Brackwen::Sim::Meta {

// The context of the expressions.
class TelemetryDecorationContext final : public MetaSimContext {
public:
    using MetaSimContext::MetaSimContext;
    static void Describe(DescriptionOf<TelemetryDecorationContext>& type);

    Value ExistingValue; // the detail's value before the expression replaces it
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

// Records have no subtypes, so a block or a detail for a certain subtype has no effect.
class TelemetryBlock final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<TelemetryBlock>& type);

    std::string Type, Subtype{"*"};
    bool IsForAll() const { return Subtype == "*" && !Type.empty(); }
};

// A detail of all records of a type. If the expression has no result, the detail is removed.
class TelemetryDetail final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<TelemetryDetail>& type);

    std::string Type, Key;
    Ref<Express::CompiledExpression<TelemetryDecorationContext, Value>> Expression;
};

class ProtoTelemetry final : public ProtoObject {
public:
    using Blocks = Array<Ref<TelemetryBlock>>;
    using Details = std::vector<Ref<TelemetryDetail>>; // in the order in which they are written

    static void Describe(DescriptionOf<ProtoTelemetry>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    Blocks BlockedOnServer, BlockedOnClient;
    Blocks AllowForPublisher;   // has no effect
    Blocks BlockedForQuillmoor; // records that the game's own statistics don't get
    Blocks DebugEvents;         // records that the publisher doesn't get
    Details PublisherDetails, QuillmoorDetails;
    Array<std::string> AvailableWyEndPoints; // clients send the publisher's records there
};

} // namespace Brackwen::Sim::Proto
