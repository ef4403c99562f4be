#include "game/loot/ProtoLootTableEntry.h"

#include "game/resources/ProtoResource.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim {

QZ_ENUMERATION(LootType, None, Resource, Powerup, Gear, CharacterExperience, PlayerExperience, MetaCharacter,
               LootContainer, Mail, GlobalPowerup, PlayerTitleOption, PortraitItem, PrizeBox, BattlePassEmptyMilestone)

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Proto {

struct LootTableEntryKind {
    Sim::LootType type;
    bool hasAmount = false;
    const char* key = nullptr;          // where the content stands that the player gets
    const Storage* reference = nullptr; // to that content
};

static constexpr LootTableEntryKind cKinds[] = {
    {Sim::LootType::Resource, true, "resource", &StorageOf<ProtoRef<ProtoResource>>::cStorage},
    {Sim::LootType::Powerup, true, "powerup", &StorageOf<ProtoRef<ProtoPowerup>>::cStorage},
    {Sim::LootType::CharacterExperience, true},
    {Sim::LootType::PlayerExperience, true},
    {Sim::LootType::BattlePassEmptyMilestone},
};

void ProtoLootTableEntry::Describe(DescriptionOf<ProtoLootTableEntry>& type) {
    ProtoDescription b(type);
    KEY(Hide, "hide");
    KEY(CelebrationTemplateId, "celebration_template");
    KEY(Weight, "weight");
    KEY(LootType, "loot_type");
    using Self = ProtoLootTableEntry;
    QZ_EACH(QZ_SERIALIZED_FIELD, LootKey, MinAmount, MaxAmount)
}

const LootTableEntryKind* ProtoLootTableEntry::Kind() const {
    const auto kind = std::ranges::find(cKinds, LootType, &LootTableEntryKind::type);
    return kind == std::end(cKinds) ? nullptr : kind;
}

void ProtoLootTableEntry::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoComponent::InitFromJsonNode(services, json);
    const LootTableEntryKind* kind = Kind();
    if (!kind) LootType = Sim::LootType::None;
    if (kind && kind->key) json.Read(kind->key, *kind->reference, &LootKey);
    if (!kind || !kind->hasAmount) return;
    json.GetValue("min_amount", MinAmount);
    json.GetValue("max_amount", MaxAmount);
}

void ProtoLootTableEntry::Validate(IValidationServices& services) {
    const LootTableEntryKind* kind = Kind();
    if (!kind) return services.RecordError("Value for 'loot_type' must be defined and a known type");
    if (!kind->key) return;
    services.RequireReference(LootKey, *kind->reference->type->GenericArguments()[0], ResolveParam::NoNull);
    if (!LootKey.HasValue()) return services.RecordError(Format("Value for '{0}' must be defined", kind->key));
    // Powerups, containers and prize boxes are resources too, but each is a kind of its own.
    if (LootType == Sim::LootType::Resource && LootKey && &LootKey->GetType() != &TypeOf<ProtoResource>())
        services.RecordError(Format("Found a {0} when a ProtoResource was expected. Name: {1}",
                                    LootKey->GetType().FullName(), LootKey->ProtoPath()));
}

} // namespace Brackwen::Sim::Proto
