#pragma once
// The compiler makes content objects from their sources.
//
//     ProtoDataCompiler compiler(ProtoDataCompilerConfig(*appConfig->GetValueAsBuildConfig("protoCompiler")), types);
//     Ref<ProtoDataRoot> root = compiler.Compile();                    // null if there were errors
//
//     ProtoRawData patch;                                              // ProtoSources.h
//     AddSource("a1b2", document, compiler.Types(), patch);
//     ProtoChanges changes(*root);
//     compiler.CompileAndAdd(patch, *root, changes);
//
// Errors are printed, each with the path of the content that it is about. The compiler continues after an error, so
// that it finds all of them.
#include "content/compiler/ProtoChanges.h"
#include "content/compiler/ProtoRawData.h"
#include "content/compiler/ProtoTypeRegistry.h"
#include "core/config/QzConfig.h"

namespace Brackwen::Sim::Proto {

QZ_EXCEPTION(DuplicatedProtoIdException, InvalidOperationException, "Two content objects have the same id.");

struct ProtoDataCompilerConfig {
    ProtoDataCompilerConfig() = default;
    // Paths that don't begin with "/" are taken from `appDataPath`.
    explicit ProtoDataCompilerConfig(const Config::QzConfig& config, const std::string& appDataPath = {});

    std::string SourceDir;                                 // "ProtoDataSourceDir"
    std::string AssetRootDir;                              // "AssetSourceDir"
    std::vector<std::string> AssembliesForExpressionEnums; // libraries whose enumerations expressions can name
    std::vector<Ref<Config::QzConfig>> TypesForExpressionGlobalContext; // see InspectionTableRegistry.h
    bool ValidatesPatches = false; // whether patches are checked as strictly as a whole version
};

class ProtoDataCompiler {
public:
    // The types must outlive the compiler.
    ProtoDataCompiler(ProtoDataCompilerConfig config, const ProtoTypeRegistry& types)
        : _config(std::move(config)), _types(types) {}

    const ProtoTypeRegistry& Types() const noexcept { return _types; }

    // Makes a new version from all sources, or from the given ones. Returns null if there are errors.
    Ref<ProtoDataRoot> Compile() const;
    Ref<ProtoDataRoot> Compile(ProtoRawData& rawData) const;
    // Adds the content of the sources to a version, in place of content with the same paths. Content with errors is
    // left out, and so is any that needs it. Then the former content stays, and the result is false.
    bool CompileAndAdd(ProtoRawData& rawData, ProtoDataRoot& root, ProtoChanges& changes) const;

private:
    ProtoDataCompilerConfig _config;
    const ProtoTypeRegistry& _types;
};

} // namespace Brackwen::Sim::Proto
