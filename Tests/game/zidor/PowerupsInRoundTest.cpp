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
    std::vector<DaubedSpaceEvent> powerupDaubs;
    Core::Subscriber events;

    PowerupsInRoundTest() {
        events.SubscribeGlobal(SimEventDomains::ZidorSim(), [this](const DaubedSpaceEvent& daub) {
            if (!daub.IsUserDaub) powerupDaubs.push_back(daub);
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
    void PutPowerup(const std::string& name, int32_t card, int32_t space) {
        player->GetZidorCard(card)->GetSpace(space)->SetPowerup(Powerup(name));
    }
    void Daub(int32_t card, int32_t space) {
        player->Process([&] { player->DaubSpace(card, space, true); });
    }
    std::vector<int32_t> SpacesDaubed() const {
        std::vector<int32_t> spaces;
        for (const DaubedSpaceEvent& daub : powerupDaubs)
            spaces.push_back(player->GetZidorCard(daub.CardIndex)->GetSpaceByNumber(daub.Number)->Index());
        return spaces;
    }
    const EndOfGameMessage& Result() { return *player->GetEndOfGameMessageForOffline(nullptr); }
};

TEST_F(PowerupsInRoundTest, DominoesDaubOneSpaceAfterAnother) {
    PutPowerup("dominoes", 0, 0);
    PutPowerup("free_daub", 0, 1); // takes effect before the dominoes continue
    Daub(0, 0);
    const std::vector<int32_t> spaces = SpacesDaubed();
    ASSERT_EQ(spaces.size(), 3u);
    EXPECT_EQ(spaces[0], 1);
    EXPECT_EQ(spaces[2], 2);
    EXPECT_EQ(powerupDaubs[0].AnimationData->DelayAnimTime, 0.25f);
    EXPECT_FALSE(powerupDaubs[1].AnimationData);
    EXPECT_EQ(powerupDaubs[2].AnimationData->DelayAnimTime, 0.5f);
    EXPECT_EQ(powerupDaubs[1].FromPowerup._number, player->GetZidorCard(0)->GetSpace(1)->Value());
}

TEST_F(PowerupsInRoundTest, RocketAndBubblesDaubNearbySpaces) {
    PutPowerup("rocket", 0, 0);
    Daub(0, 0);
    ASSERT_EQ(powerupDaubs.size(), 3u);
    std::vector<float> delays, left;
    for (const DaubedSpaceEvent& daub : powerupDaubs) {
        delays.push_back(daub.AnimationData->DelayAnimTime);
        left.push_back(daub.AnimationData->TimeToEnd);
    }
    EXPECT_THAT(delays, ElementsAre(0.5f, 1.0f, 1.5f));
    EXPECT_THAT(left, ElementsAre(1.0f, 0.5f, 0.0f));
    EXPECT_NE(powerupDaubs[1].AnimationData->Direction, GridStep());
    EXPECT_EQ(powerupDaubs[2].AnimationData->Direction, GridStep());

    powerupDaubs.clear();
    PutPowerup("bubbles", 1, 0); // a corner space has three neighbours
    Daub(1, 0);
    EXPECT_THAT(SpacesDaubed(), testing::UnorderedElementsAre(1, 5, 6));
}

// A rocket's path may return to a space that the rocket has already daubed.
TEST_F(PowerupsInRoundTest, RocketDaubsEachSpaceOnce) {
    for (int32_t start = 0; start < 25; ++start) {
        player = NewPlayer(1);
        if (player->GetZidorCard(0)->GetSpace(start)->FreeSpace()) continue;
        powerupDaubs.clear();
        PutPowerup("rocket", 0, start);
        Daub(0, start);
        std::vector<int32_t> spaces = SpacesDaubed();
        std::ranges::sort(spaces);
        EXPECT_EQ(std::ranges::adjacent_find(spaces), spaces.end()) << "from " << start;
    }
}

TEST_F(PowerupsInRoundTest, CloverCallsNoBingoOnALockedCard) {
    PutPowerup("clover", 0, 3);
    player->GetZidorCard(0)->SetState(ZidorCardData::ECardState::Locked);
    EXPECT_NO_THROW(player->Process([&] { player->DaubSpace(0, 3, false); }))
        << "the player's daub must count even if the clover can't call a bingo";
}

TEST_F(PowerupsInRoundTest, ChestsDisappearFromOtherCardsAtTheirDaubLimit) {
    player = NewPlayer(2, "paris");
    for (int32_t card : {0, 1}) PutPowerup("chest", card, 3);
    PutPowerup("chest", 0, 4);
    Daub(0, 3);
    ASSERT_EQ(Result().LootContainers.size(), 1u);
    EXPECT_EQ(Result().LootContainers[0].size(), 3u);
    EXPECT_FALSE(player->GetZidorCard(1)->GetSpace(3)->Powerup());
    EXPECT_TRUE(player->GetZidorCard(0)->GetSpace(4)->Powerup());
    player = NewPlayer(2); // the hall has no loot for chests
    PutPowerup("chest", 0, 3);
    Daub(0, 3);
    EXPECT_THAT(Result().LootContainers, IsEmpty());
}

TEST_F(PowerupsInRoundTest, TwoPowerupsCanShareASpace) {
    player = NewPlayer(1, "hall", "double_chips");
    const Ref<SpaceData> space = player->GetZidorCard(0)->GetSpace(3);
    space->SetSubSymbolPowerup(Powerup("double_chips"));
    PutPowerup("purse", 0, 3);
    Daub(0, 3);
    EXPECT_EQ(Result().LootModifiers.size(), 1u);
    EXPECT_EQ(Result().BoardLoot.size(), 2u); // the loot of the daub and of the purse
    EXPECT_EQ(player->PowerupManager()->GetPowerupDaubCount(Powerup("purse")), 1);
}

TEST_F(PowerupsInRoundTest, ActivationPlacesEachPowerupOnACard) {
    for (const auto& powerup : GameContent<ProtoZidorRoom>("zidor_rooms.london")->AvailablePowerups()) {
        const std::string name(powerup->ProtoName());
        if (name == "chest" || name == "club_ball") continue; // players can't roll these powerups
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

TEST_F(PowerupsInRoundTest, HaveACooldownBetweenActivations) {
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
        world.AdvanceTime(time);
        player->UpdateTo(player->CommandTime());
    };
    EXPECT_TRUE(activate());
    EXPECT_EQ(powerups->GetTotalPlacedPowerups(), 2); // the room's purse and the firework
    wait(TimeSpan::FromSeconds(15) - TimeSpan{1});
    EXPECT_FALSE(activate());
    EXPECT_EQ(powerups->PowerupEnergy(), 0);
    PutPowerup("hourglass", 0, 0);
    Daub(0, 0);
    EXPECT_FALSE(activate()); // the hourglass doesn't end the current cooldown
    wait(TimeSpan{1});
    EXPECT_TRUE(activate());
    EXPECT_TRUE(activate());
    EXPECT_FALSE(powerups->NextPowerup());
    EXPECT_THROW(player->Process([&] { powerups->ActivatePowerup(); }), ArgumentOutOfRangeException);
}

TEST_F(PowerupsInRoundTest, PowerballsPayMoreAndGrantABonusOnFourCards) {
    int32_t powerball = 0; // a powerball whose number is on all four cards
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
        EXPECT_FALSE(Result().ReceivedQuadPowerballBonus);
        Daub(card->CardIndex(), card->GetSpaceByNumber(powerball)->Index());
        EXPECT_EQ(Result().BoardLoot.back().WholeAmount(), 20);
    }
    EXPECT_TRUE(Result().ReceivedQuadPowerballBonus);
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

// Items hidden under the spaces.

struct ItemsInRoundTest : PowerupsInRoundTest, testing::WithParamInterface<int32_t> {};

TEST_P(ItemsInRoundTest, CompleteItemsLockTheirCardWithOrWithoutABingo) {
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
    const int32_t daubed = Result().NumberOfDaubs;
    Daub(0, 24);
    EXPECT_EQ(Result().NumberOfDaubs, daubed);
    const bool isBingoAllowed = GetParam() > 1;
    EXPECT_EQ(Result().HighestZidorPlace, isBingoAllowed ? 1 : -1);
    EXPECT_EQ(Result().ZidorBonusAwards.Count(), isBingoAllowed ? 1u : 0u);

    const Ref<ZidorSim> phone = NewPlayer(GetParam(), "kitchen"); // a device that missed the room's response
    EXPECT_EQ(phone->CatchUp(*player).size(), isBingoAllowed ? 1u : 0u);
    EXPECT_EQ(phone->CatchUp(*player).size(), 0u);
}
INSTANTIATE_TEST_SUITE_P(Cards, ItemsInRoundTest, testing::Values(1, 2));

} // namespace
} // namespace Vintrel::Sim::ZidorSim
