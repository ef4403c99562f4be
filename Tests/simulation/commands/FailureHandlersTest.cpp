#include "simulation/commands/FailureHandlers.h"
#include "core/logging/BufferedChannelLogger.h"

using namespace Qz;
using namespace Qz::DeferredSim;
using Utils::LoggingLevel;

TEST(FailureHandlers, CompositeForwardsFailuresToAllHandlers) {
    auto logger = New<Utils::BufferedChannelLogger>(LoggingLevel::Verbose);
    auto logging = New<LoggingRequirementFailureHandler>();
    logging->Logger = logger;
    auto shown = New<DelegatedPreconditionHandler>();
    std::string seen;
    shown->UserFacingFailure = [&](std::string_view title, std::string_view message) {
        seen = Format("{0}: {1}", title, message);
    };
    shown->Logger = logger;

    CompositeRequirementFailureHandler all;
    for (const Ref<IRequirementFailureHandler>& handler :
         {Ref<IRequirementFailureHandler>(logging), Ref<IRequirementFailureHandler>(New<RequirementFailureDelegate>()),
          Ref<IRequirementFailureHandler>(shown),
          Ref<IRequirementFailureHandler>(NullRequirementFailureHandler::Instance())})
        all.Add(handler);
    const auto text = [](const char* raw) { return New<Core::LocalizedString>(raw, true); };
    all.OnUserFacingFailure(text("Sorry"), text("Too early"));
    all.OnLoggingFailure(LoggingLevel::Error, "level 3");
    all.OnRequirementUIAction("quests");

    EXPECT_EQ(seen, "Sorry: Too early");
    std::vector<std::string> lines;
    logger->Foreach([&](const Utils::BufferedChannelLogger::Entry& entry) {
        lines.push_back(Format("{0} {1} {2}", entry.Category, entry.Level, entry.Message));
    });
    EXPECT_THAT(lines, testing::ElementsAre("ProtoRequirement Debug User Requirement failure: Too early",
                                            "ProtoRequirement Error Log Requirement failure: level 3",
                                            "DelegatedPreconditionHandler Error level 3"));
}
