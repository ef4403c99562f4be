#include "game/quests/StickerCollections.h"

#include "game/MetaSimulation.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/zidor/content/JsonTables.h"
#include "game/zidor/content/LinkedContent.h"
#include "game/zidor/content/ProtoZidorRoom.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

void StickerCollectionLootContext::Describe(DescriptionOf<StickerCollectionLootContext>& type) {
    type.Base<MetaSimContext>().Property("Level", &StickerCollectionLootContext::Level);
}
int32_t StickerCollectionLootContext::Level() const {
    if (_stickyPlayerLevel > 0) return _stickyPlayerLevel;
    const Ref<MetaSimulation> sim = Sim();
    return sim && sim->Player() ? sim->Player()->Level() : 0;
}

void ProtoStickerCollection::Describe(DescriptionOf<ProtoStickerCollection>& type) {
    using Self = ProtoStickerCollection;
    ProtoDescription b(type);
    b.Category("sticker_collections");
    QZ_KEY(FriendlyName, "friendly_name")
        .Required("Must define a name for sticker collection in `friendly_name` field")
        .Translated();
    QZ_KEY(FriendlyDescription, "friendly_description").Translated();
    QZ_KEY(Background, "background");
    QZ_KEY(ToasterIcon, "toaster_icon");
    QZ_KEY(SortValue, "sort_value");
    QZ_KEY(Repeatable, "repeatable");
    QZ_KEY(ResetProgression, "reset_progression");
    QZ_KEY(ZidorRoom, "zidor_room").Resolved();
    QZ_KEY(BonusRoundData, "bonus_round_data").Resolved();
    QZ_KEY(Loot, "loot").Validated();
    QZ_EACH(QZ_SERIALIZED_FIELD, StickerSet)
    b.Property("IsBonusRound", &ProtoStickerCollection::IsBonusRound);
    b.Method("IsCollectionCompleted", &ProtoStickerCollection::IsCollectionCompleted, {"metaSim"});
    b.Method("ContainsStickerWithResource", &ProtoStickerCollection::ContainsStickerWithResource, {"resource"});
}

void ProtoStickerCollection::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    ReadPairs(json.GetChild("stickers"), "sticker_proto", "quantity", StickerSet);
}

void ProtoStickerCollection::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (StickerSet.IsEmpty()) services.RecordError("Must define a set of stickers in `sticker_set` field");
    for (const auto& [sticker, quantity] : StickerSet) {
        services.RequireReference(sticker);
        if (quantity < 0) services.RecordError("Value for 'quantity' must be >= 0.");
        const Ref<ProtoResource> resource = sticker ? sticker->ProtoResource.Proto() : nullptr;
        int32_t limit = 0;
        if (resource && resource->SoftLimit && resource->SoftLimit->TryGetLiteralValue(limit) && quantity > limit)
            services.ErrorHandler().RecordWarning(
                Format("Players can't collect {0} of {1}, because its 'soft_limit' is {2}.", quantity,
                       resource->ProtoPath(), limit));
    }
    if (!Loot) services.RecordError("Must define a 'loot' table");
}

ProtoStickerCollection::Progress ProtoStickerCollection::GetCompletionProgress(const Ref<MetaSimulation>& sim) const {
    Progress progress;
    for (const auto& [sticker, quantity] : StickerSet) {
        const Ref<Resource> resource = sim->Resources()->Find(sticker->ProtoResource.ProtoID());
        if (!resource) continue;
        progress.Collected += std::min(resource->Current(), quantity);
        progress.Required += quantity;
    }
    return progress;
}

bool ProtoStickerCollection::IsCollectionCompleted(const Ref<MetaSimulation>& sim) const {
    return std::ranges::all_of(StickerSet, [&](const auto& entry) {
        const Ref<Resource> resource = sim->Resources()->Find(entry.first->ProtoResource.ProtoID());
        return !resource || resource->Current() >= entry.second;
    });
}

std::vector<ResourceAndAmount> ProtoStickerCollection::GetResourceAndAmountsForCompletion() const {
    std::vector<ResourceAndAmount> amounts;
    for (const auto& [sticker, quantity] : StickerSet) amounts.push_back({sticker->ProtoResource, quantity});
    return amounts;
}

bool ProtoStickerCollection::ContainsStickerWithResource(const ProtoRef<ProtoResource>& resource) const {
    return std::ranges::any_of(StickerSet, [&](const auto& entry) { return entry.first->ProtoResource == resource; });
}

QZ_CONTENT(ProtoStickerLootTable, Category("sticker_loot_tables").Base<LootTable<IRandomContext>>())

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

QZ_RECORD(StickerCollectionCompletedEvent, StickerCollection)
QZ_RECORD(StarsIncreasedQuest, ZidorRoom)

} // namespace Brackwen::Sim::Meta
