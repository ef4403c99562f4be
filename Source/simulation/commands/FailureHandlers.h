#pragma once
// Standard handlers for the reasons why a command can't be executed or a requirement isn't met.
//
//     handler->CanExecuteCommand(command, *NullFailedPreconditionHandler::Singleton());       // ignores the reasons
//     auto shown = New<DelegatedPreconditionHandler>();
//     shown->FailedCost = [](const SpendableAndAmount& cost) { OpenShop(cost); };
#include "core/logging/QzLogger.h"
#include "simulation/commands/IFailedPreconditionHandler.h"
#include "simulation/commands/SpendableAndAmount.h"

#include <functional>

namespace Qz::DeferredSim {

class NullRequirementFailureHandler final : public Object, public IRequirementFailureHandler {
public:
    static const Ref<NullRequirementFailureHandler>& Singleton();
    static const Ref<NullRequirementFailureHandler>& Instance() { return Singleton(); }

    void OnUserFacingFailure(const Text&, const Text&) override {}
    void OnLoggingFailure(Utils::LoggingLevel, std::string_view) override {}
    void OnRequirementUIAction(std::string_view) override {}
};

class LoggingRequirementFailureHandler final : public Object, public IRequirementFailureHandler {
public:
    static const Ref<LoggingRequirementFailureHandler>& Default();

    Ref<Utils::IChannelLogger> Logger = Core::QzLogger::DefaultLogger; // may be null
    std::string LogChannel = "ProtoRequirement";
    Utils::LoggingLevel UserLoggingLevel = Utils::LoggingLevel::Debug;

    void OnUserFacingFailure(const Text& userErrorTitle, const Text& userErrorMessage) override;
    void OnLoggingFailure(Utils::LoggingLevel logLevel, std::string_view logMessage) override;
    void OnRequirementUIAction(std::string_view) override {}
};

// Forwards all calls to several handlers, in the order in which the handlers were added.
class CompositeRequirementFailureHandler final : public Object, public IRequirementFailureHandler {
public:
    void Add(Ref<IRequirementFailureHandler> handler) { _componentHandlers.push_back(std::move(handler)); }
    auto begin() const { return _componentHandlers.begin(); }
    auto end() const { return _componentHandlers.end(); }

    void OnUserFacingFailure(const Text& userErrorTitle, const Text& userErrorMessage) override;
    void OnLoggingFailure(Utils::LoggingLevel logLevel, std::string_view logMessage) override;
    void OnRequirementUIAction(std::string_view uiAction) override;

private:
    std::vector<Ref<IRequirementFailureHandler>> _componentHandlers;
};

// Calls the function that is set for the kind of failure, if any.
class RequirementFailureDelegate final : public Object, public IRequirementFailureHandler {
public:
    static Ref<RequirementFailureDelegate> CreateWithLogging();

    std::function<void(Utils::LoggingLevel, std::string_view)> LoggingFailure;
    std::function<void(const Text& title, const Text& message)> UserFacingFailure;
    std::function<void(std::string_view)> RequirementUIAction;

    void OnUserFacingFailure(const Text& userErrorTitle, const Text& userErrorMessage) override;
    void OnLoggingFailure(Utils::LoggingLevel logLevel, std::string_view logMessage) override;
    void OnRequirementUIAction(std::string_view uiAction) override;
};

class NullFailedPreconditionHandler final : public Object, public IFailedPreconditionHandler {
public:
    static const Ref<NullFailedPreconditionHandler>& Singleton();

    IRequirementFailureHandler& RequirementFailureHandler() override {
        return *NullRequirementFailureHandler::Singleton();
    }
    void OnFailedCost(const SpendableAndAmount&) override {}
};

class LoggingFailedPreconditionHandler final : public Object, public IFailedPreconditionHandler {
public:
    static constexpr std::string_view LogChannel = "LoggingFailedPreconditionHandler";
    static const Ref<LoggingFailedPreconditionHandler>& Singleton();

    IRequirementFailureHandler& RequirementFailureHandler() override {
        return *LoggingRequirementFailureHandler::Default();
    }
    void OnFailedCost(const SpendableAndAmount& failedCost) override;
};

// Calls the function that is set for the kind of failure, if any, with texts in the player's language. This class also
// handles the failures of requirements.
class DelegatedPreconditionHandler final : public Object,
                                           public IFailedPreconditionHandler,
                                           public IRequirementFailureHandler {
public:
    std::function<void(const SpendableAndAmount&)> FailedCost;
    std::function<void(std::string_view title, std::string_view message)> UserFacingFailure;
    std::function<void(std::string_view)> RequirementUIAction;
    std::string LogChannel = "DelegatedPreconditionHandler";
    Ref<Utils::IChannelLogger> Logger; // may be null

    IRequirementFailureHandler& RequirementFailureHandler() override { return *this; }
    void OnFailedCost(const SpendableAndAmount& failedCost) override;
    void OnUserFacingFailure(const Text& userErrorTitle, const Text& userErrorMessage) override;
    void OnLoggingFailure(Utils::LoggingLevel logLevel, std::string_view logMessage) override;
    void OnRequirementUIAction(std::string_view uiAction) override;
};

} // namespace Qz::DeferredSim
