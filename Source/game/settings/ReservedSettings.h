#pragma once
// Settings that no feature uses yet. They are only parsed so that content with these settings compiles.
//
//     "infusion_resources": [{"resource_proto": "resources.gold", "infusion_value": 5}]
//     "craft_recipe_level_bucket": {"novice": {"level": 3}}
#include "content/ProtoObject.h"
#include "content/ProtoRef.h"
#include "core/localization/LocalizedString.h"
#include "core/numbers/FixedPointNumber.h"
#include "expressions/CompiledExpression.h"
#include "game/MetaSimContext.h"

namespace Brackwen::Sim::Proto {

class ProtoResource;

class IZidorPlaceContext { // provides the player's final rank in a round
public:
    static void Describe(DescriptionOf<IZidorPlaceContext>& type);
    virtual ~IZidorPlaceContext() = default;
    virtual int32_t ZidorPlace() const = 0;
};

// Limits the number of gear items or characters that a player can have.
class InventoryConfiguration final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<InventoryConfiguration>& type);
    Ref<Express::CompiledExpression<MetaSimContext, int32_t>> SoftLimit, HardLimit;
};

class TrainingConfiguration final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<TrainingConfiguration>& type);
    Ref<Express::CompiledExpression<MetaSimContext, int32_t>> MaxTrainingQueue;
};

class ProtoAgeVerification final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoAgeVerification>& type);

    Ref<LocalizedString> Title, BodyText, SliderMessage, ButtonText, BottomText, TermsOfServiceLinkText,
        PrivacyPolicyLinkText, ErrorTitle, ErrorMessage, ExitGameButtonText;
    int32_t MaxNumberOfAttempts = 0;
    std::string TermsOfServiceWebLinkAddress, PrivacyPolicyWebLinkAddress;
};

class ProtoRecipeLevelBucket final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoRecipeLevelBucket>& type);
    int32_t LevelRequirement = 0;
};

class ProtoDefaultDungeonLootSettings final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoDefaultDungeonLootSettings>& type);
    int32_t BossMultiplier = 0;
    FixedPointNumber RandomMinRange, RandomMaxRange;
};

class ProtoFusionCostRequirements final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoFusionCostRequirements>& type);
};

class ProtoInfusionResources final : public ProtoObject {
public:
    struct InfusionResource {
        ProtoRef<ProtoResource> ResourceProto;
        int32_t InfusionValue = 0;
        static void Describe(DescriptionOf<InfusionResource>& type);
    };

    static void Describe(DescriptionOf<ProtoInfusionResources>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    std::vector<InfusionResource> Resources;
};

} // namespace Brackwen::Sim::Proto
