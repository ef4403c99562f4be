#include "server/ContentVersions.h"

#include "core/logging/QzLogger.h"
#include "runtime/types/Types.h"

namespace Brackwen::Server {

using namespace DCC::Shared;

Proto::ProtoDataCompilerConfig GetPatchCompilerConfig() {
    Proto::ProtoDataCompilerConfig config;
    config.ValidatesPatches = true; // a faulty patch could stop the servers, or lock out all players
    config.AssembliesForExpressionEnums = {"BrackwenSim", "BrackwenClient"};
    for (const char* context : {"Qz.Express.GlobalContext.Json", "Qz.Express.GlobalContext.Math",
                                "Brackwen.Sim.GlobalContexts.Env", "Qz.Core.Math.VectorExtensions"})
        config.TypesForExpressionGlobalContext.push_back(New<Core::Config::QzConfig>(JsonObject{{"type", context}}));
    return config;
}

ContentVersions::ContentVersions(Ref<GlobalContexts::Env> environment, GetDynamicHash getDynamicHash)
    : Trackers(New<DCCSegmentTracker_Multi>(std::move(getDynamicHash))), _types(Types::In("BrackwenSim")),
      _parser(New<DCCParser>(GetPatchCompilerConfig(), _types)) {
    _contexts->SetCustomCreateInstance<GlobalContexts::Env>([environment] { return environment; });
}

// Loads the content on demand, because no call needs all of it.
Ref<ProtoDataRoot> ContentVersions::Load() const {
    return ProtoDataRoot::LoadFromBinary(_compiledFile, _contexts, LoadType::Deferred);
}

void ContentVersions::SetStatic(std::vector<uint8_t> compiledFile, std::string staticHash) {
    if (staticHash.empty()) {
        QzLogger::LogError("ProtoDataSnapshot_Binary", "Hash saved is null or empty");
        staticHash = "empty_hash";
    }
    if (staticHash == _staticHash && Store->Has(_staticHash, "")) { // already loaded, and not removed since
        if (compiledFile != _compiledFile)
            QzLogger::LogError("ProtoDataSnapshot_Binary",
                               "The old content stays in use, because the new one has its hash '{0}'", staticHash);
        return;
    }
    const Ref<ProtoDataRoot> root = ProtoDataRoot::LoadFromBinary(compiledFile, _contexts, LoadType::Deferred);
    _compiledFile = std::move(compiledFile);
    _staticHash = std::move(staticHash);
    Store->Add(_staticHash, "", root);
    Store->SetDefault(_staticHash, "");
}

void ContentVersions::Add(const std::string& staticHash, const std::string& dynamicHash, HashToConfigs configs,
                          Segments fileHashToSegments) {
    if (staticHash != _staticHash)
        throw InvalidOperationException(Format("Static data with hash {0} not found on server", staticHash));
    const Ref<ProtoDataRoot> root = Load();
    DCCSegmentTracker tracker(std::move(fileHashToSegments));
    DSCFlow flow(_parser);
    flow.Init(root);
    flow.Execute(dynamicHash, std::move(configs), tracker);
    Store->Add(staticHash, dynamicHash, root);
    Trackers->Remove(dynamicHash);
    Trackers->Add(dynamicHash, std::move(tracker));
}

} // namespace Brackwen::Server
