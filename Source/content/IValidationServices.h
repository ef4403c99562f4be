#pragma once
// Services for content objects that validate themselves, once all content has been created.
//
//     void ProtoShopItem::Validate(IValidationServices& services) {
//         ProtoObject::Validate(services);                                       // checks the described fields
//         services.RequireReferences(_suppress, ResolveParam::AllowNull);
//         if (_rolls < 0) services.RecordError("Value for 'potential_rolls' must be >= 0.");
//     }
#include "content/ProtoRef.h"
#include "content/ResolveParam.h"

namespace Qz::DeferredSim {

// Receives warnings and errors about content. A single error makes the compilation fail.
class IParseErrorHandler {
public:
    virtual ~IParseErrorHandler() = default;
    virtual void RecordWarning(std::string_view text) = 0;
    virtual void RecordError(std::string_view text) = 0;

    std::string ProtoPath; // path of the content that the messages refer to
};

class IValidationServices {
public:
    virtual ~IValidationServices() = default;

    virtual IParseErrorHandler& ErrorHandler() = 0;
    virtual void RequireReference(const AnyProtoRef& ref, const Type& protoType, ResolveParam resolve) = 0;
    virtual void ReportMissingReference(int32_t protoID) = 0;
    virtual bool DoesAssetExist(const std::string& assetPath) const = 0;

    void RecordError(std::string_view error) { ErrorHandler().RecordError(error); }
    template<class T> void RequireReference(const ProtoRef<T>& ref, ResolveParam resolve = ResolveParam::NoNull) {
        RequireReference(ref, TypeOf<T>(), resolve);
    }
    template<class Refs> void RequireReferences(const Refs& refs, ResolveParam resolve = ResolveParam::NoNull) {
        for (const auto& ref : refs) RequireReference(ref, resolve);
    }
};

} // namespace Qz::DeferredSim
