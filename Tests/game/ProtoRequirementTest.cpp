#include "game/ProtoRequirement.h"

#include "content/ContentTestWorld.h"
#include "expressions/grammar/GrammarSyntaxParser.h"
#include "expressions/members/InspectionTableRegistry.h"
#include "game/loot/CompiledContent.h"

#include <gmock/gmock.h>

namespace Brackwen::Sim::Proto {
namespace RequirementTest {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct Guest : Object {
    int32_t Level = 1, Coins = 0;
    int32_t Asked = 0;
    Ref<AnyProtoRequirement> Wish;
    bool Ask() {
        ++Asked;
        return false;
    }

    static void Describe(DescriptionOf<Guest>& type) {
        type.Field("Level", &Guest::Level);
        type.Field("Coins", &Guest::Coins);
        type.Field("Wish", &Guest::Wish);
        type.Method("Ask", &Guest::Ask);
    }
};

struct Gate : ProtoObject {
    Ref<ProtoRequirement<Guest>> Requirement;
    static void Describe(DescriptionOf<Gate>& type);
};
QZ_CONTENT(Gate, Category("test_gates"), QZ_KEY(Requirement, "requirement"))

struct RecordedFailures : IRequirementFailureHandler {
    std::vector<std::string> all;
    void OnUserFacingFailure(const Text& title, const Text& message) override {
        all.push_back(TextOf(title) + "|" + TextOf(message));
    }
    void OnLoggingFailure(Utils::LoggingLevel level, std::string_view message) override {
        all.push_back(TextOf(level) + " " + std::string(message));
    }
    void OnRequirementUIAction(std::string_view action) override { all.push_back("-> " + std::string(action)); }
};

struct ProtoRequirementTest : testing::Test {
    Ref<TestContent> content = New<TestContent>();
    RecordedErrors errors;
    Ref<Guest> guest = New<Guest>();
    RecordedFailures failures;

    Ref<ProtoRequirement<Guest>> Make(std::string_view json) {
        const JsonValue document = JsonValue::Parse(json);
        const auto registry = New<Express::InspectionTableRegistry>();
        ProtoParsingServices services(errors, QzExpressCompiler::CreateExpressCompiler(nullptr, registry, nullptr),
                                      *content);
        JsonReading reading(&services);
        Ref<ProtoRequirement<Guest>> requirement;
        EXPECT_TRUE(JsonNode(document, "r", &reading).GetValue(requirement));
        services.CompileExpressions();
        EXPECT_THAT(errors.errors, IsEmpty());
        return requirement;
    }
};

TEST_F(ProtoRequirementTest, ReportsTheFirstFailureOrAllFailures) {
    const auto all = Make(R"j({"op": "And", "log": "all", "reqs": [
        {"exp": "Level > 0", "log": "never"},
        {"exp": "Level > 4", "user_error": "^Level {Level}^", "user_error_title": "^Low^", "ui_action": "play"},
        {"exp": "Ask()", "log": "asked", "log_level": "Debug"}]})j");
    EXPECT_FALSE(all->CheckRequirements(guest, failures));
    EXPECT_THAT(failures.all, ElementsAre("Error 'user_error' - ^Level {Level}^", "Low|Level 1", "-> play"));
    EXPECT_EQ(guest->Asked, 0);

    failures.all.clear();
    EXPECT_FALSE(all->CheckAllRequirements(guest, failures));
    EXPECT_EQ(failures.all.size(), 4u);
    EXPECT_EQ(failures.all.back(), "Debug asked");
}

TEST_F(ProtoRequirementTest, OrNeedsOneConditionAndReportsOneFailure) {
    const auto any = Make(R"({"op": "Or", "log": "neither", "reqs": [{"exp": "Level > 4", "log": "low"},
                                                                     {"exp": "Coins > 4", "log": "poor"}]})");
    EXPECT_FALSE(any->CheckRequirements(guest, failures));
    EXPECT_THAT(failures.all, ElementsAre("Error neither"));
    guest->Coins = 5;
    EXPECT_TRUE(any->CheckRequirements(guest, failures));
    EXPECT_TRUE(Make(R"({"op": "Or", "reqs": []})")->CheckRequirements(guest));
}

