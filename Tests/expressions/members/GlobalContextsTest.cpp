#include "core/logging/QzLogger.h"
#include "expressions/Shop.h"
#include "expressions/members/ContextSearch.h"
#include "runtime/types/Describe.h"
#include "runtime/types/Types.h"

using namespace Game;
using namespace Qz::Express;

namespace Contexts {

// A global context with members that aren't static. The test creates its instance.
class Env : public Object {
public:
    explicit Env(std::string place) : Place(std::move(place)) {}
    std::string Place;
    std::string Greet(const std::string& whom) const { return "Hello " + whom + " of " + Place; }
    static int32_t Answer() { return 42; }
    static void Describe(DescriptionOf<Env>& type) {
        type.Field("Place", &Env::Place);
        type.Method("Greet", &Env::Greet);
        type.Property("Answer", &Env::Answer);
    }
};

} // namespace Contexts

using Contexts::Env;

namespace {

class LineLogger : public Object, public Qz::Utils::IChannelLogger {
public:
    using Level = Qz::Utils::LoggingLevel;
    void Log(std::string_view, Level, std::string_view message) override { lines.emplace_back(message); }
    void Log(std::string_view, Level, std::string_view format, TextArguments args) override {
        lines.push_back(FormatWith(InvariantCulture(), format, args));
    }
    std::vector<std::string> lines;
};

TEST(GlobalContexts, AreFoundByNameOrQuickPath) {
    Types::Register({&TypeOf<Env>()});
    const Ref<ContextResolver> resolver = New<ContextResolver>();
    resolver->SetCustomCreateInstance<Env>([] { return New<Env>("Riga"); });

    struct Case {
        const char* config;
        const char* text;
        const char* result;
    };
    constexpr Case cCases[] = {
        {R"({"type": "Contexts.Env"})", "Env.Place", "Riga"},
        {R"({"type": "Contexts.Env"})", "Contexts.Env.Greet(Best.Name)", "Hello beret of Riga"},
        {R"({"type": "Contexts.Env, Game"})", "Env.Answer + 1", "43"},
        {R"({"type": "Contexts.Env", "quickPath": "World.Here"})", "World.Here.Place", "Riga"},
        {R"({"type": "Contexts.Env", "quickPath": ""})", "Greet(Place) + Answer", "Hello Riga of Riga42"},
    };
    for (const Case& each : cCases) {
        const Ref<Core::Config::QzConfig> configs[] = {Core::Config::QzConfig::CreateFromJson(each.config)};
        const Ref<InspectionTableRegistry> registry = New<InspectionTableRegistry>(resolver, configs);
        const Ref<Compiler> compiler = MakeCompiler(registry);
        const auto expression = compiler->Generate<Shop, std::string>("'{" + std::string(each.text) + "}'");
        ASSERT_THAT(compiler->Diagnostics().Errors(), testing::IsEmpty()) << each.text;
        EXPECT_EQ(expression->Evaluate(New<Shop>()), each.result) << each.text;
    }
}

TEST(GlobalContexts, ReportInvalidAndConflictingConfigs) {
    Types::Register({&TypeOf<Env>()});
    const Ref<LineLogger> log = New<LineLogger>();
    const Ref<Core::IChannelLogger> before = std::exchange(Core::QzLogger::DefaultLogger, log);
    const Ref<InspectionTableRegistry> registry =
        MakeRegistry({"{}", R"({"type": "No.Such"})", R"({"type": "Qz.Express.GlobalContext.Math"})",
                      R"({"type": "Contexts.Env", "quickPath": "Json.Env"})"});
    Core::QzLogger::DefaultLogger = before;
    EXPECT_THAT(log->lines,
                testing::ElementsAre(testing::HasSubstr("global context is null or empty"),
                                     testing::HasSubstr("global context type 'No.Such' is invalid"),
                                     testing::HasSubstr("'Qz.Express.GlobalContext.Math' is listed multiple times"),
                                     testing::HasSubstr("global context path collision on 'Json'")));

    const Ref<Compiler> compiler = MakeCompiler(registry);
    compiler->Generate<Shop, Value>("Json.Stringify(1)");
    EXPECT_THAT(
        compiler->Diagnostics().Errors(),
        testing::ElementsAre("Ambiguous global context resolution of path 'Json' between types Contexts.Env and "
                             "Qz.Express.GlobalContext.Json"));
    compiler->Diagnostics().ClearErrors();
    compiler->Generate<Shop, Value>("Contexts.Env.Place"); // Env has no default constructor
    EXPECT_THAT(compiler->Diagnostics().Errors(),
                testing::ElementsAre("Unable to access non-static member 'Place' on a context (Contexts.Env) that "
                                     "cannot be initialized"));

    const std::string three[] = {"A", "B", "C"};
    EXPECT_EQ(CreateListWithOxfordComma(three), "A, B, and C");
}

TEST(ContextResolver, CreatesInstancesUnlessDisabled) {
    const Ref<ContextResolver> resolver = New<ContextResolver>();
    EXPECT_TRUE(resolver->CreateInstance(&TypeOf<Hat>()).Is<Hat>());
    EXPECT_FALSE(resolver->CanCreateInstance(&TypeOf<Env>()));
    resolver->DisableCreateInstance(TypeOf<Hat>());
    EXPECT_TRUE(!resolver->CanCreateInstance(&TypeOf<Hat>()) && resolver->CreateInstance(&TypeOf<Hat>()).IsEmpty());
    resolver->EnableDefaultCreateInstance(TypeOf<Hat>());
    EXPECT_TRUE(resolver->CanCreateInstance(&TypeOf<Hat>()));
}

} // namespace
