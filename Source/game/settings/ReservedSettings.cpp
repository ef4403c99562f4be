#include "game/settings/ReservedSettings.h"

#include "content/ProtoDescription.h"
#include "game/MetaSimulation.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

void IZidorPlaceContext::Describe(DescriptionOf<IZidorPlaceContext>& type) {
    type.Property("ZidorPlace", &IZidorPlaceContext::ZidorPlace);
}

QZ_CONTENT_PART(InventoryConfiguration, QZ_KEY(SoftLimit, "soft_limit"), QZ_KEY(HardLimit, "hard_limit"))
QZ_CONTENT_PART(TrainingConfiguration, QZ_KEY(MaxTrainingQueue, "max_queue_size"))

QZ_CONTENT(ProtoAgeVerification, Instance("age_verification"), QZ_KEY(Title, "title"), QZ_KEY(BodyText, "body_text"),
           QZ_KEY(SliderMessage, "slider_message"), QZ_KEY(ButtonText, "button_text"),
           QZ_KEY(BottomText, "bottom_text"), QZ_KEY(TermsOfServiceLinkText, "terms_of_service_link_text"),
           QZ_KEY(PrivacyPolicyLinkText, "privacy_policy_link_text"), QZ_KEY(ErrorTitle, "error_title"),
           QZ_KEY(ErrorMessage, "error_message"), QZ_KEY(ExitGameButtonText, "exit_game_button_text"),
           QZ_KEY(MaxNumberOfAttempts, "max_number_of_attempts"),
           QZ_KEY(TermsOfServiceWebLinkAddress, "terms_of_service_weblink"),
           QZ_KEY(PrivacyPolicyWebLinkAddress, "privacy_policy_weblink"))
QZ_CONTENT(ProtoRecipeLevelBucket, Category("craft_recipe_level_bucket"), QZ_KEY(LevelRequirement, "level"))
QZ_CONTENT(ProtoDefaultDungeonLootSettings, Instance("default_dungeon_loot_settings"),
           QZ_KEY(BossMultiplier, "boss_multiplier"), QZ_KEY(RandomMinRange, "rand_min_range"),
           QZ_KEY(RandomMaxRange, "rand_max_range"))
QZ_CONTENT(ProtoFusionCostRequirements, Category("gear_fusion_cost_requirements"))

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
