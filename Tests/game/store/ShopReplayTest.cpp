// Makes purchases on a client, and replays them on a server. Both must reach the same state, even after a patch changes
// the shop.
#include "core/random/LCGRandom.h"
#include "game/DCCSyncCmd.h"
#include "game/MetaWorld.h"
#include "game/offers/OfferCommands.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/store/IAPCommands.h"
#include "game/store/ShopCommands.h"
#include "game/zidor/GameContent.h"
#include "serialization/SerializationUtil.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace Brackwen::Sim::MetaTest {
namespace {

constexpr std::string_view cPatch = R"j({
    "tactical_offers": {"afternoon": {"default_duration": "10m", "items": [{"shop_item": "shop_items.bargain_chips"}],
        "activation_triggers": [{"event": "StoreItemPurchasedEvent"}],
        "deactivation_triggers": [{"event": "StoreItemPurchasedEvent"}]}},
    "always_active_shop_stock_providers": {"more": {"allowances": {"shop_items.ladder_3": 2}}},
    "power_ups": {"kite": {"rarity": "quality.common", "score_exp": 1}}
})j";

struct ShopReplayTest : testing::Test {
    const Ref<IProtoResolver> patched = CompileGameContentWith(cPatch).root;
    const Ref<ProtoDataStore> content = [] {
        auto store = New<ProtoDataStore>();
        store->SetLoadedData(CompiledGameContent().root);
        return store;
    }();
    MetaWorld client{content};
    const Ref<MetaSimulation> sim = client.NewPlayer(7);
    LCGRandom random{11};

    std::string PickFrom(std::initializer_list<const char*> names) {
        return names.begin()[random.Range(0, static_cast<int32_t>(names.size()) - 1)];
    }
    std::string PickItem() {
        return "shop_items." + PickFrom({"chips_small", "chips_for_diamonds", "daily_gift", "bargain_chips",
                                         "bargain_boost", "ladder_1", "ladder_2", "ladder_3", "starter_pack"});
    }
    Ref<ISimCommand> NextCommand() {
        switch (random.Range(0, 5)) {
        case 0: {
            const auto reserve = New<IAP::ReserveIAPCmd>();
            reserve->IAP = PickFrom({"pack_small_1", "pack_small_2", "pack_medium_1"});
            reserve->StoreItem = PickItem();
            return reserve;
        }
        case 1: return New<IAP::FlushReserveIAPCmd>();
        case 2: return New<SeenTacticalOfferCmd>("ladder");
        case 3:
            return New<RestockShopStockCmd>(content->CreateProtoRef<ProtoShopStockProvider>(
                ProtoIDGen::FromPath("always_active_shop_stock_providers.dailies")));
        default: {
            const auto buy = New<PurchaseShopItemCmd>(PickItem());
            buy->OfferName = "ladder";
            return buy;
        }
        }
    }
    // Reads the data that the store shows. Reading mustn't change the player's state.
    void ReadDisplayedData() const {
        const auto main = content->GetByID<ProtoShopStorefront>(IDs::Storefronts::Main);
        for (const Ref<ShopItem>& item : sim->Shop()->GetRelevantItems(main)) {
            item->GetPotentialLoot();
            item->DeterminePurchasableQuantity();
            item->GetString("title");
        }
        for (const auto& [id, offer] : sim->TacticalOfferManager()->TrackedOffers()) offer->EnablePip();
    }
    void Play(std::string& state, int32_t commands, const Ref<IProtoResolver>& version, Ref<ISimCommand> first = {}) {
        SimCommandBatch batch;
        for (; commands > 0; --commands) {
            client.clock.Advance(TimeSpan::FromSeconds(random.Range(0, 200)));
            const SimTime now = client.clock.UtcNow();
            sim->UpdateTo(now);
            const Ref<ISimCommand> command = first ? std::exchange(first, nullptr) : NextCommand();
            const int32_t before = sim->GetStateHash();
            client.Handle(command);
            batch.Commands.push_back(New<TimeStampedSimCommand>(now, command, before, sim->GetStateHash()));
            ReadDisplayedData();
        }
        ASSERT_EQ(Replay(state, Serialization::SerializationUtil::SerializeToBase64(batch), version), "");
        ASSERT_EQ(state, client.store->RetrievePersistencyData());
    }
};

TEST_F(ShopReplayTest, ClientAndServerReachTheSameState) {
    client.player->SetSim(sim);
    sim->UpdateTo(client.clock.UtcNow());
    sim->StartSession({});
    sim->Resources()->At(IDs::Resources::Diamonds)->SetStackCount(500);
    sim->Process([&] {
        sim->TacticalOfferManager()->ActivateOffer(
            content->GetByID<ProtoTacticalOffer>(ProtoIDGen::FromPath("tactical_offers.ladder")));
        sim->Player()->SetLevel(3);
    });
    client.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
    std::string state = client.store->RetrievePersistencyData();
    for (int32_t batches = 0; batches < 15; ++batches)
        ASSERT_NO_FATAL_FAILURE(Play(state, random.Range(1, 6), CompiledGameContent().root));

    content->SetLoadedData(patched.Cast<ProtoDataRoot>());
    ASSERT_NO_FATAL_FAILURE(Play(state, 3, patched, New<DCC::Shared::DCCSyncCmd>()));
    for (int32_t batches = 0; batches < 15; ++batches)
        ASSERT_NO_FATAL_FAILURE(Play(state, random.Range(1, 6), patched));
    const auto count = [&](const char* item) {
        return sim->Shop()->GetPurchaseCount(content->GetByID<ProtoShopItem>(ProtoIDGen::FromPath(item)));
    };
    EXPECT_GT(count("shop_items.daily_gift"), 1);
    EXPECT_GT(count("shop_items.bargain_chips"), 1);
    EXPECT_EQ(count("shop_items.ladder_1"), 1);
    EXPECT_EQ(count("shop_items.ladder_3"), 0); // the player hasn't paid for the second step
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
