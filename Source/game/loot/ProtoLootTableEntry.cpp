#include "game/loot/ProtoLootTableEntry.h"

#include "game/loot/LootKinds.h"
#include "game/resources/ProtoResource.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

void ProtoLootTableEntry::Describe(DescriptionOf<ProtoLootTableEntry>& type) {
    ProtoDescription b(type);
    QZ_KEY(Hide, "hide");
    QZ_KEY(CelebrationTemplateId, "celebration_template");
    QZ_KEY(Weight, "weight");
    QZ_KEY(LootType, "loot_type");
    using Self = ProtoLootTableEntry;
    QZ_EACH(QZ_SERIALIZED_FIELD, LootKey, MinAmount, MaxAmount, Time)
}

void ProtoLootTableEntry::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoComponent::InitFromJsonNode(services, json);
    if (LootType == Sim::LootType::BattlePassEmptyMilestone) return;
    const LootKind* kind = LootKind::Find(LootType);
    if (!kind) LootType = Sim::LootType::None;
    if (kind && kind->Key) json.Read(kind->Key, *kind->Reference, &LootKey);
    if (kind && kind->HasAmount) {
        json.GetValue("min_amount", MinAmount);
        json.GetValue("max_amount", MaxAmount);
    }
    if (LootType == Sim::LootType::GlobalPowerup) json.GetValue("time", Time);
}

void ProtoLootTableEntry::Validate(IValidationServices& services) {
    if (LootType == Sim::LootType::None)
        return services.RecordError("Value for 'loot_type' must be defined and a known type");
    int32_t min = 0, max = 0;
    if (MinAmount && MinAmount->TryGetLiteralValue(min) && min < 0)
        services.RecordError("Value for 'min_amount' must be >= 0.");
    if (MaxAmount && MaxAmount->TryGetLiteralValue(max) && min > max)
        services.RecordError("Value for 'min_amount' must be <= 'max_amount'.");
    if (LootType == Sim::LootType::GlobalPowerup && Time <= TimeSpan())
        services.RecordError("Value for 'time' must be > 0.");
    const LootKind* kind = LootKind::Find(LootType);
    if (!kind || !kind->RequiredAs) return;
    services.RequireReference(LootKey, *kind->Reference->type->GenericArguments()[0], ResolveParam::NoNull);
    if (!LootKey.HasValue()) return services.RecordError(Format("Value for '{0}' must be defined", kind->RequiredAs));
    // Powerups, containers and prize boxes are resources, too, but have their own loot types.
    if (LootType == Sim::LootType::Resource && LootKey && &LootKey->GetType() != &TypeOf<ProtoResource>())
        services.RecordError(Format("Found a {0} when a ProtoResource was expected. Name: {1}",
                                    LootKey->GetType().FullName(), LootKey->ProtoPath()));
}

} // namespace Brackwen::Sim::Proto
