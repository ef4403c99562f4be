#pragma once
// Compiles content objects from their source files.
//
//     ProtoDataCompiler compiler(ProtoDataCompilerConfig(*appConfig->GetValueAsBuildConfig("protoCompiler")), types);
//     Ref<ProtoDataRoot> root = compiler.Compile();                    // null if there were errors
//
//     ProtoRawData patch;                                              // ProtoSources.h
//     AddSource("a1b2", document, compiler.Types(), patch);
//     ProtoChanges changes(*root);
//     compiler.CompileAndAdd(patch, *root, changes);
//
// Errors are printed with the path of the content that they refer to. The compiler continues after an error, so that it
// finds all of them.
#include "content/compiler/ProtoChanges.h"
#include "content/compiler/ProtoRawData.h"
#include "content/compiler/ProtoTypeRegistry.h"
#include "core/config/QzConfig.h"

namespace Brackwen::Sim::Proto {

QZ_EXCEPTION(DuplicatedProtoIdException, InvalidOperationException, "Two content objects have the same id.");

struct ProtoDataCompilerConfig {
    ProtoDataCompilerConfig() = default;
    // Relative paths are resolved against `appDataPath`.
    explicit ProtoDataCompilerConfig(const Config::QzConfig& config, const std::string& appDataPath = {});

    std::string SourceDir;                                 // configured as "ProtoDataSourceDir"
    std::string AssetRootDir;                              // configured as "AssetSourceDir"
    std::vector<std::string> AssembliesForExpressionEnums; // libraries whose enumerations expressions can use
    std::vector<Ref<Config::QzConfig>> TypesForExpressionGlobalContext; // see InspectionTableRegistry.h
    bool ValidatesPatches = false; // whether patches are checked as strictly as a complete version
};

class ProtoDataCompiler {
public:
    // `types` must outlive the compiler.
    ProtoDataCompiler(ProtoDataCompilerConfig config, const ProtoTypeRegistry& types)
        : _config(std::move(config)), _types(types) {}

    const ProtoTypeRegistry& Types() const noexcept { return _types; }

    // Compiles a new version from all source files, or from `rawData`. Returns null if there are errors.
    Ref<ProtoDataRoot> Compile() const;
    Ref<ProtoDataRoot> Compile(ProtoRawData& rawData) const;
    // Compiles the sources and adds their content to `root`, replacing content with the same paths. Content with errors
    // is skipped, and so is content that depends on it. In that case, the previous content is kept, and the function
    // returns false.
    bool CompileAndAdd(ProtoRawData& rawData, ProtoDataRoot& root, ProtoChanges& changes) const;

private:
    ProtoDataCompilerConfig _config;
    const ProtoTypeRegistry& _types;
};

} // namespace Brackwen::Sim::Proto
