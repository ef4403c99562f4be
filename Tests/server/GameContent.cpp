#include "server/GameContent.h"

#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoSources.h"
#include "runtime/io/Files.h"
#include "runtime/types/Types.h"
#include "serialization/Versioning.h"
#include "serialization/metadata/VersionData.h"
#include "serialization/registration/RegisterTypes.h"
#include "server/ServerTypes.h"

#include <filesystem>

namespace Brackwen::Server {

using namespace Qz;

static std::filesystem::path Project() { return std::filesystem::path(__FILE__).parent_path() / "../.."; }

const JsonObject& TypeVersions() {
    static const JsonObject sVersions = [] {
        RegisterServerTypes();
        const std::string file = ReadTextFile(Project() / "Source/serialization/data/serialization.json");
        const JsonValue recorded = JsonValue::Parse(file);
        Serialization::TypeRegistry::RegisterSerializedTypes(&recorded.As<JsonObject>());
        // Also includes types that haven't been recorded yet. The test ShippedMetadata reports them.
        return ToDocument(Serialization::CollectVersions(Serialization::SerializationUtil::IsVersionedType),
                          Serialization::VersionDataFormat::Verbose);
    }();
    return sVersions;
}

const std::vector<uint8_t>& CompiledContent() {
    static const std::vector<uint8_t> sContent = [] {
        TypeVersions();
        const ProtoTypeRegistry types(Types::In("BrackwenSim"));
        ProtoDataCompilerConfig config;
        config.TypesForExpressionGlobalContext = {
            Core::Config::QzConfig::CreateFromJson(R"({"type": "Brackwen.Sim.GlobalContexts.Env"})"),
            Core::Config::QzConfig::CreateFromJson(R"({"type": "Qz.Express.GlobalContext.Json"})")};
        config.AssetRootDir = Project() / "Data/screens";
        ProtoRawData raw;
        ReadSources(Project() / "Data/content", types, raw);
        return ProtoDataCompiler(config, types).Compile(raw)->SaveToBinary();
    }();
    return sContent;
}

} // namespace Brackwen::Server
