#pragma once
// The services that content objects use while they are made from their JSON. Each compile has services of its own.
//
//     void ProtoShopItem::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
//         ProtoObject::InitFromJsonNode(services, json);                         // reads the described fields
//         if (!_loot) services.RecordError("loot must be defined");
//     }
//
// Expressions are parsed while content is read, and compiled when all content exists, because they may refer to any
// content. An expression in costs or requirements doesn't say for which type it is evaluated. It takes the type from
// the content that it is part of:
//
//     const ExpressionScope scope(services, &TypeOf<IShopContext>());
//     json.GetValue("costs", _costs);                                       // Ref<AnyProtoCosts>
//
// A class that is for one context alone says so in its description (DescribeFor in ProtoDescription.h).
#include "content/IValidationServices.h"
#include "content/JsonNode.h"
#include "expressions/Compiler.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/collections/HashSet.h"

namespace Qz::DeferredSim {

// The compiler behind the services, which makes content and finds it by its path.
class IProtoLocatingServices {
public:
    virtual ~IProtoLocatingServices() = default;
    // Makes a new object of the class. If it is a ProtoIdentifiable, it is known by the path from then on.
    virtual Ref<Object> CreateProto(const Type& protoType, const std::string& protoPath) = 0;
    virtual bool Exists(int32_t protoID, const Type& protoType) const = 0;
    // The content needn't exist yet.
    virtual AnyProtoRef MakeReference(const std::string& protoPath) = 0;
    // The path that an id was made from; null if that isn't known.
    virtual const std::string* FindProtoPath(int32_t protoID) const = 0;
};

// Marks a content class: the expressions in it see an object of this type.
struct EvaluatedFor {
    const Type* context;
    static const Type* Of(const Type& contentClass); // null if the class isn't marked
};

class ProtoParsingServices : public IValidationServices {
public:
    ProtoParsingServices(IParseErrorHandler& errorHandler, Ref<Express::Compiler> expressionCompiler,
                         IProtoLocatingServices& protoLocatingServices);

    std::string AssetRootPath; // the folder of the screens that content names; if empty, no screen exists

    IParseErrorHandler& ErrorHandler() override { return _errorHandler; }
    using IValidationServices::RequireReference;
    void RequireReference(const AnyProtoRef& ref, const Type& protoType, ResolveParam resolve) override;
    void ReportMissingReference(int32_t protoID) override;
    bool DoesAssetExist(const std::string& assetPath) const override;
    // Records the error that the value at this key must be an object of the same type as `intendedObject`.
    void RecordTypeError(std::string_view objectJsonName, const Object& intendedObject);

    Ref<Object> CreateProto(const Type& protoType, const std::string& protoPath) {
        return _protoLocatingServices.CreateProto(protoType, protoPath);
    }
    template<class T> Ref<T> CreateProto(const std::string& protoPath) {
        return CreateProto(TypeOf<T>(), protoPath).template Cast<T>();
    }
    AnyProtoRef MakeReference(const std::string& protoPath) { return _protoLocatingServices.MakeReference(protoPath); }
    // The same for a reference in the JSON, at `jsonPath`. RequireReadReferences() checks it later.
    AnyProtoRef ReadReference(const std::string& jsonPath, const std::string& protoPath, const Type& protoType);
    // Reports the references that lead to no content, except for those that were already reported as missing.
    void RequireReadReferences();
    template<class T> ProtoRef<T> MakeReference(const std::string& protoPath) {
        const AnyProtoRef ref = MakeReference(protoPath);
        return {ref.ProtoID(), ref.Entry()};
    }

    // Reads a new object from its JSON. Its expressions are evaluated for the type that its class is marked with
    // (EvaluatedFor), or else for that of the content around it.
    void InitFromJson(Object& object, const JsonNode& json);

    // The result is null if the text can't be parsed; the errors are recorded under `path`. The expression's type is a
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
    // Runs the action and records its errors, and those of expressions, under `path`. The result is false if there are
    // any.
    bool TryAction(const std::string& path, const std::function<void()>& action);

    // The step runs when all content exists. It gets the content at the paths that it depends on.
    using PostProcessingStep = std::function<void(const std::vector<Ref<ProtoIdentifiable>>&)>;
    void AddPostProcessingStep(std::vector<std::string> dependencies, PostProcessingStep step);
    void ExecutePostProcessingSteps();

    // Finds a type by its name alone, whatever its namespace; null if there is none.
    const Type* GetTypeByName(std::string_view name);

private:
    friend class ExpressionScope;

    struct Parsed {
        std::string path;
        Ref<Express::ICompiledExpression> expression;
    };
    struct PostProcessing {
        std::string protoPath;
        std::vector<std::string> paths;
        std::vector<AnyProtoRef> dependencies;
        PostProcessingStep step;
    };

    struct Read {
        std::string jsonPath;
        int32_t protoID;
        const Type* protoType;
    };

    void Execute(const PostProcessing& processing);

    IParseErrorHandler& _errorHandler;
    Ref<Express::Compiler> _expressionCompiler;
    IProtoLocatingServices& _protoLocatingServices;
    std::vector<Parsed> _expressionsToCompile;
    std::vector<PostProcessing> _postProcessingSteps;
    std::vector<Read> _readReferences;
    HashSet<int32_t> _missing;
    Dictionary<std::string, const Type*> _types;
    const Type* _expressionContext = nullptr;
};

// While a scope exists, expressions that don't say for which type they are evaluated use `context`, unless it is null.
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
