#include "game/loot/LootPreview.h"

#include "core/logging/QzLogger.h"
#include "game/loot/LootKinds.h"
#include "game/store/EconModifiers.h"

namespace Brackwen::Sim {

static constexpr std::string_view cChannel = "LootGenerator";

static PotentialLoot CreatePotentialFromPreviewProxy(const ProtoPreviewProxy& proxy) {
    return {.FriendlyName = proxy.FriendlyName ? proxy.FriendlyName->ToString() : "",
            .FriendlyDescription = proxy.FriendlyDescription ? proxy.FriendlyDescription->ToString() : "",
            .ImageResourceId = proxy.Icon,
            .ProtoID = proxy.ProtoID(),
            .RealmColorHex = proxy.RealmColor.HexString(),
            .Quality = proxy.Quality};
}

static std::optional<int32_t> Evaluate(const Ref<Express::AnyCompiledExpression<int32_t>>& amount,
                                       const Express::Context& context) {
    return amount ? std::optional(amount->Evaluate(context)) : std::nullopt;
}

static std::optional<PotentialLoot> Preview(const ProtoLootTableEntry& entry, const Express::Context& context,
                                            const RewardOptions& options) {
    if (entry.LootType == LootType::BattlePassEmptyMilestone) return {};
    const LootKind* kind = LootKind::Find(entry.LootType);
    if (!kind || !kind->Preview) {
        using enum Utils::LoggingLevel;
        QzLogger::Log(cChannel, entry.LootType == LootType::None ? Warning : Error, "Found unknown loot type: {0}",
                      entry.LootType);
        return {};
    }
    const Ref<ProtoIdentifiable> proto = entry.LootKey.Proto();
    if (kind->Reference && !proto) {
        const bool isBox = entry.LootType == LootType::PrizeBox;
        QzLogger::LogError(cChannel, isBox ? "No proto for prizeBox!" : "No proto for portraitItemLoot of type: {0}",
                           entry.LootType);
        return {};
    }
    PotentialLoot preview{.Weight = entry.Weight, .ProtoID = entry.LootKey.ProtoID(), .lootType = entry.LootType};
    preview.Time = entry.Time;
    LootRange range{.Multiplier = FixedPointNumber::One};
    range.Min = Evaluate(entry.MinAmount, context);
    range.Max = Evaluate(entry.MaxAmount, context);
    if (entry.LootType == LootType::Resource && options.Multipliers)
        range.Multiplier = options.Multipliers->GetMultiplier(proto->ProtoPath(), options.Source);
    return kind->Preview(preview, proto, range) ? std::optional(std::move(preview)) : std::nullopt;
}

std::vector<PotentialLoot> PreviewEntries(const PreviewedEntries& entries, const Express::Context& context,
                                          const RewardOptions& options) {
    std::vector<PotentialLoot> previews;
    for (const auto& found : entries) {
        if (const Ref<ProtoPreviewProxy>& proxy = found.RightOrDefault())
            previews.push_back(CreatePotentialFromPreviewProxy(*proxy));
        else if (auto preview = Preview(*found.LeftOrDefault(), context, options))
            previews.push_back(std::move(*preview));
    }
    return previews;
}

} // namespace Brackwen::Sim
