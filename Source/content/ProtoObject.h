#pragma once
// Content consists of content objects (ProtoObject), which have a path, and of the components inside them
// (ProtoComponent). Both are read, stored and validated according to the description of their fields: see
// ProtoDescription.h.
//
//     class ProtoCheatResource : public ProtoObject {
//     public:
//         static void Describe(DescriptionOf<ProtoCheatResource>& type);
//
//         ProtoRef<ProtoResource> Resource;
//         int32_t Quantity = 0;
//     };
//
// A class that needs more overrides the functions below and calls the base class's implementation.
#include "content/IValidationServices.h"
#include "content/JsonNode.h"

namespace Qz::DeferredSim {

class ProtoParsingServices;

class IProtoParsed {
public:
    virtual ~IProtoParsed() = default;
    virtual void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) = 0;
};

// The counterpart of IProtoParsed for classes that are written as an array in JSON. `nodes` are the array's elements.
class IProtoArrayOfObjectsParsed {
public:
    virtual ~IProtoArrayOfObjectsParsed() = default;
    virtual void InitFromJsonNode(ProtoParsingServices& services, const std::vector<JsonNode>& nodes) = 0;
};

class IProtoValidated {
public:
    virtual ~IProtoValidated() = default;
    // Returns the parts that are validated before the object itself. Null parts are skipped.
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
