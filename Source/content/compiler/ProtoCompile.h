#pragma once
// One run of the compiler: what ProtoDataCompiler.cpp needs while it makes content objects.
#include "content/ProtoParsingServices.h"
#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoIDGen.h"

namespace Brackwen::Sim::Proto {

// Prints what it is told.
struct ContextualErrorHandler final : IParseErrorHandler {
    void RecordWarning(std::string_view text) override;
    void RecordError(std::string_view text) override;

    HashSet<std::string> faultyPaths; // of content objects, and of what is in them
};

class ProtoCompile final : private IProtoLocatingServices {
public:
    ProtoCompile(const ProtoDataCompilerConfig& config, const ProtoTypeRegistry& types, ProtoDataRoot& root,
                 ProtoChanges& changes);

    void MakeContent(ProtoRawData& rawData);
    void Validate();
    // Expressions, and what has to wait until all content is there.
    void Finish();

    bool HasErrors() const { return !_errorHandler.faultyPaths.IsEmpty(); }
    // The paths of the content objects that something is wrong with, or with a part of them.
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
    ProtoParsingServices _services;

    std::vector<Ref<ProtoIdentifiable>> _made; // in order, without their parts
    HashSet<std::string> _madePaths;           // also of those that couldn't be made
    HashSet<Ref<IProtoValidated>> _validated;
    Dictionary<int32_t, std::string> _paths; // of everything that was referred to
};

} // namespace Brackwen::Sim::Proto
