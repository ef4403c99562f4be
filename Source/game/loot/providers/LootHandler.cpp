#include "game/loot/providers/LootHandler.h"

#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT_PART(LootEntry, QZ_KEY(Type, "type"), QZ_KEY(Key, "key").Resolved(), QZ_KEY(AllLoot, "all_loot"))

bool LootEntry::MatchesType(LootType type) const {
    if (!Type) return true;
    const std::optional<LootKey> contentKey = *Type == LootType::None ? LootKey::Of(Key.Proto()) : std::nullopt;
    return type == (contentKey ? contentKey->Type : *Type);
}

void Describe(DescriptionOf<ProtoLootHandler::HandlerType>& type) {
    type.Inside<ProtoLootHandler>();
    type.Enumerator("Claim", ProtoLootHandler::HandlerType::Claim);
}

QZ_CONTENT(ProtoLootHandler, Category("loot_handlers"), QZ_KEY(Type, "type"), QZ_KEY(Loot, "loot").Validated())

void ProtoLootHandler::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (Loot.empty()) services.RecordError("must have at least one loot type to store");
}

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim {

void ClaimLootHandler::Describe(DescriptionOf<ClaimLootHandler>& type) {
    using Self = ClaimLootHandler;
    type.Base<SimObject>().Implements<ILootHandler>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _proto)
}

bool ClaimLootHandler::CanHandleType(LootType type) const {
    const auto proto = TryResolve(Sim(), _proto);
    return proto && std::ranges::any_of(proto->Loot, [&](const auto& entry) { return entry->TakesAll(type); });
}

bool ClaimLootHandler::CanHandleLoot(const LootKey& key) const {
    const auto proto = TryResolve(Sim(), _proto);
    return proto && std::ranges::any_of(proto->Loot, [&](const auto& entry) { return entry->Takes(key); });
}

bool ClaimLootHandler::HandleLoot(const GeneratedLoot& loot) {
    const GeneratedLoot claimed = ClaimLoot(*MetaSim(), {loot}).at(0);
    Publish(AutoClaimLootEvent{loot.Key(), claimed});
    return true;
}

} // namespace Brackwen::Sim
