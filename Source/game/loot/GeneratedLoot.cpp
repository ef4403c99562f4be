#include "game/loot/GeneratedLoot.h"

#include "game/loot/LootContainers.h"
#include "game/loot/LootKinds.h"
#include "runtime/text/TimeText.h"
#include "serialization/Markup.h"

namespace Brackwen::Sim {

QZ_SERIALIZED_RECORD(LootKey, Type, Proto)
QZ_SERIALIZED_RECORD(GeneratedLoot, Type, Proto, Amount, Time, Hide, CelebrationTemplate)

std::optional<LootKey> LootKey::Of(const Ref<ProtoIdentifiable>& proto) {
    if (proto.As<ProtoLootContainer>()) return LootKey{LootType::LootContainer, proto};
    if (proto.As<Proto::ProtoResource>()) return LootKey{LootType::Resource, proto};
    return {};
}

bool GeneratedLoot::HasAmount() const {
    const LootKind* kind = LootKind::Find(Type);
    return kind && kind->HasAmount;
}

int32_t GeneratedLoot::WholeAmount() const {
    return static_cast<int32_t>(std::clamp<int64_t>(Amount.ToLong(), INT32_MIN, INT32_MAX));
}

LootKey GeneratedLoot::Key() const { return {Type == LootType::PrizeBox ? LootType::LootContainer : Type, Proto}; }

bool GeneratedLoot::Aggregate(const GeneratedLoot& other) {
    if (Type != other.Type || Proto != other.Proto) return false;
    if (HasAmount())
        Amount += other.Amount;
    else if (Type == LootType::GlobalPowerup)
        Time += other.Time;
    else
        return false;
    return true;
}

std::vector<GeneratedLoot> AggregateLoot(const std::vector<GeneratedLoot>& loot) {
    std::vector<GeneratedLoot> merged;
    for (const GeneratedLoot& item : loot) {
        const auto tryMerge = [&](GeneratedLoot& kept) { return kept.Aggregate(item); };
        if (item.HasAmount() && std::ranges::any_of(merged, tryMerge)) continue;
        merged.push_back(item);
        merged.back().CelebrationTemplate.clear();
    }
    return merged;
}

JsonObject GeneratedLoot::ToJson() const {
    const LootKind* kind = LootKind::Find(Type);
    if (!kind) throw InvalidOperationException(Format("Loot of type {0} has no JSON", Type));
    JsonObject json{{"type", kind->JsonName}};
    if (kind->Reference) json.Set("proto", int64_t{Proto.ProtoID()});
    if (kind->HasAmount) json.Set("amount", Amount.ToExactString());
    if (Type == LootType::Resource || Type == LootType::Powerup) json.Set("celebration_template", CelebrationTemplate);
    if (Type == LootType::GlobalPowerup) json.Set("time", Format("{0}", Time));
    return json;
}

std::optional<GeneratedLoot> GeneratedLoot::TryCreateFromJson(IProtoResolver& resolver, const JsonValue& json) {
    const std::string* type = json["type"].TryAs<std::string>();
    const LootKind* kind = type ? LootKind::FindByJson(*type) : nullptr;
    if (!kind || !kind->IsReadFromJson) return {};
    GeneratedLoot loot{.Type = kind->Type};
    if (kind->Reference) {
        const int64_t* id = json["proto"].TryAs<int64_t>();
        if (!id) return {};
        loot.Proto = ProtoRef<ProtoIdentifiable>::CreateInvalid(static_cast<int32_t>(*id));
        loot.Proto.Bind(resolver, *kind->Reference->type->GenericArguments()[0]);
        if (!loot.Proto) return {};
    }
    if (kind->HasAmount) {
        const std::string* amount = json["amount"].TryAs<std::string>();
        if (!amount || !FixedPointNumber::TryParse(*amount, loot.Amount)) return {};
    }
    if (kind->Type == LootType::GlobalPowerup) {
        const std::string* text = json["time"].TryAs<std::string>();
        const std::optional<TimeSpan> time = text ? TryParse<TimeSpan>(*text) : std::nullopt;
        if (!time) return {};
        loot.Time = *time;
    }
    return loot;
}

std::string GeneratedLoot::ToString() const {
    const Ref<ProtoIdentifiable> proto = Proto.Proto();
    const std::string path = proto ? proto->ProtoPath() : "";
    return HasAmount() ? Format("({0}) {1} x{2}", Key().Type, path, Amount) : Format("({0}) {1}", Key().Type, path);
}

} // namespace Brackwen::Sim
