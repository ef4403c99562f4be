#include "core/events/Subscriber.h"
#include "core/random/LCGRandom.h"
#include "game/EventDomains.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/EventLootTables.h"
#include "game/zidor/RoundWorld.h"
#include "game/zidor/content/ZidorAwards.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/LazyPersistencyStore.h"

namespace Vintrel::Sim::ZidorSim {
namespace {

using testing::ElementsAre;

int32_t AmountOf(const EndOfGameMessage::Loot& loot) {
    int32_t amount = 0;
    for (const GeneratedLoot& each : loot) amount += each.WholeAmount();
    return amount;
}

TEST(RoundTest, SeedDeterminesBallsPowerupsAndBingos) {
    RoundWorld world;
    const Ref<ZidorSimDTO> dto = world.NewRound();
    dto->Powerups = {GameContent<ProtoPowerup>("power_ups.free_daub")};
    EXPECT_EQ(LCGRandom::CreateSeed(dto->SimSeed), 2794413200085571685);

    std::vector<std::string> history;
    Core::Subscriber events;
    const auto record = [&](const auto&... parts) { history.push_back(Format(parts...)); };
    events.SubscribeGlobal(SimEventDomains::ZidorSim(), [&](const PowerupAddedToSpaceEvent& added) {
        record("powerup on {0} of card {1}", added.Number, added.CardIndex);
    });
    const Ref<ZidorSim> player = world.builder->CreateNew(*dto);
    const Ref<ZidorRoomSim> room = player->RoomSim();
    room->InitiateCommands = true;
    EXPECT_THAT(room->Balls().first(5), ElementsAre(54, 29, 37, 75, 38));
    std::vector<int32_t> powerballs;
    for (int32_t ball = 1; ball <= 75; ++ball)
        if (room->WasBallPowerball(ball)) powerballs.push_back(ball);
    EXPECT_THAT(powerballs, ElementsAre(8, 16, 42, 46, 73));
    EXPECT_THAT(history, ElementsAre("powerup on 26 of card 0", "powerup on 35 of card 1"));
    history.clear();

    events.SubscribeGlobal(SimEventDomains::ZidorSim(), [&](const PlayersUpdatedEvent& players) {
        record("{0} players, {1} bingos", players.PlayerCount, players.TotalBingos);
    });
    events.SubscribeGlobal(SimEventDomains::ZidorSim(), [&](const DaubedSpaceEvent& daub) {
        if (!daub.IsUserDaub)
            record("ball {0}: free daub {1}, worth {2}", world.ballsCalled, daub.Number, AmountOf(daub.DaubLoot));
    });
    events.SubscribeGlobal(SimEventDomains::ZidorSim(), [&](const PlayerCalledZidorEvent& call) {
        record("ball {0}: {1} has place {2}, {3} on card {4}", world.ballsCalled, call.QzID, call.Rank,
               call.Zidor->ProtoName(), call.CardIndex);
        if (call.QzID == 42)
            history.back() += Format(" for {0}", player->GetEndOfGameMessageForOffline(player.Get())
                                                     ->ZidorBonusAwards.At(call.CardIndex)
                                                     .LootProtoRef->ProtoName());
    });
    events.SubscribeGlobal(SimEventDomains::ZidorSim(), [&](const LocalPlayerCalledJackpotEvent& call) {
        record("ball {0}: jackpot on card {1}", world.ballsCalled, call.CardIndex);
    });

    const auto join = New<JoinRoomCmd>();
    join->PlayerName = "Ann";
    world.Do(player, join);
    EXPECT_EQ(room->RoundStartTime(), world.At(TimeSpan::FromSeconds(10)));
    room->SeedBots(20210304);
    room->CreateBot(world.At(TimeSpan::FromSeconds(1)));
    room->CreateBot(world.At(TimeSpan::FromSeconds(2)));
    world.PlayToTheEnd(player);
    EXPECT_THAT(history, ElementsAre("1 players, 1 bingos", "2 players, 2 bingos", "3 players, 3 bingos",
                                     "ball 6: free daub 70, worth 10", "ball 6: free daub 16, worth 20",
                                     "ball 17: 42 has place 1, rising_diagonal on card 1 for hall",
                                     "ball 23: jackpot on card 1", "ball 27: -101 has place 2, column_3 on card 0",
                                     "ball 33: 42 has place 3, row_4 on card 1 for hall_double"));

    const EndOfGameMessage& message = *player->GetEndOfGameMessageForOffline(player.Get());
    EXPECT_EQ(message.NumberOfDaubs, 25);
    EXPECT_EQ(AmountOf(message.BoardLoot), 400);
    EXPECT_EQ(message.ZidorLeaderboardAwards.Count(), 2u);
    EXPECT_EQ(AmountOf(message.ZidorLeaderboardAwards.At(1)), 1000);
    EXPECT_EQ(AmountOf(message.ZidorLeaderboardAwards.At(3)), 250);
    EXPECT_EQ(AmountOf(message.JackpotLoot), 5000);
    EXPECT_EQ(message.ZidorBonusAwards.At(1).LootProtoRef->ProtoName(), "hall_double");
    std::vector<std::pair<int64_t, int32_t>> ranking;
    for (const RankedPlayer& each : message.RoomData.TopPlayers) ranking.push_back({each.Player.QzID, each.Score});
    EXPECT_THAT(ranking, ElementsAre(std::pair(42, 6950), std::pair(-101, 799), std::pair(-100, 230)));

    // The player's device missed all responses from the room, and then reconnects twice.
    const Ref<ZidorSim> phone = world.builder->CreateNew(*dto);
    for (const Ref<ZidorCardData>& card : player->GetZidorCards())
        for (const Ref<SpaceData>& space : card->Spaces())
            if (space->IsDaubed()) phone->GetZidorCard(card->CardIndex())->DaubSpace(space->Index(), true);
    phone->AttachToRoomSim(room);
    history.clear();
    events.SubscribeGlobal(SimEventDomains::ZidorSim(),
                           [&](const PlayedZidorGameEvent&) { record("the round counts"); });
    EXPECT_EQ(phone->CatchUp(*player).size(), 2u);
    EXPECT_EQ(phone->CatchUp(*player).size(), 0u);
    EXPECT_THAT(history, ElementsAre("the round counts", "ball 33: jackpot on card 1", "3 players, 3 bingos",
                                     "3 players, 3 bingos"));
}

TEST(RoundTest, IsRebuiltFromStoredData) {
    const auto newStore = [] {
        const auto archivers = New<ArchiverRegistry>();
        archivers->Register<ZidorSimDTO>(New<ZidorSimDTOArchiver>(CompiledGameContent().root));
        return New<LazyPersistencyStore>(archivers);
    };
    RoundWorld world;
    const auto store = newStore(), later = newStore();
    const Ref<ZidorSimDTO> dto = world.NewRound();
    dto->PowerupMultipliers.Add(GameContent<ProtoPowerup>("power_ups.purse"), 3);
    // The host of a room doesn't know live events that were added by a patch.
    dto->ActiveEventProtos = {ProtoRef<ProtoScheduledEvent>::CreateInvalid(5)};
    dto->EventLootTables = {ProtoRef<ProtoEventLootTable>::CreateInvalid(5)};
    store->Save<ZidorSimDTO>(ZidorSimDTO::PID, dto);
    later->SetPersistencyData(store->RetrievePersistencyData(), true);
    const Ref<ZidorSim> player = world.builder->CreateNew(*later->Load<ZidorSimDTO>(ZidorSimDTO::PID));
    EXPECT_EQ(player->QzID(), 42);
    EXPECT_EQ(player->GetZidorCard(0)->GetSpace(0)->Value(), 6);
    EXPECT_EQ(player->PowerupManager()->GetTotalPlacedPowerups(), 6); // three purses on each card
}

} // namespace
} // namespace Vintrel::Sim::ZidorSim
