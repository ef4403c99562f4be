#pragma once
// Commands for complete sticker collections: one marks a collection as seen, the other exchanges it for its reward.
//
//     "claim_sticker_collection": {
//         "requirement": {"exp": "Command.StickerCollection.IsCollectionCompleted(Sim)"},
//         "dynamic_costs": {"spendables": "Command.GetRequestedSpendables(Sim)",
//                           "amount_map": {"*": "BaseContext.Command.RequestedAmounts[SpendableIndex]"}}}
#include "game/commands/SimCommand.h"
#include "game/quests/StickerCollections.h"

namespace Brackwen::Sim::Meta::Commands {

class SeenCollectionReadyToClaimCommand final : public MetaCommand {
public:
    explicit SeenCollectionReadyToClaimCommand(ProtoRef<Proto::ProtoStickerCollection> collection = {})
        : CollectionRef(std::move(collection)) {}
    static void Describe(DescriptionOf<SeenCollectionReadyToClaimCommand>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<Proto::ProtoStickerCollection> CollectionRef;
};

class ClaimStickerCollectionCmd final : public MetaCommand {
public:
    explicit ClaimStickerCollectionCmd(ProtoRef<Proto::ProtoStickerCollection> collection = {})
        : StickerCollectionRef(std::move(collection)) {}
    static void Describe(DescriptionOf<ClaimStickerCollectionCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void PreExecute(MetaSimulation& sim) const override;
    void Apply(MetaSimulation& sim) const override;

    Ref<Proto::ProtoStickerCollection> StickerCollection() const { return StickerCollectionRef.Proto(); }
    // The stickers that the collection costs, and the amount of each.
    Array<Ref<ISpendable>> GetRequestedSpendables(const Ref<MetaSimulation>& sim) const;
    Array<int32_t> RequestedAmounts() const;

    ProtoRef<Proto::ProtoStickerCollection> StickerCollectionRef;
    std::string SourceName;               // the live event or casino of the collection
    int32_t MilestoneIndex = -1;          // the event's level or the casino's stars, for telemetry
    FixedPointNumber BonusRoundPiggyLoot; // the amount that was shown to the player for an event's bonus round
    std::string SeasonId;
};

} // namespace Brackwen::Sim::Meta::Commands
