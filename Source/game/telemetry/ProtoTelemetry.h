#pragma once
// The telemetry settings in the content: which records are dropped, and which details are added to the others.
//
//     "telemetry": {"block_on_server": [{"type": "ScreenInteraction"}], "debug_events": [{"type": "DebugLog"}],
//                   "publisher_details": {"LevelUp": {"*": {"vip": "Sim.Loyalty.VIPLevel", "xp": "null"}}}}
//
// Records are sent to the publisher and to the game's own statistics (TelemetryChain.h).
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "expressions/CompiledExpression.h"
#include "game/MetaSimContext.h"

namespace Brackwen::Sim::Meta {

// The context in which the expressions for details are evaluated.
class TelemetryDecorationContext final : public MetaSimContext {
public:
    using MetaSimContext::MetaSimContext;
    static void Describe(DescriptionOf<TelemetryDecorationContext>& type);

    Value ExistingValue; // the detail's value before the expression replaces it
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

// Selects all records of a type. Records have no subtypes, so blocks and details for a specific subtype have no effect.
class TelemetryBlock final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<TelemetryBlock>& type);

    std::string Type, Subtype{"*"};
    bool IsForAll() const { return Subtype == "*" && !Type.empty(); }
};

// A detail that is added to all records of a type. If the expression returns null, the detail is removed.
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
    Blocks BlockedForQuillmoor; // records that aren't sent to the game's own statistics
    Blocks DebugEvents;         // records that aren't sent to the publisher
    Details PublisherDetails, QuillmoorDetails;
    Array<std::string> AvailableWyEndPoints; // endpoints to which clients send the publisher's records
};

} // namespace Brackwen::Sim::Proto
