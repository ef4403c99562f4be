#pragma once
// A page of the sticker book: the stickers of a casino or live event, the player's amounts, and the rewards for
// completing the collection.
//
//     StickerCollectionPreview->Set(casino, 0);
//     StickerCollectionPreview->Set(casino, 0, &amountsBefore);                  // with the amounts before the round
//
//     {"type": "ButtonControl", "DataKey": "StickerCollectionPreview", "Result": "DataAction", "ActionName": "Collect"}
#include "features/MetaServices.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/quests/StickerCollections.h"
#include "game/quests/StickerCommands.h"
#include "screens/binding/Models.h"
#include "screens/binding/models/ResourceModels.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

// Amounts to show instead of the player's current amounts, by sticker.
using StickerAmounts = Dictionary<Ref<ProtoSticker>, int32_t>;

class StickerModel final : public NamedModelCollection {
public:
    explicit StickerModel(const Ref<MetaSimulation>& player) : _player(player) {}
    static void Describe(DescriptionOf<StickerModel>& type);

    void Set(const Ref<ProtoSticker>& proto, int32_t required, std::optional<int32_t> shown = {});
    void Set(const StickerModel& other) { Set(other.Proto, other.Required(), other.Quantity->Value()); }
    void RefreshAmount() { Set(Proto, Required()); }
    int32_t Required() const { return Progress->Max->AsInt(); }

    Ref<ProtoSticker> Proto;

    Own<StringModel> Name, Description, ResourceId;
    Own<BoundedNumberModel> Progress{0, 1, 0}; // the player's stickers, up to the required number
    Own<IntModel> Quantity;                    // all of the player's stickers of this kind
    Own<StringModel> QualityFriendlyName;
    Own<IntModel> QualityValue;
    Own<ColorModel> QualityColor;
    Own<SpriteModel> IconEmpty, IconInProgress, IconCompleted;
    Own<BoolModel> IsEmpty, IsCompleted;
    Own<ProtoResourcesModel> ResourcesModel;     // the sticker as a resource
    Own<BoolModel> BonusRoundPlayFinishTimeline; // plays the completion animation in bonus rounds
    Own<ColorModel> BonusRoundQualityColor;

    // Animations of the loot that the player receives in place of an excess sticker.
    Own<LootVomitModel> ExcessLootVomit;
    Own<FlyoffModel> ExcessLootFlyoff;
    Own<BoolModel> ShowExcessLootVFX;

private:
    const Ref<MetaSimulation> _player;
};

class StickerCollectionModel final : public NamedModelCollection {
public:
    explicit StickerCollectionModel(const MetaServices& services) : _services(services) {}
    static void Describe(DescriptionOf<StickerCollectionModel>& type);

    using Event = Ref<Sim::Meta::ScheduledEvent>;
    using Collection = Ref<Sim::Proto::ProtoStickerCollection>;

    // Shows the current sticker collection of a casino or event. A casino must have one. An event has none once its
    // last collection is complete. `index` is the index of the casino's page.
    void Set(const Ref<Sim::Adventures::AdventurePoint>& casino, int32_t index, const StickerAmounts* shown = nullptr);
    void Set(const Event& event);
    void Set(const Collection& collection, const StickerAmounts* shown = nullptr);
    void Set(const StickerCollectionModel& other); // shows the same page with current amounts; not for events
    void RefreshAllStickerAmounts();
    void RefreshStickerAmount(const Ref<ProtoResource>& resource);
    void SetExcessStickerLootData(const Ref<ProtoResource>& resource, const Ref<LootVomitData>& flight,
                                  const FlyoffData& text);

    void OnAdd() override;
    void OnRemove() override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Ref<Sim::Adventures::AdventurePoint> AdventurePoint; // at most one of AdventurePoint and ScheduledEvent is set
    Event ScheduledEvent;
    Collection ProtoStickerCollection;
    bool IsTurnInRunningBonusRound = false;                // while true, nothing can be claimed
    bool IsAfterRound = false;                             // true after a round; claims then include the casino's name
    std::string ReviewReason = "Claim sticker collection"; // reason for requesting an app review; empty: no request

    Own<IntModel> IndexValue; // number of the page, from 1
    Own<StringModel> Title, SubTitle;
    Own<SpriteModel> Background;
    Own<IntModel> Stars;
    Own<BoolModel> IsMaxStars, IsReadyToCollect, IsProcessing;
    Own<BoundedNumberModel> Progress{0, 1, 0};
    Own<ArrayModel> Stickers; // StickerModels
    Own<ArrayModel> Rewards;  // PotentialLootItemDatas

private:
    Ref<StickerModel> FindSticker(const Ref<ProtoResource>& resource) const; // null if there is none
    void ShowTotalProgress();
    void ShowRewards();
    Task<> RevealRewards(int32_t reveal);
    Ref<ClaimStickerCollectionCmd> CreateClaimCommand() const;
    Task<> Collect();

    const MetaServices _services;
    int32_t _reveal = 0; // number of the latest run of RevealRewards; earlier runs stop
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
