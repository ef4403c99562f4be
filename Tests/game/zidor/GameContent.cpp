#include "game/zidor/GameContent.h"

#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoSources.h"
#include "core/config/QzConfig.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "game/MetaWorld.h"
#include "runtime/types/Types.h"

#include <filesystem>

namespace Brackwen::Sim::MetaTest {

// Adds empty entries for commands that are defined by tests, because every command needs an entry in the content.
static void AddOtherCommands(const ProtoTypeRegistry& types, ProtoRawData& raw) {
    static constexpr std::string_view cCategory = "meta_sim_commands";
    const auto& known = raw.AddOrGetCategoryData(cCategory).Entries;
    JsonObject others;
    for (const auto& [path, handler] : SimCommandHandlers::All())
        if (const std::string name = path.substr(path.find('.') + 1);
            path.starts_with(cCategory) && !known.Contains(name))
            others.Set(name, JsonObject());
    AddSource("other commands", {{std::string(cCategory), others}}, types, raw);
}

// Adds the test room to the first casino.
static void AddTestRoom(ProtoRawData& raw) {
    ProtoSourceFile& file = *raw.AddOrGetCategoryData("adventure_points").Entries.At("campaign_1_1");
    JsonObject& point = file.GetCategoryEntry("adventure_points", "campaign_1_1").Edit<JsonObject>();
    std::vector<JsonValue>& rooms = point.Edit("rooms").Edit<JsonArray>().Edit();
    rooms.insert(rooms.begin() + 1, "zidor_rooms.hall");
}

const Ref<GlobalContexts::Env>& GameEnvironment() {
    static const auto sEnvironment = New<GlobalContexts::Env>();
    return sEnvironment;
}

CompileResult CompileGameContentWith(std::string_view more) {
    Compile("{}"); // registers all types
    const ProtoTypeRegistry types(Types::In("BrackwenSim"));
    ProtoDataCompilerConfig config;
    config.AssembliesForExpressionEnums = {"BrackwenSim"};
    for (const char* type : {"Qz.Express.GlobalContext.Json", "Qz.Express.GlobalContext.Math",
                             "Brackwen.Sim.GlobalContexts.Env", "Qz.Core.Math.VectorExtensions"})
        config.TypesForExpressionGlobalContext.push_back(New<Core::Config::QzConfig>(JsonObject{{"type", type}}));
    const auto logger = New<Utils::BufferedChannelLogger>(Utils::LoggingLevel::Warning);
    const auto before = std::exchange(QzLogger::DefaultLogger, logger);
    ProtoRawData raw;
    const std::filesystem::path here = std::filesystem::path(__FILE__).parent_path();
    config.AssetRootDir = here / "../../../Data/screens";
    for (const char* folder : {"../../../Data/content", "content"}) ReadSources(here / folder, types, raw);
    AddTestRoom(raw);
    AddSource("more", JsonValue::Parse(more).As<JsonObject>(), types, raw);
    AddOtherCommands(types, raw);
    testing::internal::CaptureStdout();
    const Ref<ProtoDataRoot> compiled = ProtoDataCompiler(config, types).Compile(raw);
    CompileResult result{nullptr, testing::internal::GetCapturedStdout() + logger->GetFullLogText(100'000)};
    QzLogger::DefaultLogger = before;
    const auto contexts = New<Express::ContextResolver>();
    contexts->SetCustomCreateInstance<GlobalContexts::Env>([] { return GameEnvironment(); });
    if (!compiled) return result;
    result.root = ProtoDataRoot::LoadFromBinary(compiled->SaveToBinary(), contexts);
    return result;
}

const CompileResult& CompiledGameContent() {
    static const CompileResult sContent = CompileGameContentWith("{}");
    return sContent;
}

} // namespace Brackwen::Sim::MetaTest
