#pragma once
// A condition that content sets: an expression, another requirement, or several of them joined. With texts for the
// player, and an action that would help him.
//
//     Ref<ProtoRequirement<IQuestContext>> _entry;      // {"exp": "Sim.Player.Level >= 5", "user_error": "^Too early^"}
//     if (_entry && !_entry->CheckRequirements(context, handler)) return false;
//     Report report = _entry->GenerateReport(context);  // everything there is to tell, met or not
#include "BrackwenSim/content/InterpolatedLocString.h"
#include "QzDeferredSim/commands/IFailedPreconditionHandler.h"
#include "QzDeferredSim/content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

struct VisibleRequirementStatus {
    Ref<LocalizedString> UserMessage, TapTipDescription, UserMessageDescription;
    bool WasMet = false;
};

struct Report {
    bool AllRequirementsMet = true;
    std::vector<VisibleRequirementStatus> VisibleRequirementStatuses;
};

// What doesn't depend on the context.
class AnyProtoRequirement : public ProtoObject {
public:
    enum class OpType : int32_t { None, And, Or };

    static void Describe(DescriptionOf<AnyProtoRequirement>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

protected:
    void CheckShape(IValidationServices& services, bool hasExpression, bool hasReference, bool hasRequirements) const;
    static IRequirementFailureHandler& Nobody();

    std::string _logMessage;
    Utils::LoggingLevel _logLevel = Utils::LoggingLevel::Error;
    OpType _op = OpType::None;
    std::string _uiAction;
};

void Describe(DescriptionOf<AnyProtoRequirement::OpType>& type);

template<class TContext> class ProtoRequirement : public AnyProtoRequirement {
public:
    using Context = Ref<TContext>;
    using Handler = IRequirementFailureHandler;

    static void Describe(DescriptionOf<ProtoRequirement>& type) {
        ProtoDescription b(type);
        b.template Base<AnyProtoRequirement>();
        b.Ignored();
        KEY(_exp, "exp");
        KEY(_refExp, "ref");
        KEY(_userMessage, "user_message");
        KEY(_userMessage_Description, "user_message_description");
        KEY(_userMessage_TapTip, "user_message_taptip");
        KEY(_userError, "user_error");
        KEY(_userErrorTitle, "user_error_title");
        KEY(_subRequirements, "reqs").Validated();
    }

    bool CheckRequirements(const Context& context) const { return CheckRequirements(context, Nobody()); }
    // Of those joined by "And", the first that isn't met is told to the handler; "Or" speaks for all its own.
    bool CheckRequirements(const Context& context, Handler& handler) const {
        if (_op != OpType::None) return CheckJoined(context, handler, false);
        if (_refExp) {
            const Ref<ProtoRequirement> other = _refExp->Evaluate(context);
            return !other || other->CheckRequirements(context, handler);
        }
        return _exp->Evaluate(context) || Fail(context, handler);
    }
    // The same, but tells the handler of all that aren't met.
    bool CheckAllRequirements(const Context& context, Handler& handler) const {
        return _op == OpType::And ? CheckJoined(context, handler, true) : CheckRequirements(context, handler);
    }

    Report GenerateReport(const Context& context) const {
        Report report;
        report.AllRequirementsMet = CollectRequirementStatuses(context, report.VisibleRequirementStatuses);
        return report;
    }
    // Those of the joined requirements come before the requirement's own.
    bool CollectRequirementStatuses(const Context& context, std::vector<VisibleRequirementStatus>& statuses) const {
        const bool wasMet = Collect(context, statuses);
        if (const Ref<LocalizedString> message = Evaluate(_userMessage, context))
            statuses.push_back({message, EvaluateOrEmpty(_userMessage_TapTip, context),
                                EvaluateOrEmpty(_userMessage_Description, context), wasMet});
        return wasMet;
    }

    void Validate(IValidationServices& services) override {
        CheckShape(services, bool{_exp}, bool{_refExp}, !_subRequirements.empty());
    }

private:
    using Text = Ref<InterpolatedLocStringOf<TContext>>;

    bool CheckJoined(const Context& context, Handler& handler, bool checksAll) const {
        const bool isOr = _op == OpType::Or;
        bool areMet = !isOr || _subRequirements.empty();
        for (const auto& requirement : _subRequirements) {
            const bool isMet = requirement->CheckRequirements(context, isOr ? Nobody() : handler);
            if (isMet == isOr && !checksAll) return isOr;
            areMet = areMet && isMet;
        }
        return areMet || (isOr && Fail(context, handler));
    }

    bool Collect(const Context& context, std::vector<VisibleRequirementStatus>& statuses) const {
        if (_op == OpType::None && _refExp) {
            const Ref<ProtoRequirement> other = _refExp->Evaluate(context);
            return !other || other->CollectRequirementStatuses(context, statuses);
        }
        if (_op == OpType::None) return _exp->Evaluate(context);
        size_t met = 0;
        for (const auto& requirement : _subRequirements)
            met += requirement->CollectRequirementStatuses(context, statuses);
        return met == _subRequirements.size() || (_op == OpType::Or && met > 0);
    }

    bool Fail(const Context& context, Handler& handler) const {
        if (!_logMessage.empty()) handler.OnLoggingFailure(_logLevel, _logMessage);
        if (_userError) handler.OnUserFacingFailure(Evaluate(_userErrorTitle, context), Evaluate(_userError, context));
        if (!_uiAction.empty()) handler.OnRequirementUIAction(_uiAction);
        return false;
    }

    static Ref<LocalizedString> Evaluate(const Text& text, const Context& context) {
        return text ? text->Evaluate(context) : nullptr;
    }
    static Ref<LocalizedString> EvaluateOrEmpty(const Text& text, const Context& context) {
        return text ? text->Evaluate(context) : LocalizedString::Empty();
    }

    Ref<Express::CompiledExpression<TContext, bool>> _exp;
    Ref<Express::CompiledExpression<TContext, Ref<ProtoRequirement>>> _refExp;
    Text _userMessage, _userMessage_Description, _userMessage_TapTip, _userError, _userErrorTitle;
    Array<Ref<ProtoRequirement>> _subRequirements;
};

} // namespace Brackwen::Sim::Proto
