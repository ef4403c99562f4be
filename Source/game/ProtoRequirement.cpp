#include "game/ProtoRequirement.h"

#include "content/FollowingReference.h"
#include "content/ProtoParsingServices.h"
#include "core/logging/QzLogger.h"
#include "runtime/text/Format.h"
#include "simulation/commands/FailureHandlers.h"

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
    QZ_KEY(_logMessage, "log");
    QZ_KEY(_logLevel, "log_level");
    QZ_KEY(_op, "op");
    QZ_KEY(_uiAction, "ui_action");
    QZ_KEY(_exp, "exp");
    QZ_KEY(_refExp, "ref");
    QZ_KEY(_userMessage, "user_message");
    QZ_KEY(_userMessage_Description, "user_message_description");
    QZ_KEY(_userMessage_TapTip, "user_message_taptip");
    QZ_KEY(_userError, "user_error");
    QZ_KEY(_userErrorTitle, "user_error_title");
    QZ_KEY(_subRequirements, "reqs").Validated();
}

IRequirementFailureHandler& AnyProtoRequirement::NullHandler() { return *NullRequirementFailureHandler::Singleton(); }

void AnyProtoRequirement::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    if (_logLevel == Utils::LoggingLevel::None) _logLevel = Utils::LoggingLevel::Error;
    for (std::string_view key : {"user_error", "user_message", "user_message_description"}) {
        if (!_logMessage.empty()) break;
        const std::string* text = json.Value()[key].TryAs<std::string>();
        if (text && !text->empty()) _logMessage = Format("'{0}' - {1}", key, *text);
    }
    // Checked here instead of in Validate(), because not all requirements are validated.
    if (!_exp && !_refExp && _op == OpType::None)
        services.RecordError("Requirement must specify either an 'exp', 'ref', or an 'op'");
    if (_refExp) services.AddPostProcessingStep({}, [self = RefTo(this)](const auto&) { self->ThrowIfCircular(); });
}

// Throws if the requirement refers back to itself. Only checks references that can be evaluated without a context.
void AnyProtoRequirement::ThrowIfCircular() const {
    const FollowingReference following(*this, nullptr);
    for (const auto& requirement : _subRequirements)
        if (requirement) requirement->ThrowIfCircular();
    if (Ref<AnyProtoRequirement> other; _refExp && _refExp->TryEvaluate(nullptr, other) && other)
        other->ThrowIfCircular();
}

void AnyProtoRequirement::Validate(IValidationServices& services) {
    const bool isJoined = _op != OpType::None;
    if (_exp && isJoined) services.RecordError("Requirement can't have both an 'exp' and specify an 'op'");
    if (_refExp && isJoined) services.RecordError("Requirement can't have both an 'ref' and specify an 'op'");
    if (_refExp && _exp) services.RecordError("Requirement can't have both an 'ref' and an 'exp'");
    if (isJoined && _subRequirements.empty())
        services.RecordError(Format("Requirement specifies op '{0}', but lists no 'reqs'", _op));
}

// Returns false, and leaves `result` as it is, if the evaluation throws. For instance, an expression may refer to an
// adventure that the player doesn't have, and an exception would keep the player from starting a session.
template<class Expression, class T>
static bool TryEvaluate(const Expression& expression, const Express::Context& context, const std::string& path,
                        T& result) {
    try {
        result = expression.Evaluate(context);
        return true;
    } catch (const std::exception& failure) {
        QzLogger::LogNormal("ProtoRequirement", "{0}: An expression can't be evaluated for this player: {1}", path,
                            failure.what());
        return false;
    }
}

static Ref<LocalizedString> TextFor(const Ref<AnyInterpolatedLocString>& text, const Express::Context& context,
                                    const Ref<LocalizedString>& byDefault = {}) {
    Ref<LocalizedString> result = byDefault;
    if (text) TryEvaluate(*text, context, text->ProtoPath(), result);
    return result;
}

bool AnyProtoRequirement::IsExpressionTrue(const Context& context) const {
    bool isTrue = false;
    return TryEvaluate(*_exp, context, ProtoPath(), isTrue) && isTrue;
}

bool AnyProtoRequirement::CheckRequirements(const Context& context, Handler& handler) const {
    if (_op != OpType::None) return CheckSubRequirements(context, handler, false);
    if (_refExp) {
        Ref<AnyProtoRequirement> other;
        if (!TryEvaluate(*_refExp, context, ProtoPath(), other)) return ReportFailure(context, handler);
        const FollowingReference following(*this, context.Self());
        return !other || other->CheckRequirements(context, handler);
    }
    return IsExpressionTrue(context) || ReportFailure(context, handler);
}

bool AnyProtoRequirement::CheckAllRequirements(const Context& context, Handler& handler) const {
    return _op == OpType::And ? CheckSubRequirements(context, handler, true) : CheckRequirements(context, handler);
}

bool AnyProtoRequirement::CheckSubRequirements(const Context& context, Handler& handler, bool checksAll) const {
    const bool isOr = _op == OpType::Or;
    bool areMet = !isOr || _subRequirements.empty();
    for (const auto& requirement : _subRequirements) {
        const bool isMet = requirement->CheckRequirements(context, isOr ? NullHandler() : handler);
        if (isMet == isOr && !checksAll) return isOr;
        areMet = areMet && isMet;
    }
    return areMet || (isOr && ReportFailure(context, handler));
}

bool AnyProtoRequirement::ReportFailure(const Context& context, Handler& handler) const {
    if (!_logMessage.empty()) handler.OnLoggingFailure(_logLevel, _logMessage);
    if (_userError) {
        const Ref<LocalizedString> title = TextFor(_userErrorTitle, context), message = TextFor(_userError, context);
        if (title || message) handler.OnUserFacingFailure(title, message);
    }
    if (!_uiAction.empty()) handler.OnRequirementUIAction(_uiAction);
    return false;
}

Report AnyProtoRequirement::GenerateReport(const Context& context) const {
    Report report;
    report.AllRequirementsMet = CollectRequirementStatuses(context, report.VisibleRequirementStatuses);
    return report;
}

bool AnyProtoRequirement::CollectRequirementStatuses(const Context& context,
                                                     std::vector<VisibleRequirementStatus>& statuses) const {
    const bool wasMet = CollectSubStatuses(context, statuses);
    const Ref<LocalizedString>& none = LocalizedString::Empty();
    if (const Ref<LocalizedString> message = TextFor(_userMessage, context))
        statuses.push_back({message, TextFor(_userMessage_TapTip, context, none),
                            TextFor(_userMessage_Description, context, none), wasMet});
    return wasMet;
}

bool AnyProtoRequirement::CollectSubStatuses(const Context& context,
                                             std::vector<VisibleRequirementStatus>& statuses) const {
    if (_op == OpType::None && _refExp) {
        Ref<AnyProtoRequirement> other;
        if (!TryEvaluate(*_refExp, context, ProtoPath(), other)) return false;
        const FollowingReference following(*this, context.Self());
        return !other || other->CollectRequirementStatuses(context, statuses);
    }
    if (_op == OpType::None) return IsExpressionTrue(context);
    size_t met = 0;
    for (const auto& requirement : _subRequirements) met += requirement->CollectRequirementStatuses(context, statuses);
    return met == _subRequirements.size() || (_op == OpType::Or && met > 0);
}

} // namespace Brackwen::Sim::Proto
