#include "features/hud/PlayerLevels.h"

#include "game/player/Player.h"

namespace Brackwen::Client {

LevelSpan LevelSpan::Of(const ProtoPlayer& levels, int32_t level) {
    const auto experienceAt = [&](int32_t index) {
        const auto last = static_cast<int32_t>(levels.LevelProgression.size()) - 1;
        return index < 0 ? 0 : levels.LevelProgression.at(static_cast<size_t>(std::min(index, last)));
    };
    return {experienceAt(level - 1), experienceAt(level) - experienceAt(level - 1)};
}

std::vector<Sim::PotentialLoot> LootOfLevel(const MetaServices& services, int32_t level) {
    const Ref<ProtoPlayer> levels = services.Player->Player()->Proto();
    if (level > levels->MaxLevel()) return {};
    return Sim::PreviewLoot(*levels->GetLoot(level), New<LootMetaSimContext>(services.Player));
}

Ref<AwardItemModel> AwardItemOf(const Sim::PotentialLoot& loot, int32_t quantity, const MetaServices& services) {
    const auto item =
        New<AwardItemModel>(services.Resolver->GetOrDefaultByID<ProtoIdentifiable>(loot.ProtoID).As<ProtoResource>(),
                            quantity, services, true);
    item->Id->Set(loot.ProtoID);
    item->Name->Set(loot.FriendlyName);
    item->Icon->Set(loot.ImageResourceId);
    item->ShowQuantity->Set(quantity > 0);
    item->UpdateDisplayQuantity(0);
    return item;
}

} // namespace Brackwen::Client
