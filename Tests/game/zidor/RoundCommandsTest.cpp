#include "game/telemetry/RoundTelemetry.h"
#include "game/zidor/RoundWorld.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryReceivers.h"

namespace Vintrel::Sim::ZidorSim {
namespace {

struct RoundCommandsTest : testing::Test {
    RoundWorld world;
    Ref<ZidorSim> player = NewPlayer(*RoundWorld::NewRound());

    RoundCommandsTest() { world.AdvanceTime(TimeSpan::FromSeconds(11)); } // three balls have been called
    ~RoundCommandsTest() override { MetaTest::GameEnvironment()->Config.IsDebugEnv = false; }

    Ref<ZidorSim> NewPlayer(const ZidorSimDTO& dto) {
        const Ref<ZidorSim> made = world.builder->CreateNew(dto);
        made->RoomSim()->InitiateCommands = true;
        world.Do(made, New<JoinRoomCmd>());
        return made;
    }
    // Returns the first space that has the number of the ball at index `n`, or null if no card has this number.
    Ref<SpaceData> SpaceOfBall(size_t n) const {
        for (const Ref<ZidorCardData>& card : player->GetZidorCards())
            if (const Ref<SpaceData> space = card->GetSpaceByNumber(player->RoomSim()->Balls()[n])) return space;
        return {};
    }
    Ref<CallZidorCmd> CreateCallCmd(const std::string& pattern) const {
        const auto call = New<CallZidorCmd>();
        call->ZidorPattern = GameContent<ProtoZidorPattern>("zidor_patterns." + pattern);
        return call;
    }
};

TEST_F(RoundCommandsTest, DaubingRequiresACalledNumberAndCountsOnce) {
    size_t first = 0, late = 40;
    while (!SpaceOfBall(first)) ++first;
    while (!SpaceOfBall(late)) ++late;
    ASSERT_LT(first, 3u);
    const Ref<SpaceData> space = SpaceOfBall(first);
    const auto daub = CommandFor<DaubSpaceCmd>(space->CardIndex(), space->Index());
    EXPECT_TRUE(world.CanDo(player, daub));
    world.Do(player, daub);
    EXPECT_TRUE(space->IsUserDaub());
    world.Do(player, daub);
    EXPECT_EQ(player->GetEndOfGameMessageForOffline(nullptr)->NumberOfDaubs, 1);

    constexpr int32_t cFreeSpace = 12;
    const Ref<SpaceData> uncalled = SpaceOfBall(late);
    for (const auto& [card, index] : std::vector<std::pair<int32_t, int32_t>>{
             {uncalled->CardIndex(), uncalled->Index()}, {0, cFreeSpace}, {0, -1}, {0, 25}, {-1, 0}, {2, 0}})
        EXPECT_FALSE(world.CanDo(player, CommandFor<DaubSpaceCmd>(card, index))) << card << ' ' << index;
}

TEST_F(RoundCommandsTest, CallingBingoRequiresACompletePattern) {
    EXPECT_FALSE(world.CanDo(player, CreateCallCmd("row_3")));
    EXPECT_FALSE(world.CanDo(player, CreateCallCmd("instant_zidor"))); // always complete, but only callable by powerups
    EXPECT_FALSE(world.CanDo(player, New<CallZidorCmd>()));
    for (int32_t index : {2, 7, 17, 22}) player->GetZidorCard(0)->DaubSpace(index, true);
    EXPECT_TRUE(world.CanDo(player, CreateCallCmd("row_3")));
    world.Do(player, CreateCallCmd("row_3"));
    EXPECT_EQ(player->GetZidorCard(0)->CalledZidorCount(), 1);
    EXPECT_FALSE(world.CanDo(player, CreateCallCmd("row_3")));
}

TEST_F(RoundCommandsTest, ActivatingAPowerupRequiresAFullCharge) {
    const Ref<ZidorSimDTO> dto = RoundWorld::NewRound();
    dto->Powerups = {GameContent<ProtoPowerup>("power_ups.free_daub")};
    player = NewPlayer(*dto);
    for (int32_t charge = 0; charge < 4; ++charge) {
        EXPECT_FALSE(world.CanDo(player, New<ActivatePowerupCmd>()));
        player->PowerupManager()->AddPowerupEnergy();
    }
    EXPECT_TRUE(world.CanDo(player, New<ActivatePowerupCmd>()));
    world.Do(player, New<ActivatePowerupCmd>());
    EXPECT_FALSE(world.CanDo(player, New<ActivatePowerupCmd>()));
}

TEST_F(RoundCommandsTest, TelemetryRecordsEachDaubWithItsPowerupAndBingo) {
    for (const bool answersLater : {false, true}) { // rooms on a server answer later
        const Ref<ZidorSimDTO> dto = RoundWorld::NewRound();
        dto->Powerups = {GameContent<ProtoPowerup>("power_ups.free_daub")};
        player = NewPlayer(*dto);
        player->RoomSim()->InitiateCommands = !answersLater;
        world.AdvanceTime(TimeSpan::FromSeconds(11));
        std::vector<std::string> turns;
        const auto receiver = New<DelegateTelemetryReceiver>();
        receiver->AddOnTelemetryEvent([&](const Ref<TelemetryEvent>& record) {
            const JsonObject& turn = record->InputParams;
            turns.push_back(turn["powerup_name"].As<std::string>() +
                            (turn["zidor_achieved"].As<bool>() ? " wins" : ""));
        });
        const RoundTelemetry telemetry(player, receiver);

        size_t first = 0;
        while (!SpaceOfBall(first)) ++first;
        const Ref<SpaceData> space = SpaceOfBall(first);
        const Ref<ZidorCardData> card = player->GetZidorCard(space->CardIndex());
        for (int32_t column = 0; column < 5; ++column)
            if (column != space->Column()) card->DaubSpace(card->GetSpace(space->Row(), column)->Index(), true);
        const auto daub = CommandFor<DaubSpaceCmd>(space->CardIndex(), space->Index());
        daub->Powerup = GameContent<ProtoPowerup>("power_ups.clover");
        world.Do(player, daub);
        EXPECT_THAT(turns, testing::ElementsAre("clover wins")) << answersLater;

        turns.clear();
        for (int32_t charge = 0; charge < 3; ++charge) player->PowerupManager()->AddPowerupEnergy();
        player->GetZidorCard(0)->GetRandomUndaubedSpace()->SetPowerup(dto->Powerups[0].Proto());
        world.Do(player, New<ActivatePowerupCmd>());
        EXPECT_THAT(turns, testing::Each(testing::StartsWith("free_daub")));
        EXPECT_EQ(turns.size(), 3u) << "one space on each card, and one more by the powerup on the first card";
    }
}

TEST_F(RoundCommandsTest, CheatsWorkOnlyInDebugEnvironments) {
    const auto place = CommandFor<DEBUG_CheatActivatePowerupCmd>(0, 3);
    place->Powerup = GameContent<ProtoPowerup>("power_ups.clover");
    const std::vector<Ref<ZidorSimCommand>> cheats{CommandFor<DEBUG_CheatDaubSpaceCmd>(0, 3), place,
                                                   New<DEBUG_EndGameCmd>()};
    for (const Ref<ZidorSimCommand>& cheat : cheats) EXPECT_FALSE(world.CanDo(player, cheat));
    MetaTest::GameEnvironment()->Config.IsDebugEnv = true;
    for (const Ref<ZidorSimCommand>& cheat : cheats) EXPECT_TRUE(world.CanDo(player, cheat));
    world.Do(player, place);
    world.Do(player, CommandFor<DEBUG_CheatDaubSpaceCmd>(0, 3)); // the clover calls a bingo
    EXPECT_EQ(player->RoomSim()->CalledZidorCount(), 1);
    world.Do(player, New<DEBUG_EndGameCmd>());
    EXPECT_EQ(player->RoomSim()->RemainingBingos(), -1);
}

TEST_F(RoundCommandsTest, JoinAndExitDontChangeARemoteRoomDirectly) {
    player->RoomSim()->InitiateCommands = false;
    world.Do(player, New<ExitGameCmd>());
    EXPECT_TRUE(player->RoomSim()->RemainingBingos() > 0);
    const int32_t before = player->RoomSim()->TotalBingos();
    world.Do(player, New<JoinRoomCmd>());
    EXPECT_EQ(player->RoomSim()->TotalBingos(), before);
}

TEST_F(RoundCommandsTest, UnavailableNumberOfCardsThrows) {
    EXPECT_THROW(NewPlayer(*RoundWorld::NewRound(3)), KeyNotFoundException);
}

} // namespace
} // namespace Vintrel::Sim::ZidorSim