TEST_F(ProtoRequirementTest, ReportListsAllConditionsWithAMessage) {
    const auto both = Make(R"({"op": "And", "user_message": "^Both^", "reqs": [
        {"exp": "Level > 4", "user_message": "^Level^", "user_message_taptip": "^Play^"}, {"exp": "false"},
        {"exp": "true", "user_message": "^Be^"}]})");
    const Report report = both->GenerateReport(guest);
    EXPECT_FALSE(report.AllRequirementsMet);
    std::vector<std::string> shown;
    for (const VisibleRequirementStatus& status : report.VisibleRequirementStatuses)
        shown.push_back(TextOf(status.UserMessage) + "|" + TextOf(status.TapTipDescription) + "|" +
                        TextOf(status.WasMet));
    EXPECT_THAT(shown, ElementsAre("Level|Play|False", "Be||True", "Both||False"));
}

// An exception would keep players from starting a session if they don't have what the requirement refers to.
TEST_F(ProtoRequirementTest, ExpressionsThatThrowCountAsNotMet) {
    const auto missing = Make(R"({"exp": "[true][7]", "user_error_title": "^Locked^", "user_error": "^{[1][7]}^",
                                  "log": "missing", "user_message": "^Later^", "user_message_taptip": "^{[1][7]}^"})");
    EXPECT_FALSE(missing->CheckRequirements(guest, failures));
    EXPECT_THAT(failures.all, ElementsAre("Error missing", "Locked|")); // the other text is still shown
    const Report report = missing->GenerateReport(guest);
    EXPECT_FALSE(report.AllRequirementsMet);
    EXPECT_EQ(report.VisibleRequirementStatuses.size(), 1u);
    const auto reference = Make(R"({"ref": "[Wish][7]"})");
    EXPECT_FALSE(reference->CheckRequirements(guest));
    EXPECT_FALSE(reference->GenerateReport(guest).AllRequirementsMet);
}

// A patch with an empty requirement would otherwise lock out all players.
TEST_F(ProtoRequirementTest, EmptyRequirementsAreErrors) {
    const CompiledContent gates("RequirementTest", {&TypeOf<Gate>()},
                                R"({"test_gates": {"open": {"requirement": []}}})");
    EXPECT_THAT(gates.errors, HasSubstr("test_gates.open: Requirement must specify"));
}

TEST_F(ProtoRequirementTest, CyclesOfReferencesAreErrors) {
    const CompiledContent gates("RequirementTest", {&TypeOf<Gate>()}, R"j({"test_gates": {
        "open": {"requirement": {"exp": "true"}}, "shut": {"requirement": {"ref": "@p{test_gates.open}.Requirement"}},
        "a": {"requirement": {"op": "And", "reqs": [{"ref": "@p{test_gates.b}.Requirement"}]}},
        "b": {"requirement": {"ref": "@p{test_gates.a}.Requirement"}}}})j");
    EXPECT_FALSE(gates.root);
    EXPECT_THAT(gates.errors, HasSubstr("test_gates.b: Content refers to itself: test_gates.b.requirement -> "
                                        "test_gates.a.requirement -> test_gates.a.requirement.reqs[0] -> "
                                        "test_gates.b.requirement"));
    EXPECT_THAT(gates.errors, Not(HasSubstr("test_gates.shut")));

    // A cycle that depends on the context is only detected when the requirement is checked.
    const auto wish = Make(R"({"ref": "Wish"})");
    EXPECT_TRUE(wish->CheckRequirements(guest));
    guest->Wish = wish;
    EXPECT_THROW(wish->CheckRequirements(guest), InvalidOperationException);
    EXPECT_THROW(wish->GenerateReport(guest), InvalidOperationException);
    guest->Wish = {};
}

} // namespace RequirementTest
} // namespace Brackwen::Sim::Proto
