#include "BrackwenSim/content/ProtoRequirement.h"

#include "QzDeferredSim/commands/FailureHandlers.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

void Describe(DescriptionOf<AnyProtoRequirement::OpType>& type) {
    type.Inside<AnyProtoRequirement>();
    type.Enumerator("None", AnyProtoRequirement::OpType::None);
    type.Enumerator("And", AnyProtoRequirement::OpType::And);
    type.Enumerator("Or", AnyProtoRequirement::OpType::Or);
}

void AnyProtoRequirement::Describe(DescriptionOf<AnyProtoRequirement>& type) {
    ProtoDescription b(type);
    b.Ignored();
    KEY(_logMessage, "log");
    KEY(_logLevel, "log_level");
    KEY(_op, "op");
    KEY(_uiAction, "ui_action");
}

IRequirementFailureHandler& AnyProtoRequirement::Nobody() { return *NullRequirementFailureHandler::Singleton(); }

void AnyProtoRequirement::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    if (_logLevel == Utils::LoggingLevel::None) _logLevel = Utils::LoggingLevel::Error;
    for (std::string_view key : {"user_error", "user_message", "user_message_description"}) {
        if (!_logMessage.empty()) break;
        const std::string* text = json.Value()[key].TryAs<std::string>();
        if (text && !text->empty()) _logMessage = Format("'{0}' - {1}", key, *text);
    }
}

void AnyProtoRequirement::CheckShape(IValidationServices& services, bool hasExpression, bool hasReference,
                                     bool hasRequirements) const {
    const bool isJoined = _op != OpType::None;
    if (hasExpression && isJoined) services.RecordError("Requirement can't have both an 'exp' and specify an 'op'");
    if (hasReference && isJoined) services.RecordError("Requirement can't have both an 'ref' and specify an 'op'");
    if (hasReference && hasExpression) services.RecordError("Requirement can't have both an 'ref' and an 'exp'");
    if (!isJoined && !hasExpression && !hasReference)
        services.RecordError("Requirement must specify either an 'exp', 'ref', or an 'op'");
    if (isJoined && !hasRequirements)
        services.RecordError(Format("Requirement specifies op '{0}', but lists no 'reqs'", _op));
}

} // namespace Brackwen::Sim::Proto
