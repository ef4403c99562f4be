#pragma once
// A requirement is a condition in the content: an expression, a reference to another requirement ("ref"), or several
// requirements combined by an "op". It can have texts for the player, and name a UI action that helps to meet it.
//
//     Ref<ProtoRequirement<IQuestContext>> _entry;     // {"exp": "Sim.Player.Level >= 5", "user_error": "^Too early^"}
//     if (_entry && !_entry->CheckRequirements(context, handler)) return false;
//     Report report = _entry->GenerateReport(context); // includes the texts of requirements that are met
#include "content/ProtoDescription.h"
#include "content/compiler/InterpolatedLocString.h"
#include "simulation/commands/IFailedPreconditionHandler.h"

namespace Brackwen::Sim::Proto {

struct VisibleRequirementStatus {
    Ref<LocalizedString> UserMessage, TapTipDescription, UserMessageDescription;
    bool WasMet = false;
};

struct Report {
    bool AllRequirementsMet = true;
    std::vector<VisibleRequirementStatus> VisibleRequirementStatuses;
};

// The part of a requirement that doesn't depend on the type of its context.
class AnyProtoRequirement : public ProtoObject {
public:
    enum class OpType : int32_t { None, And, Or };
    using Context = Express::Context;
    using Handler = IRequirementFailureHandler;

    static void Describe(DescriptionOf<AnyProtoRequirement>& type);

    bool CheckRequirements(const Context& context) const { return CheckRequirements(context, NullHandler()); }
    // Calls the handler for the first requirement that isn't met. If "Or" combines several requirements, the combined
    // requirement is reported instead of its parts.
    bool CheckRequirements(const Context& context, Handler& handler) const;
    // Like CheckRequirements, but if "And" combines several requirements, the handler is called for each one that isn't
    // met.
    bool CheckAllRequirements(const Context& context, Handler& handler) const;

    Report GenerateReport(const Context& context) const;
    // Appends the status of the requirement, after the statuses of the requirements that it combines. Returns whether
    // it is met.
    bool CollectRequirementStatuses(const Context& context, std::vector<VisibleRequirementStatus>& statuses) const;

    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

protected:
    static Handler& NullHandler();

private:
    using Text = Ref<AnyInterpolatedLocString>;

    bool CheckSubRequirements(const Context& context, Handler& handler, bool checksAll) const;
    bool CollectSubStatuses(const Context& context, std::vector<VisibleRequirementStatus>& statuses) const;
    void ThrowIfCircular() const;
    bool IsExpressionTrue(const Context& context) const;
    bool ReportFailure(const Context& context, Handler& handler) const;

    Ref<Express::AnyCompiledExpression<bool>> _exp;
    Ref<Express::AnyCompiledExpression<Ref<AnyProtoRequirement>>> _refExp;
    OpType _op = OpType::None;
    Array<Ref<AnyProtoRequirement>> _subRequirements;
    std::string _logMessage, _uiAction;
    Utils::LoggingLevel _logLevel = Utils::LoggingLevel::Error;
    Text _userMessage, _userMessage_Description, _userMessage_TapTip, _userError, _userErrorTitle;
};
void Describe(DescriptionOf<AnyProtoRequirement::OpType>& type);

template<class TContext> class ProtoRequirement final : public AnyProtoRequirement {
public:
    using Any = AnyProtoRequirement;
    using Context = Express::ContextOf<TContext>;

    static void Describe(DescriptionOf<ProtoRequirement>& type) {
        DescribeFor(type, TypeOf<TContext>(), TypeOf<Any>(), &NewObject<ProtoRequirement>);
    }

    bool CheckRequirements(const Context& context, Handler& handler = NullHandler()) const {
        return Any::CheckRequirements(context, handler);
    }
    bool CheckAllRequirements(const Context& context, Handler& handler) const {
        return Any::CheckAllRequirements(context, handler);
    }
    Report GenerateReport(const Context& context) const { return Any::GenerateReport(context); }
};

} // namespace Brackwen::Sim::Proto
