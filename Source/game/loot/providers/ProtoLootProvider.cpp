#include "game/loot/providers/ProtoLootProvider.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

void ProtoLootProvider::Context::Describe(DescriptionOf<Context>& type) {
    type.Base<MetaSimContext>().Inside<ProtoLootProvider>();
    type.Field("LootType", &Context::LootType);
    type.Field("LootKey", &Context::LootKey);
    type.Field("Value", &Context::Value);
}

QZ_CONTENT(ProtoLootProvider, Category("loot_providers"), QZ_KEY(Resource, "resource").Resolved(),
           QZ_KEY(LootTable, "loot").Resolved(), QZ_KEY(Amount, "amount"), QZ_KEY(Interval, "interval"),
           QZ_KEY(_friendlyInterval, "friendly_interval"), QZ_KEY(_allowFractions, "allow_fractions"),
           QZ_KEY(_getAmount, "get_amount"), QZ_KEY(Dependencies, "dependencies"),
           b.Property("FriendlyInterval", &ProtoLootProvider::FriendlyInterval))

void ProtoLootProvider::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (!Resource.HasValue() && !LootTable.HasValue())
        services.RecordError("either a resource or a loot table must be provided");
    if (Interval <= TimeSpan()) services.RecordError("interval must be a positive, non-zero value");
    if (Resource.HasValue() && Amount <= 0) services.RecordError("amount must be a positive, non-zero value");
    if (std::ranges::any_of(Dependencies, [](const auto& dependency) { return !dependency; }))
        services.RecordError("invalid dependency expression");
}

FixedPointNumber ProtoLootProvider::GetAmount(const Ref<MetaSimulation>& sim, const LootKey& key,
                                              FixedPointNumber value) const {
    if (_getAmount) value = _getAmount->Evaluate(New<Context>(sim, key, value));
    return _allowFractions ? value : FixedPointNumber::Floor(value);
}

} // namespace Brackwen::Sim::Proto
