#include "core/events/Subscriber.h"
#include "game/EventDomains.h"
#include "game/MetaWorld.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/zidor/RoundWorld.h"
#include "game/zidor/round/PreplacedPowerups.h"

namespace Vintrel::Sim::ZidorSim {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct PowerupsInRoundTest : testing::Test {
    RoundWorld world;
    Ref<ZidorSim> player = NewPlayer(2);
    std::vector<DaubedSpaceEvent> daubs; // by powerups
    Core::Subscriber events;

    PowerupsInRoundTest() {
        events.SubscribeGlobal(SimEventDomains::ZidorSim(), [this](const DaubedSpaceEvent& daub) {
            if (!daub.IsUserDaub) daubs.push_back(daub);
        });
    }

    Ref<ZidorSim> NewPlayer(int32_t cards, const std::string& room = "hall", const char* powerup = nullptr,
                            int64_t seed = RoundWorld::cSeed) {
        const Ref<ZidorSimDTO> dto = RoundWorld::NewRound(cards, room);
        dto->SimSeed = seed;
        if (powerup) dto->Powerups.assign(3, Powerup(powerup));
        const Ref<ZidorSim> made = world.builder->CreateNew(*dto);
        made->RoomSim()->InitiateCommands = true;
        return made;
    }
    static Ref<ProtoPowerup> Powerup(const std::string& name) { return GameContent<ProtoPowerup>("power_ups." + name); }
    void Put(const std::string& name, int32_t card, int32_t space) {
        player->GetZidorCard(card)->GetSpace(space)->SetPowerup(Powerup(name));
    }
    void Daub(int32_t card, int32_t space) {
        player->Process([&] { player->DaubSpace(card, space, true); });
    }
    std::vector<int32_t> SpacesDaubed() const {
        std::vector<int32_t> spaces;
        for (const DaubedSpaceEvent& daub : daubs)
            spaces.push_back(player->GetZidorCard(daub.CardIndex)->GetSpaceByNumber(daub.Number)->Index());
        return spaces;
    }
    const EndOfGameMessage& Won() { return *player->GetEndOfGameMessageForOffline(nullptr); }
};

TEST_F(PowerupsInRoundTest, DaubOneSpaceAfterTheOther) {
    Put("dominoes", 0, 0);
    Put("free_daub", 0, 1); // acts before the dominoes continue
    Daub(0, 0);
    const std::vector<int32_t> spaces = SpacesDaubed();
    ASSERT_EQ(spaces.size(), 3u);
    EXPECT_EQ(spaces[0], 1);
    EXPECT_EQ(spaces[2], 2);
    EXPECT_EQ(daubs[0].AnimationData->DelayAnimTime, 0.25f);
    EXPECT_FALSE(daubs[1].AnimationData);
    EXPECT_EQ(daubs[2].AnimationData->DelayAnimTime, 0.5f);
    EXPECT_EQ(daubs[1].FromPowerup._number, player->GetZidorCard(0)->GetSpace(1)->Value());
}

TEST_F(PowerupsInRoundTest, FlyFromSpaceToSpace) {
    Put("rocket", 0, 0);
    Daub(0, 0);
    ASSERT_EQ(daubs.size(), 3u);
    std::vector<float> delays, left;
    for (const DaubedSpaceEvent& daub : daubs) {
        delays.push_back(daub.AnimationData->DelayAnimTime);
        left.push_back(daub.AnimationData->TimeToEnd);
    }
    EXPECT_THAT(delays, ElementsAre(0.5f, 1.0f, 1.5f));
    EXPECT_THAT(left, ElementsAre(1.0f, 0.5f, 0.0f));
    EXPECT_NE(daubs[1].AnimationData->Direction, GridStep());
    EXPECT_EQ(daubs[2].AnimationData->Direction, GridStep());

    daubs.clear();
    Put("bubbles", 1, 0); // a corner, which has three neighbours
    Daub(1, 0);
    EXPECT_THAT(SpacesDaubed(), testing::UnorderedElementsAre(1, 5, 6));
}

// A rocket's path may lead back to a space that it has already daubed.
TEST_F(PowerupsInRoundTest, DaubEachSpaceOnce) {
    for (int32_t start = 0; start < 25; ++start) {
        player = NewPlayer(1);
        if (player->GetZidorCard(0)->GetSpace(start)->FreeSpace()) continue;
        daubs.clear();
        Put("rocket", 0, start);
        Daub(0, start);
        std::vector<int32_t> spaces = SpacesDaubed();
        std::ranges::sort(spaces);
        EXPECT_EQ(std::ranges::adjacent_find(spaces), spaces.end()) << "from " << start;
    }
}

TEST_F(PowerupsInRoundTest, CallNoBingoOnALockedCard) {
    Put("clover", 0, 3);
    player->GetZidorCard(0)->SetState(ZidorCardData::ECardState::Locked);
    EXPECT_NO_THROW(player->Process([&] { player->DaubSpace(0, 3, false); })) << "it would break off the player's tap";
}

TEST_F(PowerupsInRoundTest, LeaveTheOtherCardsAtTheirLimit) {
    player = NewPlayer(2, "paris");
    for (int32_t card : {0, 1}) Put("chest", card, 3);
    Put("chest", 0, 4);
    Daub(0, 3);
    ASSERT_EQ(Won().LootContainers.size(), 1u);
    EXPECT_EQ(Won().LootContainers[0].size(), 3u);
    EXPECT_FALSE(player->GetZidorCard(1)->GetSpace(3)->Powerup());
    EXPECT_TRUE(player->GetZidorCard(0)->GetSpace(4)->Powerup());
    player = NewPlayer(2); // in the hall, which has no loot for chests
    Put("chest", 0, 3);
    Daub(0, 3);
    EXPECT_THAT(Won().LootContainers, IsEmpty());
}

TEST_F(PowerupsInRoundTest, MayShareASpace) {
    player = NewPlayer(1, "hall", "double_chips");
    const Ref<SpaceData> space = player->GetZidorCard(0)->GetSpace(3);
    space->SetSubSymbolPowerup(Powerup("double_chips"));
    Put("purse", 0, 3);
    Daub(0, 3);
    EXPECT_EQ(Won().LootModifiers.size(), 1u);
    EXPECT_EQ(Won().BoardLoot.size(), 2u); // the loot of the daub and the purse
    EXPECT_EQ(player->PowerupManager()->GetPowerupDaubCount(Powerup("purse")), 1);
}

TEST_F(PowerupsInRoundTest, ComeToTheCardsOfThePlayerWhoHasDrawnThem) {
    for (const auto& powerup : GameContent<ProtoZidorRoom>("zidor_rooms.london")->AvailablePowerups()) {
        const std::string name(powerup->ProtoName());
        if (name == "chest" || name == "club_ball") continue; // players can't draw these
        player = NewPlayer(1, "hall", name.c_str());
        const auto count = [&] {
            const auto& spaces = player->GetZidorCard(0)->Spaces();
            return std::ranges::count_if(spaces, [](const auto& space) { return space->IsOccupied(); }) +
                   std::ranges::count_if(spaces, [](const auto& space) { return space->IsSubSymbolOccupied(); });
        };
        const auto before = count();
        player->Process([&] { player->PowerupManager()->ActivatePowerup(); });
        EXPECT_GT(count(), before) << name;
    }
}

TEST_F(PowerupsInRoundTest, WaitForEachOther) {
    player = NewPlayer(1, "hall", "firework");
    const auto& powerups = player->PowerupManager();
    const auto activate = [&] {
        while (powerups->AddPowerupEnergy()) {
        }
        if (!powerups->CanActivatePowerup()) return false;
        player->Process([&] { powerups->ActivatePowerup(); });
        return true;
    };
    const auto wait = [&](TimeSpan time) {
        world.Pass(time);
        player->UpdateTo(player->CommandTime());
    };
    EXPECT_TRUE(activate());
    EXPECT_EQ(powerups->GetTotalPlacedPowerups(), 2); // the room's purse, and the firework
    wait(TimeSpan::FromSeconds(15) - TimeSpan{1});
    EXPECT_FALSE(activate());
    EXPECT_EQ(powerups->PowerupEnergy(), 0);
    Put("hourglass", 0, 0);
    Daub(0, 0);
    EXPECT_FALSE(activate()); // the hourglass doesn't end the current cooldown
    wait(TimeSpan{1});
    EXPECT_TRUE(activate());
    EXPECT_TRUE(activate());
    EXPECT_FALSE(powerups->NextPowerup());
    EXPECT_THROW(player->Process([&] { powerups->ActivatePowerup(); }), ArgumentOutOfRangeException);
}

TEST_F(PowerupsInRoundTest, PayMoreForPowerballs) {
    int32_t powerball = 0; // one that is on all four cards
    const auto isWanted = [&](int32_t number) {
        return player->RoomSim()->WasBallPowerball(number) &&
               std::ranges::all_of(player->GetZidorCards(), [&](const auto& card) { return card->HasNumber(number); });
    };
    for (int64_t seed = 1; powerball == 0; ++seed) {
        player = NewPlayer(4, "hall", nullptr, seed);
        for (int32_t ball = 1; ball <= 75; ++ball)
            if (isWanted(ball)) powerball = ball;
    }
    for (const Ref<ZidorCardData>& card : player->GetZidorCards())
        card->GetSpaceByNumber(powerball)->SetPowerup(nullptr);
    for (const Ref<ZidorCardData>& card : player->GetZidorCards()) {
        EXPECT_FALSE(Won().ReceivedQuadPowerballBonus);
        Daub(card->CardIndex(), card->GetSpaceByNumber(powerball)->Index());
        EXPECT_EQ(Won().BoardLoot.back().WholeAmount(), 20);
    }
    EXPECT_TRUE(Won().ReceivedQuadPowerballBonus);
}

// Live events.

TEST(PreplacedPowerupsTest, AreMergedByTheirCategories) {
    const Ref<ProtoDataRoot> root = MetaTest::Compile(R"j({
        "quality": {"common": {"friendly_name": "^Common^", "friendly_description": "^Common^"}},
        "power_ups": {
            "purse": {"rarity": "quality.common", "score_exp": 1, "behavior": "Chips", "category": "Chips"},
            "wallet": {"rarity": "quality.common", "score_exp": 1, "behavior": "Chips", "category": "Chips"},
            "clover": {"rarity": "quality.common", "score_exp": 1, "behavior": "InstantZidor"}},
        "scheduled_events": {"all": {"preplaced_powerups": [
            {"powerups": {"roll_strategy": "SelectAll", "table_entries": [{"powerup_proto": "power_ups.purse"}]}},
            {"powerups": {"roll_strategy": "SelectAll", "table_entries": [
                {"powerup_proto": "power_ups.purse"}, {"powerup_proto": "power_ups.purse"},
                {"powerup_proto": "power_ups.clover"}]}},
            {"same_category_resolution": "Replace", "powerups": {"roll_strategy": "SelectAll", "table_entries": [
                {"powerup_proto": "power_ups.wallet"}]}},
            {"same_category_resolution": "Skip", "powerups": {"roll_strategy": "SelectAll", "table_entries": [
                {"powerup_proto": "power_ups.wallet"}]}},
            {"same_category_resolution": "Add", "powerups": {"roll_strategy": "SelectAll", "table_entries": [
                {"powerup_proto": "power_ups.wallet"}]}}]}}})j");
    ASSERT_TRUE(root);
    const auto& lists =
        root->GetByID<ProtoScheduledEvent>(ProtoIDGen::FromPath("scheduled_events.all"))->PreplacedPowerups;
    const auto merged = [&](size_t room, size_t event) {
        std::string names;
        const PreplacedPowerups powerups(lists[room]->Powerups, {lists[event]}, New<PowerupContext>(nullptr, nullptr));
        powerups.ForEach([&](const PowerupEntry& entry) { names += std::string(entry.Powerup->ProtoName()) + ' '; });
        return names;
    };
    constexpr size_t cOne = 0, cTwo = 1, cReplace = 2, cSkip = 3, cAdd = 4;
    EXPECT_EQ(merged(cOne, cReplace), "purse wallet ");
    EXPECT_EQ(merged(cTwo, cReplace), "clover wallet ");
    EXPECT_EQ(merged(cTwo, cSkip), "purse purse clover ");
    EXPECT_EQ(merged(cTwo, cAdd), "purse purse clover wallet ");
}

