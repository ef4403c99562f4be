#pragma once
// Services that content objects use while they are created from JSON. Each compilation has its own services.
//
//     void ProtoShopItem::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
//         ProtoObject::InitFromJsonNode(services, json);                         // reads the described fields
//         if (!_loot) services.RecordError("loot must be defined");
//     }
//
// Expressions are parsed while content is read, but compiled after all content has been created, because they may refer
// to any content. Costs and requirements don't specify the type that their expressions are evaluated for. They take it
// from the enclosing content:
//
//     const ExpressionScope scope(services, &TypeOf<IShopContext>());
//     json.GetValue("costs", _costs);                                       // Ref<AnyProtoCosts>
//
// A class that supports only one context specifies it in its description (DescribeFor in ProtoDescription.h).
#include "content/IValidationServices.h"
#include "content/JsonNode.h"
#include "expressions/Compiler.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/collections/HashSet.h"

namespace Qz::DeferredSim {

// The part of the compiler that creates content and finds it by its path.
class IProtoLocatingServices {
public:
    virtual ~IProtoLocatingServices() = default;
    // Creates an object of the class. If it is a ProtoIdentifiable, also registers it under the path.
    virtual Ref<Object> CreateProto(const Type& protoType, const std::string& protoPath) = 0;
    virtual bool Exists(int32_t protoID, const Type& protoType) const = 0;
    // Returns a reference to the content at this path. The content needn't exist yet.
    virtual AnyProtoRef MakeReference(const std::string& protoPath) = 0;
    // Returns the path that the id was computed from, or null if the path isn't known.
    virtual const std::string* FindProtoPath(int32_t protoID) const = 0;
};

// Marks a content class whose expressions are evaluated for an object of type `context`.
struct EvaluatedFor {
    const Type* context;
    static const Type* Of(const Type& contentClass); // null if the class isn't marked
};

class ProtoParsingServices : public IValidationServices {
public:
    ProtoParsingServices(IParseErrorHandler& errorHandler, Ref<Express::Compiler> expressionCompiler,
                         IProtoLocatingServices& protoLocatingServices);

    std::string AssetRootPath; // folder of the screens that content refers to; if empty, no screen is found

    IParseErrorHandler& ErrorHandler() override { return _errorHandler; }
    using IValidationServices::RequireReference;
    void RequireReference(const AnyProtoRef& ref, const Type& protoType, ResolveParam resolve) override;
    void ReportMissingReference(int32_t protoID) override;
    bool DoesAssetExist(const std::string& assetPath) const override;
    // Records an error: the value of the key `objectJsonName` must be an object of the same type as `intendedObject`.
    void RecordTypeError(std::string_view objectJsonName, const Object& intendedObject);

    Ref<Object> CreateProto(const Type& protoType, const std::string& protoPath) {
        return _protoLocatingServices.CreateProto(protoType, protoPath);
    }
    template<class T> Ref<T> CreateProto(const std::string& protoPath) {
        return CreateProto(TypeOf<T>(), protoPath).template Cast<T>();
    }
    AnyProtoRef MakeReference(const std::string& protoPath) { return _protoLocatingServices.MakeReference(protoPath); }
    // Like MakeReference(), but for a reference that was read from the JSON at `jsonPath`. RequireReadReferences()
    // checks the reference later.
    AnyProtoRef ReadReference(const std::string& jsonPath, const std::string& protoPath, const Type& protoType);
    // Reports references to content that doesn't exist, unless the content was already reported as missing.
    void RequireReadReferences();
    template<class T> ProtoRef<T> MakeReference(const std::string& protoPath) {
        const AnyProtoRef ref = MakeReference(protoPath);
        return {ref.ProtoID(), ref.Entry()};
    }

    // Initializes a new object from JSON. Its expressions are evaluated for the type that its class is marked with
    // (EvaluatedFor), or by default for the type that the enclosing content uses.
    void InitFromJson(Object& object, const JsonNode& json);

    // Returns null if the source can't be parsed, and records the errors under `path`. `expressionType` must be a
    // CompiledExpression.
    Ref<Express::ICompiledExpression> ParseExpression(const std::string& path, std::string_view source,
                                                      const Type& expressionType);
    template<class TContext, class TResult>
    bool TryParseExpression(const std::string& path, std::string_view source,
                            Ref<Express::CompiledExpression<TContext, TResult>>& expression) {
        using Expression = Express::CompiledExpression<TContext, TResult>;
        expression = ParseExpression(path, source, TypeOf<Expression>()).template Cast<Expression>();
        return static_cast<bool>(expression);
    }
    // Compiles all expressions that were parsed since the last call.
    void CompileExpressions();
    // Runs the action and records all errors, including those of expressions, under `path`. Returns false if there are
    // any.
    bool TryAction(const std::string& path, const std::function<void()>& action);

    // A step that runs after all content has been created. It receives the content at the paths in `dependencies`.
    using PostProcessingStep = std::function<void(const std::vector<Ref<ProtoIdentifiable>>&)>;
    void AddPostProcessingStep(std::vector<std::string> dependencies, PostProcessingStep step);
    void ExecutePostProcessingSteps();

    // Finds a type by its name without a namespace. Returns null if there is none.
    const Type* GetTypeByName(std::string_view name);

private:
    friend class ExpressionScope;

    struct ParsedExpression {
        std::string path;
        Ref<Express::ICompiledExpression> expression;
    };
    struct PostProcessing {
        std::string protoPath;
        std::vector<std::string> paths;
        std::vector<AnyProtoRef> dependencies;
        PostProcessingStep step;
    };

    struct UncheckedReference {
        std::string jsonPath;
        int32_t protoID;
        const Type* protoType;
    };

    void Execute(const PostProcessing& processing);

    IParseErrorHandler& _errorHandler;
    Ref<Express::Compiler> _expressionCompiler;
    IProtoLocatingServices& _protoLocatingServices;
    std::vector<ParsedExpression> _expressionsToCompile;
    std::vector<PostProcessing> _postProcessingSteps;
    std::vector<UncheckedReference> _uncheckedReferences;
    HashSet<int32_t> _missingProtoIDs;
    Dictionary<std::string, const Type*> _types;
    const Type* _expressionContext = nullptr;
};

// Sets the type that expressions are evaluated for if they don't specify one, for as long as the scope exists. A null
// `context` changes nothing.
class ExpressionScope {
public:
    ExpressionScope(ProtoParsingServices& services, const Type* context)
        : _services(services), _outer(services._expressionContext) {
        if (context) services._expressionContext = context;
    }
    ~ExpressionScope() { _services._expressionContext = _outer; }
    ExpressionScope(const ExpressionScope&) = delete;

private:
    ProtoParsingServices& _services;
    const Type* _outer;
};

} // namespace Qz::DeferredSim
