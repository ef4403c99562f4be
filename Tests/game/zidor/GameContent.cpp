#include "game/zidor/GameContent.h"

#include "content/compiler/ProtoDataCompiler.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "game/MetaWorld.h"
#include "runtime/types/Types.h"

#include <filesystem>

namespace Brackwen::Sim::MetaTest {

const CompiledFolder& GameContentFolder() {
    static const CompiledFolder sFolder = [] {
        Compile("{}"); // registers all types
        const Proto::ProtoTypeRegistry types(Types::In("BrackwenSim"));
        Proto::ProtoDataCompilerConfig config;
        config.SourceDir = std::filesystem::path(__FILE__).parent_path() / "../../../Data/content";
        const auto logger = New<Utils::BufferedChannelLogger>(Utils::LoggingLevel::Warning);
        const auto before = std::exchange(QzLogger::DefaultLogger, logger);
        testing::internal::CaptureStdout();
        const Ref<Proto::ProtoDataRoot> compiled = Proto::ProtoDataCompiler(config, types).Compile();
        CompiledFolder folder{nullptr, testing::internal::GetCapturedStdout() + logger->GetFullLogText(100'000)};
        QzLogger::DefaultLogger = before;
        if (compiled)
            folder.root =
                Proto::ProtoDataRoot::LoadFromBinary(compiled->SaveToBinary(), New<Express::ContextResolver>());
        return folder;
    }();
    return sFolder;
}

} // namespace Brackwen::Sim::MetaTest
