#pragma once
// What content classes work with while they are made of their JSON: one for each compile.
//
//     void ProtoShopItem::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
//         ProtoObject::InitFromJsonNode(services, json);                         // what its keys say
//         if (!_loot) services.RecordError("loot must be defined");
//     }
//
// Expressions are parsed while content is read, and compiled when all content exists, for they may name any of it.
// Those that don't say themselves what they are evaluated for, as in costs and requirements, take that from what they
// are part of:
//
//     const ExpressionScope scope(services, &TypeOf<IShopContext>());
//     json.GetValue("costs", _costs);                                       // Ref<AnyProtoCosts>
//
// A class that is for one context alone says so in its description (DescribeFor in ProtoDescription.h).
#include "content/IValidationServices.h"
#include "content/JsonNode.h"
#include "expressions/Compiler.h"
#include "runtime/collections/Dictionary.h"

namespace Qz::DeferredSim {

// Makes and finds content by path.
class IProtoLocatingServices {
public:
    virtual ~IProtoLocatingServices() = default;
    // A new object of the class, which is known by the path if it is a ProtoIdentifiable.
    virtual Ref<Object> CreateProto(const Type& protoType, const std::string& protoPath) = 0;
    virtual bool Exists(int32_t protoID, const Type& protoType) const = 0;
    // Also to content that doesn't exist yet.
    virtual AnyProtoRef MakeReference(const std::string& protoPath) = 0;
    // What an id was made of; null if nobody knows.
    virtual const std::string* FindProtoPath(int32_t protoID) const = 0;
};

// Marks a content class: the expressions in it see an object of this type.
struct EvaluatedFor {
    const Type* context;
    static const Type* Of(const Type& contentClass); // null if the class leaves it open
};

class ProtoParsingServices : public IValidationServices {
public:
    ProtoParsingServices(IParseErrorHandler& errorHandler, Ref<Express::Compiler> expressionCompiler,
                         IProtoLocatingServices& protoLocatingServices);

    std::string AssetRootPath; // none: no asset exists

    IParseErrorHandler& ErrorHandler() override { return _errorHandler; }
    using IValidationServices::RequireReference;
    void RequireReference(const AnyProtoRef& ref, const Type& protoType, ResolveParam resolve) override;
    void ReportMissingReference(int32_t protoID) override;
    bool DoesAssetExist(const std::string& assetPath) const override;
    // Content has the wrong kind of value for something that is named by a type.
    void RecordTypeError(std::string_view objectJsonName, const Object& intendedObject);

    Ref<Object> CreateProto(const Type& protoType, const std::string& protoPath) {
        return _protoLocatingServices.CreateProto(protoType, protoPath);
    }
    template<class T> Ref<T> CreateProto(const std::string& protoPath) {
        return CreateProto(TypeOf<T>(), protoPath).template Cast<T>();
    }
    AnyProtoRef MakeReference(const std::string& protoPath) { return _protoLocatingServices.MakeReference(protoPath); }
    template<class T> ProtoRef<T> MakeReference(const std::string& protoPath) {
        const AnyProtoRef ref = MakeReference(protoPath);
        return {ref.ProtoID(), ref.Entry()};
    }

    // Lets a new object read itself, with the expressions in it for what its class says, or else for what surrounds it.
    void InitFromJson(Object& object, const JsonNode& json);

    // Empty if the text can't be parsed; the errors are recorded under `path`. The type is a CompiledExpression.
    Ref<Express::ICompiledExpression> ParseExpression(const std::string& path, std::string_view source,
                                                      const Type& expressionType);
    template<class TContext, class TResult>
    bool TryParseExpression(const std::string& path, std::string_view source,
                            Ref<Express::CompiledExpression<TContext, TResult>>& expression) {
        using Expression = Express::CompiledExpression<TContext, TResult>;
        expression = ParseExpression(path, source, TypeOf<Expression>()).template Cast<Expression>();
        return static_cast<bool>(expression);
    }
    // All that were parsed since the last call.
    void CompileExpressions();
    // Runs it with the errors recorded under `path`, those of expressions too. Gives false if there are any.
    bool TryAction(const std::string& path, const std::function<void()>& action);

    // The step runs when all content exists, and gets what is at the paths.
    using PostProcessingStep = std::function<void(const std::vector<Ref<ProtoIdentifiable>>&)>;
    void AddPostProcessingStep(std::vector<std::string> dependencies, PostProcessingStep step);
    void ExecutePostProcessingSteps();

    // By its name alone, whatever its namespace; null if there is none.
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

    void Execute(const PostProcessing& processing);

    IParseErrorHandler& _errorHandler;
    Ref<Express::Compiler> _expressionCompiler;
    IProtoLocatingServices& _protoLocatingServices;
    std::vector<Parsed> _expressionsToCompile;
    std::vector<PostProcessing> _postProcessingSteps;
    Dictionary<std::string, const Type*> _types;
    const Type* _expressionContext = nullptr;
};

// While it lives, expressions that don't say themselves what they are evaluated for are for objects of this type. Null
// changes nothing.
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
