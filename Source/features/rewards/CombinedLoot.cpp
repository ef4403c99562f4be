#include "features/rewards/CombinedLoot.h"

#include "game/HardCodedProtoIDs.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Client {

namespace Resources = HardCodedProtoIDs::Resources;
using Sim::PotentialLoot;

std::string BoxPictureOf(int32_t resource) {
    return resource == Resources::Chips      ? "UI/Store_Icons/PrizeBox_Chips"
           : resource == Resources::Diamonds ? "UI/Store_Icons/PrizeBox_Diamond"
                                             : "";
}

std::vector<PotentialLootCombine> CombineLoot(const std::vector<PotentialLoot>& loot, const MetaServices& services) {
    std::vector<PotentialLootCombine> resources, others;
    std::vector<LootType> otherTypes;
    for (const PotentialLoot& each : loot) {
        const bool isResource = each.lootType == LootType::Resource;
        const auto line = isResource
                              ? std::ranges::find(resources, each.ProtoID, &PotentialLootCombine::ProtoID)
                              : others.begin() + (std::ranges::find(otherTypes, each.lootType) - otherTypes.begin());
        auto& lines = isResource ? resources : others;
        if (line != lines.end()) {
            line->LowerRange = std::min(line->LowerRange, each.LowerRange);
            line->UpperRange = std::max(line->UpperRange, each.UpperRange);
            continue;
        }
        std::string picture = isResource ? BoxPictureOf(each.ProtoID) : each.ImageResourceId;
        if (picture.empty() && isResource) picture = services.Content<ProtoResource>(each.ProtoID)->Icon;
        lines.push_back({each.LowerRange, each.UpperRange, picture, each.ProtoID});
        if (!isResource) otherTypes.push_back(each.lootType);
    }
    resources.insert(resources.end(), others.begin(), others.end());
    return resources;
}

std::vector<GeneratedLoot> CombineLoot(const std::vector<GeneratedLoot>& won) {
    std::vector<GeneratedLoot> lines;
    for (const GeneratedLoot& each : won)
        if (!each.Hide && std::ranges::none_of(lines, [&](GeneratedLoot& line) { return line.Aggregate(each); }))
            lines.push_back(each);
    return lines;
}

} // namespace Brackwen::Client
