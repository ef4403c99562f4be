#pragma once
// A requirement is a condition that content sets. It is an expression, another requirement ("ref"), or several
// requirements joined by an "op". It has texts for the player, and may name an action that would help.
//
//     Ref<ProtoRequirement<IQuestContext>> _entry;     // {"exp": "Sim.Player.Level >= 5", "user_error": "^Too early^"}
//     if (_entry && !_entry->CheckRequirements(context, handler)) return false;
//     Report report = _entry->GenerateReport(context); // all its texts for the player, met or not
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

    bool CheckRequirements(const Context& context) const { return CheckRequirements(context, Nobody()); }
    // The handler is called for the first requirement that isn't met. If it is one of several that are joined by "Or",
    // the requirement that joins them is reported instead.
    bool CheckRequirements(const Context& context, Handler& handler) const;
    // The same, but the handler is called for all requirements that aren't met.
    bool CheckAllRequirements(const Context& context, Handler& handler) const;

    Report GenerateReport(const Context& context) const;
    // The statuses of joined requirements come before that of the requirement which joins them.
    bool CollectRequirementStatuses(const Context& context, std::vector<VisibleRequirementStatus>& statuses) const;

    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

protected:
    static Handler& Nobody();

private:
    using Text = Ref<AnyInterpolatedLocString>;

    bool CheckJoined(const Context& context, Handler& handler, bool checksAll) const;
    bool Collect(const Context& context, std::vector<VisibleRequirementStatus>& statuses) const;
    void FollowReferences() const;
    bool IsExpressionTrue(const Context& context) const;
    bool Fail(const Context& context, Handler& handler) const;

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

    bool CheckRequirements(const Context& context, Handler& handler = Nobody()) const {
        return Any::CheckRequirements(context, handler);
    }
    bool CheckAllRequirements(const Context& context, Handler& handler) const {
        return Any::CheckAllRequirements(context, handler);
    }
    Report GenerateReport(const Context& context) const { return Any::GenerateReport(context); }
};

} // namespace Brackwen::Sim::Proto
