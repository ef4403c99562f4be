#pragma once
// One run of the compiler: what ProtoDataCompiler.cpp needs while it makes content objects.
#include "content/ProtoParsingServices.h"
#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoIDGen.h"

namespace Brackwen::Sim::Proto {

// Prints errors and warnings, and remembers which content had errors.
struct ContextualErrorHandler final : IParseErrorHandler {
    void RecordWarning(std::string_view text) override;
    void RecordError(std::string_view text) override;

    HashSet<std::string> faultyPaths; // the paths of content objects with errors, or of their parts
};

// If AssetRootPath is empty, all screens count as existing: games and servers compile patches without the screens'
// files.
class CompilerServices final : public ProtoParsingServices {
public:
    using ProtoParsingServices::ProtoParsingServices;
    bool DoesAssetExist(const std::string& assetPath) const override {
        return AssetRootPath.empty() || ProtoParsingServices::DoesAssetExist(assetPath);
    }
};

class ProtoCompile final : private IProtoLocatingServices {
public:
    ProtoCompile(const ProtoDataCompilerConfig& config, const ProtoTypeRegistry& types, ProtoDataRoot& root,
                 ProtoChanges& changes);

    void MakeContent(ProtoRawData& rawData, const HashSet<std::string>& leftOut = {}); // `leftOut` has paths
    void Validate();
    // Compiles the expressions, and runs the post-processing steps.
    void Finish();

    bool HasErrors() const { return !_errorHandler.faultyPaths.IsEmpty(); }
    // The paths of the content objects that have an error in themselves or in a part.
    HashSet<std::string> FindFaulty() const;

private:
    Ref<Object> CreateProto(const Type& protoType, const std::string& protoPath) override;
    bool Exists(int32_t protoID, const Type& protoType) const override;
    AnyProtoRef MakeReference(const std::string& protoPath) override;
    const std::string* FindProtoPath(int32_t protoID) const override { return _paths.Find(protoID); }

    Ref<AnyProtoCollection> MakeCollection(const std::string& category);
    void MakeEntry(const Type* type, const Ref<AnyProtoCollection>& collection, const ProtoIDGen& path,
                   const JsonValue& value);
    Ref<ProtoIdentifiable> ReadEntry(const Type* type, AnyProtoCollection* collection, const ProtoIDGen& path,
                                     const JsonValue& value);
    void MakeGenerated();
    bool TryGenerate(const ProtoGeneratedEntry& entry);
    void Validate(const Ref<IProtoValidated>& proto);
    void Guard(const std::string& path, const std::function<void()>& action);

    const ProtoTypeRegistry& _types;
    ProtoDataRoot& _root;
    ProtoChanges& _changes;
    ContextualErrorHandler _errorHandler;
    CompilerServices _services;

    std::vector<Ref<ProtoIdentifiable>> _made; // all objects that aren't part of another, in order
    HashSet<std::string> _madePaths;           // the paths of these, and of objects that couldn't be made
    HashSet<std::string> _incomplete;          // the paths of entries that lack what they import
    HashSet<Ref<IProtoValidated>> _validated;
    Dictionary<int32_t, std::string> _paths; // the path of each id that was referred to
};

} // namespace Brackwen::Sim::Proto
