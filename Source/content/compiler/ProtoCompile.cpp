#include "content/compiler/ProtoCompile.h"

#include "content/JsonReading.h"
#include "content/ProtoObject.h"
#include "content/compiler/DelayedProtoLiteralProvider.h"
#include "content/compiler/ICustomProtoCollection.h"
#include "content/compiler/IProtoGenerated.h"
#include "content/compiler/ProtoSources.h"
#include "core/logging/QzLogger.h"
#include "expressions/grammar/GrammarSyntaxParser.h"
#include "runtime/text/Strings.h"

#include <iostream>

namespace Brackwen::Sim::Proto {

namespace {

// Resolves the paths in expressions to content of the same version.
class ProtoLiterals final : public Object, public QzExpressCompiler::IDelayedProtoLiteralFactory {
public:
    explicit ProtoLiterals(ProtoDataRoot& root) : _root(root) {}
    bool TryResolveDelayedProtoLiteral(const std::string& protoPath,
                                       Ref<Express::IDelayedLiteralProvider>& provider) override {
        const int32_t protoID = ProtoIDGen::FromPath(protoPath);
        provider = New<DelayedProtoLiteralProvider>(protoPath, AnyProtoRef(protoID, _root.EntryOf(protoID)));
        return true;
    }

private:
    ProtoDataRoot& _root;
};

Ref<Express::Compiler> MakeExpressionCompiler(const ProtoDataCompilerConfig& config, ProtoDataRoot& root) {
    const auto enums = New<Express::EnumRegistry>();
    Express::EnumRegistry::Duplicates duplicates;
    enums->Initialize(config.AssembliesForExpressionEnums, &duplicates);
    if (root.Count() == 0) // the warnings aren't repeated for patches
        for (const auto& [first, second] : duplicates)
            QzLogger::LogWarning("ProtoData", "Duplicate enum name: {0} and {1}", first, second);
    return QzExpressCompiler::CreateExpressCompiler(New<ProtoLiterals>(root), root.InspectionTableRegistry(), enums);
}

} // namespace

void ContextualErrorHandler::RecordWarning(std::string_view text) { std::cout << ProtoPath << ": " << text << '\n'; }
void ContextualErrorHandler::RecordError(std::string_view text) {
    RecordWarning(text);
    faultyPaths.Add(ProtoPath);
}

ProtoCompile::ProtoCompile(const ProtoDataCompilerConfig& config, const ProtoTypeRegistry& types, ProtoDataRoot& root,
                           ProtoChanges& changes)
    : _types(types), _root(root), _changes(changes),
      _services(_errorHandler, MakeExpressionCompiler(config, root), *this) {
    _services.AssetRootPath = config.AssetRootDir;
}

void ProtoCompile::RecordErrorsIn(const std::string& path, const std::function<void()>& action) {
    _errorHandler.ProtoPath = path;
    _attemptedPaths.Add(path);
    try {
        action();
    } catch (...) {
        _errorHandler.RecordError(TextOf(std::current_exception()));
    }
}

void ProtoCompile::MakeContent(ProtoRawData& rawData, const HashSet<std::string>& leftOut) {
    _incomplete = ResolveImports(rawData);
    const auto make = [&](const Type* type, const Ref<AnyProtoCollection>& collection, const ProtoIDGen& path,
                          const JsonValue& value) {
        if (!leftOut.Contains(path.Path())) MakeEntry(type, collection, path, value);
    };
    Dictionary<std::string, Ref<AnyProtoCollection>> collections;
    for (const auto& [name, category] : rawData.CategoryRawData()) collections[name] = MakeCollection(name);

    for (const auto& [name, category] : rawData.CategoryRawData())
        for (const auto& [entry, file] : category.Entries)
            make(_types.GetProtoTypeForCategory(name), collections[name], ProtoIDGen(name).AppendNode(entry),
                 file->GetCategoryEntry(name, entry));
    for (const auto& [instance, file] : rawData.InstanceRawData())
        make(_types.GetProtoTypeForInstanceID(instance),
             instance.category.empty() ? nullptr : collections[instance.category], ProtoIDGen(instance.ToString()),
             file->GetInstance(instance));
    MakeGenerated();
}

Ref<AnyProtoCollection> ProtoCompile::MakeCollection(const std::string& category) {
    _errorHandler.ProtoPath = category;
    if (auto known = _root.GetOrDefaultByID<AnyProtoCollection>(ProtoIDGen::FromPath(category))) return known;
    const auto collection = CreateProto(*_types.GetCollectionType(category), category).Cast<AnyProtoCollection>();
    _made.push_back(collection);
    return collection;
}

void ProtoCompile::MakeEntry(const Type* type, const Ref<AnyProtoCollection>& collection, const ProtoIDGen& path,
                             const JsonValue& value) {
    if (const auto* object = value.TryAs<JsonObject>(); object && object->Contains(JsonReading::cTemplateKey)) return;
    RecordErrorsIn(path.Path(), [&] {
        if (_incomplete.Contains(path.Path()))
            _errorHandler.RecordError("An entry that it imports, directly or through others, doesn't exist.");
        const Ref<ProtoIdentifiable> proto = ReadEntry(type, collection.Get(), path, value);
        if (!proto) return;
        _made.push_back(proto);
        if (collection) _changes.AddTo(*collection, proto, path.Path());
    });
}

Ref<ProtoIdentifiable> ProtoCompile::ReadEntry(const Type* type, AnyProtoCollection* collection, const ProtoIDGen& path,
                                               const JsonValue& value) {
    JsonReading reading(&_services);
    const JsonNode json(value, path.Path(), &reading);
    Ref<ProtoIdentifiable> proto;
    if (auto* custom = dynamic_cast<ICustomProtoCollection*>(collection)) {
        proto = custom->TryMakeEntry(path, json);
    } else {
        if (json.IsNullData()) throw InvalidCastException("Expected json value to be a Object or Array");
        proto = CreateProto(*type, path.Path()).Cast<ProtoIdentifiable>();
        _services.InitFromJson(*proto, json);
    }
    reading.RequireAllUsed(json);
    return proto;
}

void ProtoCompile::MakeGenerated() {
    std::vector<ProtoGeneratedEntry> pending = _types.GetGeneratedEntries();
    while (!pending.empty()) {
        const size_t made =
            std::erase_if(pending, [&](const ProtoGeneratedEntry& entry) { return TryGenerate(entry); });
        if (made != 0) continue;
        std::string message = "The following generated protos were missing dependencies:";
        for (const ProtoGeneratedEntry& entry : pending) {
            std::vector<std::string> missing = entry.DependedUponPaths;
            std::erase_if(missing,
                          [&](const std::string& path) { return _root.GetTypeByID(ProtoIDGen::FromPath(path)); });
            message +=
                Format("\n({0}){1} - missing: {2}", entry.ProtoType->Name(), entry.ProtoPath, Join(missing, ","));
        }
        throw InvalidOperationException(message);
    }
}

bool ProtoCompile::TryGenerate(const ProtoGeneratedEntry& entry) {
    std::vector<Ref<ProtoIdentifiable>> dependencies;
    for (const std::string& path : entry.DependedUponPaths) {
        dependencies.push_back(_root.GetOrDefaultByID<ProtoIdentifiable>(ProtoIDGen::FromPath(path)));
        if (!dependencies.back()) return false;
    }
    RecordErrorsIn(entry.ProtoPath, [&] {
        const Ref<Object> proto = CreateProto(*entry.ProtoType, entry.ProtoPath);
        _made.push_back(proto.Cast<ProtoIdentifiable>());
        proto.Cast<IProtoGenerated>()->InitFromDependencies(dependencies);
    });
    return true;
}

void ProtoCompile::Validate() {
    for (const Ref<ProtoIdentifiable>& proto : _made) {
        _errorHandler.ProtoPath = proto->ProtoPath();
        if (const auto validated = proto.As<IProtoValidated>()) Validate(validated);
    }
    _services.RequireReadReferences();
}

void ProtoCompile::Validate(const Ref<IProtoValidated>& proto) {
    if (!proto || !_validated.Add(proto)) return;
    RecordErrorsIn(std::string(_errorHandler.ProtoPath), [&] {
        for (const Ref<IProtoValidated>& part : proto->ProtosToValidate()) Validate(part);
        proto->Validate(_services);
    });
}

void ProtoCompile::Finish() {
    _services.CompileExpressions();
    _services.ExecutePostProcessingSteps();
}

HashSet<std::string> ProtoCompile::FindFaulty() const {
    HashSet<std::string> faulty;
    for (std::string path : _errorHandler.faultyPaths) {
        while (!path.empty() && !_attemptedPaths.Contains(path)) {
            const size_t end = path.find_last_of(".[");
            path.resize(end == std::string::npos ? 0 : end);
        }
        faulty.Add(std::move(path));
    }
    return faulty;
}

Ref<Object> ProtoCompile::CreateProto(const Type& protoType, const std::string& protoPath) {
    const Ref<Object> object = protoType.New().As<Ref<Object>>();
    const auto proto = object.As<ProtoIdentifiable>();
    if (!proto) return object;
    proto->SetIdentity(ProtoIDGen::FromPath(protoPath), protoPath);
    const Ref<ProtoIdentifiable> known = _root.GetOrDefaultByID<ProtoIdentifiable>(proto->ProtoID());
    if (known && (_changes.Contains(proto->ProtoID()) || known->ProtoPath() != protoPath))
        throw DuplicatedProtoIdException(Format("ProtoID hashing collision for '{0}'. Incoming: {1}, Existing: {2}",
                                                proto->ProtoID(), protoPath, known->ProtoPath()));
    _changes.Add(proto, _errorHandler.ProtoPath);
    return object;
}

bool ProtoCompile::Exists(int32_t protoID, const Type& protoType) const {
    const Type* type = _root.GetTypeByID(protoID);
    return type && type->IsA(protoType);
}

AnyProtoRef ProtoCompile::MakeReference(const std::string& protoPath) {
    const int32_t protoID = ProtoIDGen::FromPath(protoPath);
    _paths.TryAdd(protoID, protoPath);
    return {protoID, _root.EntryOf(protoID)};
}

} // namespace Brackwen::Sim::Proto
