#include "simulation/commands/FailureHandlers.h"

namespace Qz::DeferredSim {

using Utils::LoggingLevel;
using Utils::LoggerHelper::LogIfNotNull;

// Returns the only T, creating it on first use.
template<class T> static const Ref<T>& SingletonOf() {
    static const Ref<T> sOnly = New<T>();
    return sOnly;
}
template<class F, class... A> static void CallIfSet(const F& function, const A&... arguments) {
    if (function) function(arguments...);
}

const Ref<NullRequirementFailureHandler>& NullRequirementFailureHandler::Singleton() {
    return SingletonOf<NullRequirementFailureHandler>();
}
const Ref<LoggingRequirementFailureHandler>& LoggingRequirementFailureHandler::Default() {
    return SingletonOf<LoggingRequirementFailureHandler>();
}
const Ref<NullFailedPreconditionHandler>& NullFailedPreconditionHandler::Singleton() {
    return SingletonOf<NullFailedPreconditionHandler>();
}
const Ref<LoggingFailedPreconditionHandler>& LoggingFailedPreconditionHandler::Singleton() {
    return SingletonOf<LoggingFailedPreconditionHandler>();
}

void LoggingRequirementFailureHandler::OnUserFacingFailure(const Text&, const Text& userErrorMessage) {
    LogIfNotNull(Logger, LogChannel, UserLoggingLevel, "User Requirement failure: {0}", userErrorMessage);
}
void LoggingRequirementFailureHandler::OnLoggingFailure(LoggingLevel logLevel, std::string_view logMessage) {
    LogIfNotNull(Logger, LogChannel, logLevel, "Log Requirement failure: {0}", logMessage);
}

void CompositeRequirementFailureHandler::OnUserFacingFailure(const Text& userErrorTitle, const Text& userErrorMessage) {
    for (const auto& handler : _componentHandlers) handler->OnUserFacingFailure(userErrorTitle, userErrorMessage);
}
void CompositeRequirementFailureHandler::OnLoggingFailure(LoggingLevel logLevel, std::string_view logMessage) {
    for (const auto& handler : _componentHandlers) handler->OnLoggingFailure(logLevel, logMessage);
}
void CompositeRequirementFailureHandler::OnRequirementUIAction(std::string_view uiAction) {
    for (const auto& handler : _componentHandlers) handler->OnRequirementUIAction(uiAction);
}

Ref<RequirementFailureDelegate> RequirementFailureDelegate::CreateWithLogging() {
    Ref<RequirementFailureDelegate> handler = New<RequirementFailureDelegate>();
    handler->LoggingFailure = [](LoggingLevel logLevel, std::string_view logMessage) {
        Core::QzLogger::Log("RequirementFailureDelegate", logLevel, logMessage);
    };
    return handler;
}
void RequirementFailureDelegate::OnUserFacingFailure(const Text& userErrorTitle, const Text& userErrorMessage) {
    CallIfSet(UserFacingFailure, userErrorTitle, userErrorMessage);
}
void RequirementFailureDelegate::OnLoggingFailure(LoggingLevel logLevel, std::string_view logMessage) {
    CallIfSet(LoggingFailure, logLevel, logMessage);
}
void RequirementFailureDelegate::OnRequirementUIAction(std::string_view uiAction) {
    CallIfSet(RequirementUIAction, uiAction);
}

void LoggingFailedPreconditionHandler::OnFailedCost(const SpendableAndAmount& failedCost) {
    Core::QzLogger::LogError(LogChannel, "Failed cost: {0}", failedCost);
}

void DelegatedPreconditionHandler::OnFailedCost(const SpendableAndAmount& failedCost) {
    CallIfSet(FailedCost, failedCost);
}
void DelegatedPreconditionHandler::OnUserFacingFailure(const Text& userErrorTitle, const Text& userErrorMessage) {
    CallIfSet(UserFacingFailure, TextOf(userErrorTitle), TextOf(userErrorMessage));
}
void DelegatedPreconditionHandler::OnLoggingFailure(LoggingLevel logLevel, std::string_view logMessage) {
    LogIfNotNull(Logger, LogChannel, logLevel, logMessage);
}
void DelegatedPreconditionHandler::OnRequirementUIAction(std::string_view uiAction) {
    CallIfSet(RequirementUIAction, uiAction);
}

} // namespace Qz::DeferredSim
