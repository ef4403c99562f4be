#pragma once
// The two bases of all that content is made of: content objects, which have a path, and the components that they are
// put together from. Both read, store and check themselves as ProtoDescription.h says.
//
//     class ProtoCheatResource : public ProtoObject {
//     public:
//         static void Describe(DescriptionOf<ProtoCheatResource>& type);
//
//         ProtoRef<ProtoResource> Resource;
//         int32_t Quantity = 0;
//     };
//
// Classes with more to them override the operations below, and call the base.
#include "content/IValidationServices.h"
#include "content/JsonNode.h"

namespace Qz::DeferredSim {

class ProtoParsingServices;

class IProtoParsed {
public:
    virtual ~IProtoParsed() = default;
    virtual void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) = 0;
};

// What is written as an array: it gets the elements.
class IProtoArrayOfObjectsParsed {
public:
    virtual ~IProtoArrayOfObjectsParsed() = default;
    virtual void InitFromJsonNode(ProtoParsingServices& services, const std::vector<JsonNode>& nodes) = 0;
};

class IProtoValidated {
public:
    virtual ~IProtoValidated() = default;
    // What is checked before this, some of which may be missing.
    virtual std::vector<Ref<IProtoValidated>> ProtosToValidate() = 0;
    virtual void Validate(IValidationServices& services) = 0;
};

class ProtoComponent : public Object, public IProtoParsed, public IProtoValidated {
public:
    static void Describe(DescriptionOf<ProtoComponent>& type);

    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override;
    void Validate(IValidationServices& services) override;
};

class ProtoObject : public ProtoIdentifiable, public IProtoParsed, public IProtoValidated {
public:
    static void Describe(DescriptionOf<ProtoObject>& type);

    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override;
    void Validate(IValidationServices& services) override;
};

} // namespace Qz::DeferredSim
