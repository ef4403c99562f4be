#pragma once
// A single run of the compiler. Only ProtoDataCompiler.cpp uses this header.
#include "content/ProtoParsingServices.h"
#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoIDGen.h"

namespace Brackwen::Sim::Proto {

// Prints errors and warnings, and records which content has errors.
struct ContextualErrorHandler final : IParseErrorHandler {
    void RecordWarning(std::string_view text) override;
    void RecordError(std::string_view text) override;

    HashSet<std::string> faultyPaths; // paths of content objects, or of their parts, that have errors
};

// Treats all screens as existing if AssetRootPath is empty, because games and servers compile patches without the
// screens' files.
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

    void MakeContent(ProtoRawData& rawData, const HashSet<std::string>& leftOut = {}); // skips the paths in `leftOut`
    void Validate();
    // Compiles the expressions and runs the post-processing steps.
    void Finish();

    bool HasErrors() const { return !_errorHandler.faultyPaths.IsEmpty(); }
    // Returns the paths of the content objects that have errors, including errors in their parts.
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
    void RecordErrorsIn(const std::string& path, const std::function<void()>& action);

    const ProtoTypeRegistry& _types;
    ProtoDataRoot& _root;
    ProtoChanges& _changes;
    ContextualErrorHandler _errorHandler;
    CompilerServices _services;

    std::vector<Ref<ProtoIdentifiable>> _made; // all objects that aren't part of another object, in order of creation
    HashSet<std::string> _attemptedPaths;      // paths of all objects that the compiler has tried to create
    HashSet<std::string> _incomplete;          // paths of entries whose imports are missing
    HashSet<Ref<IProtoValidated>> _validated;
    Dictionary<int32_t, std::string> _paths; // the path of each referenced id
};

} // namespace Brackwen::Sim::Proto
