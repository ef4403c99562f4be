#include "game/telemetry/Snapshots.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/loot/LootContainers.h"
#include "game/resources/ResourceInventory.h"
#include "game/telemetry/BrackwenTelemetry.h"

namespace Brackwen::Sim::Meta {

void ReportSnapshots(const MetaSimulation& sim, const std::string& from) {
    const auto emit = [&](TelemetryType type, JsonObject fields, std::optional<SimTime> now = {}) {
        fields.Set("from", from);
        BrackwenTelemetry::Emit(sim.TelemetryReceiver(), type, std::move(fields), now);
    };
    const auto emitItems = [&](const auto& inventory, const char* type) {
        for (const auto& [id, item] : inventory)
            if (item->Current() > 0)
                emit(TelemetryType::ItemSnapshot, {{"item_name", item->GetName()},
                                                   {"item_type", type},
                                                   {"item_quantity", item->Current()},
                                                   {"item_rarity", item->Quality()}});
    };
    emit(TelemetryType::EconomySnapshot, {}, sim.Now());
    emit(TelemetryType::EconomySnapshotQz, {}, sim.Now());
    emitItems(*sim.LootContainerInventory(), "loot_container");
    emitItems(*sim.Resources(), "resource");
    for (const Ref<Adventure>& adventure : sim.AdventureManager()->GetAdventures())
        for (const Ref<AdventurePoint>& casino : adventure->GetPoints())
            emit(TelemetryType::CasinoSnapshot, {{"protoid", casino->Proto()->ProtoID()},
                                                 {"proto_name", casino->Proto()->ProtoName()},
                                                 {"casino_name", casino->Proto()->FriendlyName},
                                                 {"casino_stars", casino->Stars},
                                                 {"casino_rooms_unlocked", TextOf(casino->State())}});
}

} // namespace Brackwen::Sim::Meta
