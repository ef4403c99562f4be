#pragma once
// Content consists of content objects (ProtoObject), which have a path, and of the components in them (ProtoComponent).
// Both are read, stored and checked by the description of their fields: see ProtoDescription.h.
//
//     class ProtoCheatResource : public ProtoObject {
//     public:
//         static void Describe(DescriptionOf<ProtoCheatResource>& type);
//
//         ProtoRef<ProtoResource> Resource;
//         int32_t Quantity = 0;
//     };
//
// A class that does more overrides the operations below, and calls those of its base.
#include "content/IValidationServices.h"
#include "content/JsonNode.h"

namespace Qz::DeferredSim {

class ProtoParsingServices;

class IProtoParsed {
public:
    virtual ~IProtoParsed() = default;
    virtual void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) = 0;
};

// The counterpart of IProtoParsed for a class that is written as an array in JSON: it reads itself from the elements.
class IProtoArrayOfObjectsParsed {
public:
    virtual ~IProtoArrayOfObjectsParsed() = default;
    virtual void InitFromJsonNode(ProtoParsingServices& services, const std::vector<JsonNode>& nodes) = 0;
};

class IProtoValidated {
public:
    virtual ~IProtoValidated() = default;
    // The parts that are checked before the object itself. Null ones are skipped.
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
