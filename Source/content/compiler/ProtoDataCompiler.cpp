#include "content/compiler/ProtoDataCompiler.h"

#include "content/compiler/ProtoCompile.h"
#include "content/compiler/ProtoSources.h"
#include "core/logging/QzLogger.h"

#include <chrono>

namespace Brackwen::Sim::Proto {

static std::string MakeAbsolute(const std::string& path, const std::string& appDataPath) {
    return path.starts_with('/') ? path : appDataPath + '/' + path;
}

ProtoDataCompilerConfig::ProtoDataCompilerConfig(const Config::QzConfig& config, const std::string& appDataPath) {
    const auto sources = config.GetValue<std::optional<std::string>>("ProtoDataSourceDir");
    if (!sources) throw InvalidOperationException("The compiler's configuration has no ProtoDataSourceDir.");
    SourceDir = MakeAbsolute(*sources, appDataPath);
    const auto assets = config.GetValue<std::string>("AssetSourceDir");
    AssetRootDir = assets.empty() ? appDataPath : MakeAbsolute(assets, appDataPath);
    if (auto libraries = config.GetValueAsList<std::string>("AssembliesForExpressionEnums"))
        AssembliesForExpressionEnums = std::move(*libraries);
    if (auto contexts = config.GetValueAsBuildConfigList("TypesForExpressionGlobalContext"))
        TypesForExpressionGlobalContext = std::move(*contexts);
}

Ref<ProtoDataRoot> ProtoDataCompiler::Compile() const {
    const auto start = std::chrono::steady_clock::now();
    ProtoRawData rawData;
    ReadSources(_config.SourceDir, _types, rawData);
    Ref<ProtoDataRoot> root = Compile(rawData);
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    if (root)
        QzLogger::LogNormal("ProtoData", "Proto Data compilation - Parsing - Took {0:0.00} seconds", taken.count());
    return root;
}

Ref<ProtoDataRoot> ProtoDataCompiler::Compile(ProtoRawData& rawData) const {
    auto root = New<ProtoDataRoot>(New<Express::InspectionTableRegistry>(New<Express::ContextResolver>(),
                                                                         _config.TypesForExpressionGlobalContext));
    ProtoChanges changes(*root);
    ProtoCompile compile(_config, _types, *root, changes);
    compile.MakeContent(rawData);
    compile.Validate();
    compile.Finish();
    return compile.HasErrors() ? nullptr : root;
}

bool ProtoDataCompiler::CompileAndAdd(ProtoRawData& rawData, ProtoDataRoot& root, ProtoChanges& changes) const {
    Express::InspectionTableRegistry& registry = *root.InspectionTableRegistry();
    if (registry.GlobalContexts().empty())
        registry.InitGlobalContexts(New<Express::ContextResolver>(), _config.TypesForExpressionGlobalContext);
    for (HashSet<std::string> leftOut;;) {
        ProtoCompile compile(_config, _types, root, changes);
        compile.MakeContent(rawData, leftOut);
        if (_config.ValidatesPatches) compile.Validate();
        compile.Finish();
        if (!compile.HasErrors()) return leftOut.IsEmpty();
        // Other content may depend on the faulty content, so the rest is recompiled until there are no new errors.
        const HashSet<std::string> faulty = compile.FindFaulty();
        bool leavesOutMore = false;
        for (const std::string& path : faulty) leavesOutMore |= leftOut.Add(path);
        if (!leavesOutMore) {
            changes.UndoFor(faulty);
            return false;
        }
        changes.Undo();
    }
}

} // namespace Brackwen::Sim::Proto
