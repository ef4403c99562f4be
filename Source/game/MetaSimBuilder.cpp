#include "game/MetaSimBuilder.h"

#include "content/IProtoResolver.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubs/Guild.h"
#include "game/leagues/Leagues.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/liveevents/Popups.h"
#include "game/loot/LootContainerManager.h"
#include "game/loot/Reward.h"
#include "game/loot/providers/LootAccumulator.h"
#include "game/loyalty/Loyalty.h"
#include "game/messages/MOTDManager.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/BattlePass.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/FriendsList.h"
#include "game/player/Player.h"
#include "game/player/PortraitItems.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/powerups/PowerupInventory.h"
#include "game/powerups/PowerupReinforcement.h"
#include "game/quests/QuestManager.h"
#include "game/quests/StickerBook.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/DailyRewards.h"
#include "game/rewards/FreePortal.h"
#include "game/rewards/RewardedVideo.h"
#include "game/rewards/TimeBonus.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/settings/OpenFeatures.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/stats/StatTracker.h"
#include "game/store/EconEQMetaData.h"
#include "game/store/IAPPersistence.h"
#include "game/store/Shop.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Brackwen::Sim::Meta {

namespace IDs = HardCodedProtoIDs;

Ref<MetaSimulation> MetaSimBuilder::Create() const {
    return New<MetaSimulation>(SimEventDomains::Meta()->Dispatcher(), _protoResolver, _simTimePolicy, _host);
}

static void GiveStartingLoot(MetaSimulation& sim, IProtoResolver& content) {
    const auto misc = content.GetOrDefaultByID<ProtoMiscellaneous>(IDs::Misc);
    if (!misc || !misc->StartingLoot) return;
    sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "starting_loot", .Push = true});
    ClaimLoot(sim, RollLoot(*misc->StartingLoot, New<MetaSimContext>(RefTo(&sim))));
    sim.Publish(PopSourceSinkFieldsEvent());
}

Ref<MetaSimulation> MetaSimBuilder::CreateNew(const NewGameOptions& options) const {
    const Ref<MetaSimulation> sim = Create();
    sim->SetRandom(New<LCGRandomAdapter>(New<LCGRandom>(options.Seed)));
    sim->SetVersion(MetaSimulation::CurrentVersion);
    sim->StaticDataHash = options.StaticDataHash;
    sim->DynamicDataHash = options.DynamicDataHash;

    // The order of these calls determines the ids of the objects.
    sim->SetPlayer(New<Player>(options.QzID));
    const Ref<IProtoResolver> content = sim->ProtoResolver();
    sim->SetGuild(New<Guild>());
    sim->Guild()->Initialize();
    sim->SetFreePortal(New<FreePortal>());
    sim->SetStats(New<StatTracker>(*content));
    sim->SetResources(
        New<ResourceInventory>(content->GetByID<ResourceInventory::Protos>(IDs::Resources::CollectionID)));
    sim->SetPowerups(
        New<PowerupInventory>(content->CreateProtoRef<PowerupInventory::Protos>(IDs::Powerups::CollectionID)));
    sim->SetLootContainerInventory(
        New<LootContainerInventory>(content->CreateProtoRef<LootContainerInventory::Protos>(IDs::LootContainers)));
    sim->SetGlobalPowerups(New<GlobalPowerupManager>(
        content->GetOrDefaultByID<GlobalPowerupManager::Protos>(IDs::GlobalPowerups::CollectionID)));
    sim->SetPortraitItems(New<PortraitItemInventory>());
    sim->SetPowerupReinforcement(New<PowerupReinforcement>());
    sim->SetSlotsManager(New<SlotsManager>());
    sim->SetAdventureManager(New<AdventureManager>());
    sim->SetQuestManager(New<QuestManager>());
    sim->SetStickerBook(New<StickerBook>());
    sim->SetDailyRewards(New<DailyRewards>());
    sim->SetTimeBonus(New<TimeBonus>());
    sim->SetAdMonetizationRewardedVideo(New<AdMonetizationRewardedVideo>());
    sim->SetLootAccumulator(New<LootAccumulator>());
    sim->SetLoyalty(New<WyCorvathPersistence>());
    sim->SetEconEQMetaData(New<EconEQMetaData>());
    sim->SetIAPPersistence(New<IAPPersistence>());
    sim->SetTacticalOfferManager(New<TacticalOfferManager>());
    sim->SetShop(New<Store::Shop>(LCGRandom(options.Seed).Long())); // the seed of the shop's own random numbers
    sim->SetSegmentationManager(New<SegmentationManager>());
    sim->SetZidorPass(New<ZidorPassMetaData>());
    sim->SetBattlePassManager(New<BattlePassManager>());
    sim->SetEventScheduler(New<EventScheduler>());
    sim->SetNewDayEventScheduler(New<NewDayEventScheduler>());
    sim->SetPopupManager(New<PopupManager>());
    sim->SetMOTDManager(New<MOTDManager>());
    sim->SetFriendsList(New<FriendsList>());
    sim->SetLeagues(New<Leagues>());
    // The limits of resources and the number of slots for loot containers may depend on any of the objects above.
    sim->Resources()->InitializeIndex();
    sim->Powerups()->InitializeIndex();
    sim->LootContainerInventory()->InitializeIndex();
    sim->SetLootContainerManager(New<LootContainerManager>());
    sim->Process([&] {
        sim->AdventureManager()->AddFirstAdventures();
        MarkOpenFeaturesSeen(*sim);
        sim->SegmentationManager()->BuildSegmentationTrees(options.SegmentationTrees);
        sim->SegmentationManager()->EvaluateSegmentationTrees();
        sim->QuestManager()->Init();
        sim->StartAutomaticFTUEs();
    });

    for (const auto& [protoID, resource] : *sim->Resources()) resource->EvaluateLimits();
    sim->Process([&] { GiveStartingLoot(*sim, *content); });
    return sim;
}

} // namespace Brackwen::Sim::Meta
