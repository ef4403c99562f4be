#include "game/telemetry/ProtoTelemetry.h"

#include "content/ProtoDescription.h"
#include "game/MetaSimulation.h"
#include "runtime/text/Parse.h"
#include "simulation/telemetry/TelemetryType.h"

#include <algorithm>

namespace Brackwen::Sim::Meta {

void TelemetryDecorationContext::Describe(DescriptionOf<TelemetryDecorationContext>& type) {
    type.Base<MetaSimContext>();
    type.Field("ExistingValue", &TelemetryDecorationContext::ExistingValue);
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

QZ_CONTENT_PART(TelemetryBlock, QZ_KEY(Type, "type"), QZ_KEY(Subtype, "subtype"))

void TelemetryDetail::Describe(DescriptionOf<TelemetryDetail>& type) {
    using Self = TelemetryDetail;
    ProtoDescription b(type);
    QZ_EACH(QZ_SERIALIZED_FIELD, Type, Key, Expression)
}

void ProtoTelemetry::Describe(DescriptionOf<ProtoTelemetry>& type) {
    using Self = ProtoTelemetry;
    ProtoDescription b(type);
    b.Instance("telemetry");
    QZ_KEY(BlockedOnServer, "block_on_server");
    QZ_KEY(BlockedOnClient, "block_on_client");
    QZ_KEY(AllowForPublisher, "allow_for_publisher");
    QZ_KEY(BlockedForQuillmoor, "block_for_quillmoor");
    QZ_KEY(DebugEvents, "debug_events");
    QZ_KEY(AvailableWyEndPoints, "endpoint_names");
    QZ_EACH(QZ_SERIALIZED_FIELD, PublisherDetails, QuillmoorDetails)
}

// Details are nested by type, subtype and key. As with blocks, only details for all subtypes ("*") have an effect. The
// others are only read so that their errors are reported.
static void ReadDetails(const JsonNode& json, ProtoTelemetry::Details& details) {
    for (const auto& [type, subtypes] : json.ChildNodes())
        for (const auto& [subtype, expressions] : subtypes.ChildNodes())
            for (const auto& [key, expression] : expressions.ChildNodes()) {
                const auto detail = New<TelemetryDetail>();
                detail->Type = type;
                detail->Key = key;
                if (expression.GetValue(detail->Expression) && subtype == "*") details.push_back(detail);
            }
}

void ProtoTelemetry::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    ReadDetails(json.GetChild("publisher_details"), PublisherDetails);
    ReadDetails(json.GetChild("quillmoor_details"), QuillmoorDetails);
}

void ProtoTelemetry::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    const auto check = [&](const std::string& name, const char* where) {
        const auto types = TypeOf<TelemetryType>().Enumerators();
        const bool isNumber = TryParse<int32_t>(name).has_value(); // numbers are accepted, but match no record
        if (!isNumber && std::ranges::find(types, name, &Enumerator::name) == types.end())
            services.RecordError(Format("Found non-existent TelemetryEvent {0} in {1}", name, where));
    };
    for (const Ref<TelemetryDetail>& detail : PublisherDetails) check(detail->Type, "publisher_details");
    for (const Ref<TelemetryDetail>& detail : QuillmoorDetails) check(detail->Type, "quillmoor_details");
    const std::pair<const char*, const Blocks*> lists[] = {{"block_on_server", &BlockedOnServer},
                                                           {"block_on_client", &BlockedOnClient},
                                                           {"allow_for_publisher", &AllowForPublisher},
                                                           {"block_for_quillmoor", &BlockedForQuillmoor},
                                                           {"debug_events", &DebugEvents}};
    for (const auto& [where, blocks] : lists)
        for (const Ref<TelemetryBlock>& block : *blocks)
            if (block && !block->Type.empty()) check(block->Type, where);
}

} // namespace Brackwen::Sim::Proto