// Items under the spaces.

struct ItemsInRoundTest : PowerupsInRoundTest, testing::WithParamInterface<int32_t> {};

TEST_P(ItemsInRoundTest, LockTheirCardWhetherTheBingoCountsOrNot) {
    player = NewPlayer(GetParam(), "kitchen");
    player->Process([&] { player->JoinRoom("Ann"); });
    ZidorCardData& card = *player->GetZidorCard(0);
    int32_t locked = 0;
    events.SubscribeGlobal(SimEventDomains::ZidorSim(), [&](const CardStateUpdateEvent&) { ++locked; });
    for (int32_t space = 0; card.CardState() == ZidorCardData::ECardState::Open; ++space)
        player->Process([&] {
            player->DaubSpace(0, space, true);
            player->CheckToZidorOnCard(0, true);
        });
    EXPECT_EQ(locked, 1);
    const int32_t daubed = Won().NumberOfDaubs;
    Daub(0, 24);
    EXPECT_EQ(Won().NumberOfDaubs, daubed);
    const bool isBingoAllowed = GetParam() > 1;
    EXPECT_EQ(Won().HighestZidorPlace, isBingoAllowed ? 1 : -1);
    EXPECT_EQ(Won().ZidorBonusAwards.Count(), isBingoAllowed ? 1u : 0u);

    const Ref<ZidorSim> phone = NewPlayer(GetParam(), "kitchen"); // the room's answer didn't reach the phone
    EXPECT_EQ(phone->CatchUp(*player).size(), isBingoAllowed ? 1u : 0u);
    EXPECT_EQ(phone->CatchUp(*player).size(), 0u);
}
INSTANTIATE_TEST_SUITE_P(Cards, ItemsInRoundTest, testing::Values(1, 2));

} // namespace
} // namespace Vintrel::Sim::ZidorSim
