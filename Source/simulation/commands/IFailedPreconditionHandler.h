#pragma once
// Receives the reasons why a command can't be executed. FailureHandlers.h contains handlers that log, ignore or forward
// them.
//
//     if (_level < 5) {
//         failed.OnLoggingFailure(LoggingLevel::Debug, "level too low");
//         failed.OnUserFacingFailure(title, message);                     // shown to the player
//         failed.OnRequirementUIAction("open_quests");                    // an action that would help
//         return false;
//     }
#include "core/localization/LocalizedString.h"
#include "core/logging/LoggingLevel.h"

namespace Qz::DeferredSim {

struct SpendableAndAmount;

class IRequirementFailureHandler {
public:
    using Text = Ref<Core::LocalizedString>;

    virtual ~IRequirementFailureHandler() = default;
    virtual void OnUserFacingFailure(const Text& userErrorTitle, const Text& userErrorMessage) = 0;
    virtual void OnLoggingFailure(Utils::LoggingLevel logLevel, std::string_view logMessage) = 0;
    virtual void OnRequirementUIAction(std::string_view uiAction) = 0;
};

class IFailedPreconditionHandler {
public:
    virtual ~IFailedPreconditionHandler() = default;
    virtual IRequirementFailureHandler& RequirementFailureHandler() = 0; // receives the failures of requirements
    virtual void OnFailedCost(const SpendableAndAmount& failedCost) = 0;
};

} // namespace Qz::DeferredSim
