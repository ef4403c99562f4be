#include "game/settings/ReservedSettings.h"

#include "content/ProtoDescription.h"
#include "game/MetaSimulation.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

void IZidorPlaceContext::Describe(DescriptionOf<IZidorPlaceContext>& type) {
    type.Property("ZidorPlace", &IZidorPlaceContext::ZidorPlace);
}

COMPONENT(InventoryConfiguration, KEY(SoftLimit, "soft_limit"), KEY(HardLimit, "hard_limit"))
COMPONENT(TrainingConfiguration, KEY(MaxTrainingQueue, "max_queue_size"))

CONTENT(ProtoAgeVerification, Instance("age_verification"), KEY(Title, "title"), KEY(BodyText, "body_text"),
        KEY(SliderMessage, "slider_message"), KEY(ButtonText, "button_text"), KEY(BottomText, "bottom_text"),
        KEY(TermsOfServiceLinkText, "terms_of_service_link_text"),
        KEY(PrivacyPolicyLinkText, "privacy_policy_link_text"), KEY(ErrorTitle, "error_title"),
        KEY(ErrorMessage, "error_message"), KEY(ExitGameButtonText, "exit_game_button_text"),
        KEY(MaxNumberOfAttempts, "max_number_of_attempts"),
        KEY(TermsOfServiceWebLinkAddress, "terms_of_service_weblink"),
        KEY(PrivacyPolicyWebLinkAddress, "privacy_policy_weblink"))
CONTENT(ProtoRecipeLevelBucket, Category("craft_recipe_level_bucket"), KEY(LevelRequirement, "level"))
CONTENT(ProtoDefaultDungeonLootSettings, Instance("default_dungeon_loot_settings"),
        KEY(BossMultiplier, "boss_multiplier"), KEY(RandomMinRange, "rand_min_range"),
        KEY(RandomMaxRange, "rand_max_range"))
CONTENT(ProtoFusionCostRequirements, Category("gear_fusion_cost_requirements"))

void ProtoInfusionResources::InfusionResource::Describe(DescriptionOf<InfusionResource>& type) {
    using Self = InfusionResource;
    type.Inside<ProtoInfusionResources>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, ResourceProto, InfusionValue)
}

void ProtoInfusionResources::Describe(DescriptionOf<ProtoInfusionResources>& type) {
    ProtoDescription b(type);
    b.Instance("infusion_resources");
    b.Field("Resources", &ProtoInfusionResources::Resources).Mark(Serialization::SerializedField());
}

void ProtoInfusionResources::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) {
    for (const JsonNode& node : json.ChildNodesArray()) {
        InfusionResource& resource = Resources.emplace_back();
        node.GetValue("resource_proto", resource.ResourceProto);
        node.GetValue("infusion_value", resource.InfusionValue);
    }
}

void ProtoInfusionResources::Validate(IValidationServices& services) {
    for (const InfusionResource& each : Resources)
        if (!each.ResourceProto) services.RecordError("Each of the infusion resources must lead to a resource.");
}

} // namespace Brackwen::Sim::Proto
