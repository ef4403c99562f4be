#pragma once
// What content classes work with while they are made of their JSON: one for each compile.
//
//     void ProtoShopItem::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
//         ProtoObject::InitFromJsonNode(services, json);                         // what its keys say
//         if (!_loot) services.RecordError("loot must be defined");
//     }
//
// Expressions are parsed while content is read, and compiled when all content exists, for they may name any of it.
#include "QzDeferredSim/content/IValidationServices.h"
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
};

} // namespace Qz::DeferredSim
