#include "content/ProtoParsingServices.h"

#include "content/ProtoObject.h"
#include "runtime/io/Files.h"
#include "runtime/text/Strings.h"
#include "runtime/types/Types.h"

#include <algorithm>
#include <ranges>

namespace Qz::DeferredSim {

using Express::ICompiledExpression;

namespace {

// Sets the path that errors and warnings refer to, for as long as the scope exists.
class ProtoPathScope {
public:
    ProtoPathScope(IParseErrorHandler& handler, const std::string& path)
        : _handler(handler), _outerPath(handler.ProtoPath) {
        handler.ProtoPath = path;
    }
    ~ProtoPathScope() { _handler.ProtoPath = std::move(_outerPath); }
    ProtoPathScope(const ProtoPathScope&) = delete;

private:
    IParseErrorHandler& _handler;
    std::string _outerPath;
};

} // namespace

ProtoParsingServices::ProtoParsingServices(IParseErrorHandler& errorHandler, Ref<Express::Compiler> expressionCompiler,
                                           IProtoLocatingServices& protoLocatingServices)
    : _errorHandler(errorHandler), _expressionCompiler(std::move(expressionCompiler)),
      _protoLocatingServices(protoLocatingServices) {}

void ProtoParsingServices::RequireReference(const AnyProtoRef& ref, const Type& protoType, ResolveParam resolve) {
    if (resolve == ResolveParam::AllowNull && !ref.HasValue()) return;
    if (!_protoLocatingServices.Exists(ref.ProtoID(), protoType)) ReportMissingReference(ref.ProtoID());
}

AnyProtoRef ProtoParsingServices::ReadReference(const std::string& jsonPath, const std::string& protoPath,
                                                const Type& protoType) {
    const AnyProtoRef ref = MakeReference(protoPath);
    _uncheckedReferences.push_back({jsonPath, ref.ProtoID(), &protoType});
    return ref;
}

void ProtoParsingServices::RequireReadReferences() {
    const HashSet<int32_t> reportedIDs = _missingProtoIDs;
    for (const UncheckedReference& reference : std::exchange(_uncheckedReferences, {})) {
        const ProtoPathScope scope(_errorHandler, reference.jsonPath);
        if (!reportedIDs.Contains(reference.protoID) &&
            !_protoLocatingServices.Exists(reference.protoID, *reference.protoType))
            ReportMissingReference(reference.protoID);
    }
}

void ProtoParsingServices::ReportMissingReference(int32_t protoID) {
    _missingProtoIDs.Add(protoID);
    const std::string* path = _protoLocatingServices.FindProtoPath(protoID);
    RecordError("Missing proto reference: " + (path ? *path : Format("<unknown-path: {0}>", protoID)));
}

bool ProtoParsingServices::DoesAssetExist(const std::string& assetPath) const {
    return !AssetRootPath.empty() && FileExists(AssetRootPath + '/' + assetPath + ".json");
}

void ProtoParsingServices::RecordTypeError(std::string_view objectJsonName, const Object& intendedObject) {
    RecordError(Format("'{0}' must be defined as a type of '{1}' in data.", objectJsonName,
                       intendedObject.GetType().FullName()));
}

bool ProtoParsingServices::TryAction(const std::string& path, const std::function<void()>& action) {
    const ProtoPathScope scope(_errorHandler, path);
    Express::Diagnostics& diagnostics = _expressionCompiler->Diagnostics();
    diagnostics.ClearErrors();
    try {
        action();
    } catch (...) {
        if (!diagnostics.HasErrors()) diagnostics.LogException(std::current_exception());
    }
    for (const std::string& error : diagnostics.Errors()) RecordError(error);
    return !diagnostics.HasErrors();
}

const Type* EvaluatedFor::Of(const Type& contentClass) {
    const auto* mark = contentClass.FindMarkup<EvaluatedFor>(true);
    return mark ? mark->context : nullptr;
}

void ProtoParsingServices::InitFromJson(Object& object, const JsonNode& json) {
    const ExpressionScope scope(*this, EvaluatedFor::Of(object.GetType()));
    if (auto* parsed = dynamic_cast<IProtoParsed*>(&object))
        parsed->InitFromJsonNode(*this, json);
    else
        dynamic_cast<IProtoArrayOfObjectsParsed&>(object).InitFromJsonNode(*this, json.ChildNodesArray());
}

Ref<ICompiledExpression> ProtoParsingServices::ParseExpression(const std::string& path, std::string_view source,
                                                               const Type& expressionType) {
    Ref<ICompiledExpression> expression;
    const bool isParsed = TryAction(path, [&] {
        const auto made = expressionType.New().As<Ref<Express::CompiledExpressionBody>>();
        made->SetTree(_expressionCompiler->ParseTree(source), _expressionContext);
        expression = made;
    });
    if (!isParsed) return {};
    _expressionsToCompile.push_back({path, expression});
    return expression;
}

void ProtoParsingServices::CompileExpressions() {
    for (const ParsedExpression& parsed : std::exchange(_expressionsToCompile, {}))
        TryAction(parsed.path, [&] {
            const Express::ICompiledExpression& expression = *parsed.expression;
            _expressionCompiler->Compile(*parsed.expression);
            const Type* given = expression.ActualResultType();
            const Type* context = given ? EvaluatedFor::Of(*given) : nullptr;
            if (context && !expression.ContextType().IsA(*context))
                RecordError(Format("{0} can't be evaluated for a {1}", *given, expression.ContextType()));
        });
}

void ProtoParsingServices::AddPostProcessingStep(std::vector<std::string> dependencies, PostProcessingStep step) {
    PostProcessing& added = _postProcessingSteps.emplace_back();
    added.protoPath = _errorHandler.ProtoPath;
    for (const std::string& path : dependencies) added.dependencies.push_back(MakeReference(path));
    added.paths = std::move(dependencies);
    added.step = std::move(step);
}

void ProtoParsingServices::ExecutePostProcessingSteps() {
    for (const PostProcessing& processing : _postProcessingSteps) Execute(processing);
}

void ProtoParsingServices::Execute(const PostProcessing& processing) {
    const ProtoPathScope scope(_errorHandler, processing.protoPath);
    std::vector<Ref<ProtoIdentifiable>> protos;
    std::vector<std::string_view> missing;
    for (size_t i = 0; i < processing.paths.size(); ++i) {
        protos.push_back(RefTo(processing.dependencies[i].Find()));
        if (!protos.back()) missing.push_back(processing.paths[i]);
    }
    if (!missing.empty()) return RecordError("Failed to gather dependencies: " + Join(missing, ","));
    try {
        processing.step(protos);
    } catch (...) {
        RecordError(TextOf(std::current_exception()));
    }
}

const Type* ProtoParsingServices::GetTypeByName(std::string_view name) {
    if (const Type* const* known = _types.Find(name)) return *known;
    const auto all = std::views::reverse(Types::All());
    const auto found = std::ranges::find_if(all, [&](const Type* type) { return type->Name() == name; });
    return _types[name] = found == all.end() ? nullptr : *found;
}

} // namespace Qz::DeferredSim
