// Tests rewards and messages that fly across the screen.
#include "client/fixtures/UIFixture.h"
#include "content/compiler/ProtoIDGen.h"
#include "game/loot/GeneratedLoot.h"
#include "game/resources/ProtoResource.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/effects/FlyoffManager.h"
#include "screens/ui/effects/LootVomitPieces.h"
#include "screens/ui/effects/LootVomitTarget.h"

#include <set>

using testing::ElementsAre;
using testing::IsEmpty;

namespace Brackwen::Client {

namespace {

struct ScreenEffectsTest : UIFixture {
    LootVomitProvider& rewards = *container->Resolve<LootVomitProvider>();
    FlyoffManager& flyoffs = *container->Resolve<FlyoffManager>();
    std::vector<std::string> log;

    LootVomitTarget& AddTarget(const char* id, Vec2 position) {
        const Ref<SceneObject> object = New<SceneObject>();
        object->Name = id;
        object->Place.position = position;
        auto& target = object->Add<LootVomitTarget>();
        target.TargetId = id;
        target.DestinationReachedPulseTransform = object.Get();
        container->Inject(target);
        object->SetParent(&Layer(UILayerId::HUDLayer));
        stage.Frame();
        return target;
    }
    Ref<LootVomitData> MakeBurst(const char* target, int32_t quantity) {
        const auto burst = LootVomitProvider::GenerateGenericLootVomitData(target, "chips", quantity,
                                                                           LootVomitType::ChipsSplashSmall, 1, 1);
        burst->OriginScreenPosition = {100, 200, 0};
        const auto logAs = [this, name = std::string(target)](const char* what) {
            return [this, name, what](auto&&...) { log.push_back(name + " " + what); };
        };
        burst->OnStartFly.Add(logAs("flies"));
        burst->OnFirstReachDestination.Add(logAs("arrives"));
        burst->OnEffectFinished.Add(logAs("is over"));
        return burst;
    }
};

} // namespace

TEST_F(ScreenEffectsTest, RewardsFlyToTheTargetWithTheirId) {
    const LootVomitTarget& chips = AddTarget("Resource.stamina", {200, 500});
    AddTarget("BuyButton", {-200, 500});
    ui->UIActionRegistry->TriggerAction("loot_vomit", MakeBurst("Resource.stamina", 1));
    ui->UIActionRegistry->TriggerAction("loot_vomit", MakeBurst("stars", 1)); // no target has the id "stars"
    EXPECT_TRUE(rewards.IsLootVomitActive());
    stage.Play(0.1);
    EXPECT_THAT(log, ElementsAre("Resource.stamina flies")) << "bursts must start one after another";
    stage.Play(0.1);
    EXPECT_THAT(log, ElementsAre("Resource.stamina flies", "stars flies"));
    float largestScale = 1;
    for (int i = 0; i < 150; ++i) stage.Frame(), largestScale = std::max(largestScale, chips.Owner().Place.scale.x);
    EXPECT_GT(largestScale, 1.1f);
    EXPECT_EQ(log.size(), 6u);
    EXPECT_FALSE(rewards.IsLootVomitActive());

    log.clear();
    rewards.Pause();
    ui->UIActionRegistry->TriggerAction("loot_vomit", MakeBurst("Resource.stamina", 100));
    stage.Play(1);
    EXPECT_THAT(log, IsEmpty());
    rewards.Resume();
    stage.Play(3);
    EXPECT_EQ(std::ranges::count(log, "Resource.stamina flies"), 16);
    EXPECT_EQ(std::ranges::count(log, "Resource.stamina arrives"), 1);
}

// Counters only change in the function that is passed to WhenArrived(). The function must therefore be called even if
// the burst has no target, or if its screen is closed early.
TEST_F(ScreenEffectsTest, WhenArrivedCallsBackOnceEvenWithoutATarget) {
    AddTarget("Resource.stamina", {200, 500});
    for (const char* target : {"Resource.stamina", "Resource.lp"}) {
        int calls = 0;
        Ref<LootVomitData> burst = MakeBurst(target, 5);
        burst->WhenArrived([&] { ++calls; });
        ui->UIActionRegistry->TriggerAction("loot_vomit", burst);
        EXPECT_EQ(calls, 0);
        burst = nullptr;
        stage.Play(3);
        EXPECT_EQ(calls, 1) << target;
    }
}

// Bursts start one after another, so the player may close the page with the target before the last burst starts.
TEST_F(ScreenEffectsTest, RewardsFlyToTheLastPositionOfADestroyedTarget) {
    LootVomitTarget& counter = AddTarget("progress_marker", {200, 500});
    const Ref<LootVomitData> burst = MakeBurst("progress_marker", 1);
    ui->UIActionRegistry->TriggerAction("loot_vomit", burst);
    const Vec3 place = burst->GetTargetScreenPosition();
    EXPECT_NE(place, Vec3());
    stage.Game.Destroy(counter.Owner());
    stage.Play(0.05);
    EXPECT_EQ(burst->GetTargetScreenPosition(), place) << "the burst must keep the position of its destroyed target";
    stage.Play(3);
    EXPECT_THAT(log, ElementsAre("progress_marker flies", "progress_marker arrives", "progress_marker is over"));
}

// Plays four bursts at the same time: a fountain, a shower, lightning, and a star that turns into light.
TEST_F(ScreenEffectsTest, EachKindOfBurstArrivesAndEnds) {
    const struct {
        LootVomitType type;
        const char* icon;
        int32_t quantity;
        size_t arrivals;
        Vec2 from, to; // pixels
    } bursts[] = {{LootVomitType::ChipsFountainMedium, "chips", 16, 9, {180, 420}, {120, 1180}},
                  {LootVomitType::LootShowerDiamonds, "diamonds", 30, 12, {540, 420}, {600, 1180}},
                  {LootVomitType::PowerupEnergy_Beam, "", 1, 1, {60, 100}, {360, 700}},
                  {LootVomitType::CasinoStarUp, "UI/ResourceIcons/icon_starlevel", 1, 1, {360, 950}, {360, 1220}}};
    std::vector<size_t> arrivals(std::size(bursts));
    size_t ended = 0, pulled = 0;
    for (size_t i = 0; i < std::size(bursts); ++i) {
        const auto& [type, icon, quantity, count, from, to] = bursts[i];
        const auto burst = LootVomitProvider::GenerateGenericLootVomitData("", icon, quantity, type, 1, 1);
        burst->OriginScreenPosition = {from.x, from.y, 0};
        burst->TargetScreenPosition = {to.x, to.y, 0};
        burst->OnReachDestination.Add([&arrivals, i] { ++arrivals[i]; });
        burst->OnEffectFinished.Add([&ended](LootVomitEffectBase&) { ++ended; });
        burst->OnAllDoobersPulled.Add([&pulled] { ++pulled; });
        rewards.QueueLoot(burst);
    }
    stage.Play(0.53);
    EXPECT_TRUE(stage.LooksLike("reward-effects"));
    stage.Play(4);
    for (size_t i = 0; i < std::size(bursts); ++i) EXPECT_GE(arrivals[i], bursts[i].arrivals) << i;
    EXPECT_EQ(ended, std::size(bursts));
    EXPECT_EQ(pulled, 1u) << "OnAllDoobersPulled must only be raised for the burst with enough particles";
    EXPECT_FALSE(rewards.IsLootVomitActive());
}

// Bursts reuse the icons of earlier bursts.
TEST_F(ScreenEffectsTest, ReusedIconsHaveThePictureAndSizeOfTheirBurst) {
    const auto fly = [&](LootVomitType type, const char* icon, Vec2 size) {
        const auto burst = LootVomitProvider::GenerateGenericLootVomitData("", icon, 100, type, 1, 1);
        burst->TargetScreenPosition = {360, 1200, 0};
        burst->Size = size;
        rewards.QueueLoot(burst);
        stage.Play(0.4);
        std::set<std::pair<std::string, float>> looks;
        for (const auto* piece : rewards.Owner().GetAllBelow<LootVomitBase>(Among::Active))
            if (piece->Icon) looks.emplace(piece->Icon->_picture, piece->Icon->Owner().Area.size.x);
        stage.Play(3);
        return looks;
    };
    using testing::Pair;
    EXPECT_THAT(fly(LootVomitType::SingleRoomItemFlyToProgressBar, "cup", {190, 190}), ElementsAre(Pair("cup", 190)));
    EXPECT_THAT(fly(LootVomitType::ResourceSplashSmall, "diamonds", {}), ElementsAre(Pair("diamonds", 58)));
    EXPECT_THAT(fly(LootVomitType::ClubZidorUnshownBallMeteor, "", {}), IsEmpty())
        << "icons without a picture must be hidden, because they would be white boxes";
}

TEST_F(ScreenEffectsTest, BurstsWithoutAnEffectArriveImmediately) {
    rewards._effects.clear();
    const auto burst = MakeBurst("here", 1);
    burst->TargetScreenPosition = {300, 300, 0};
    rewards.QueueLoot(burst);
    stage.Play(0.1);
    EXPECT_THAT(log, ElementsAre("here flies", "here arrives"));
    EXPECT_FALSE(rewards.IsLootVomitActive());
}

TEST_F(ScreenEffectsTest, GeneratesLootVomitDataForLoot) {
    const auto content = CompileContent(R"({"resources": {
        "stamina": {"icon": "chips", "claimed_sound": "Play_chips", "soft_limit": 9, "hard_limit": 9},
        "wood": {"icon": "wood", "is_material": true, "soft_limit": 9, "hard_limit": 9}}})");
    const auto data = [&](const char* path, double amount) {
        const auto proto = content->GetByID<ProtoResource>(ProtoIDGen::FromPath(path));
        return LootVomitProvider::GenerateLootVomitData(
            {.Type = LootType::Resource, .Proto = proto, .Amount = FixedPointNumber(amount)});
    };
    EXPECT_EQ(data("resources.stamina", 2.7)->TargetId, "Resource.stamina");
    EXPECT_EQ(data("resources.stamina", 2.7)->Quantity, 2);
    EXPECT_EQ(data("resources.stamina", 2.7)->ClaimedSound, "Play_chips");
    EXPECT_EQ(data("resources.wood", 1)->TargetId, "Material");
    EXPECT_EQ(LootVomitProvider::GenerateLootVomitData({.Type = LootType::Mail})->TargetId, "");
}

// A translated message may be too long to fit between its origin and the edge of the screen.
TEST_F(ScreenEffectsTest, FlyoffMessagesStayWithinTheScreen) {
    for (const float x : {-350.0f, 0.0f, 350.0f}) {
        const SceneObject& origin = AddTarget("here", {x, 0}).Owner();
        flyoffs.FlyFrom(origin, {.Text = "Noch nicht gerufen!", .Scale = 0.8f}, true);
        stage.Play(0.5);
        auto* flyoff = flyoffs.Owner().GetBelow<GenericFlyoff>(Among::Active);
        ASSERT_TRUE(flyoff);
        const float half = flyoff->_text[0]->PreferredSize().x * 0.8f / 2, at = flyoff->Owner().Place.position.x;
        EXPECT_GE(at - half, -360);
        EXPECT_LE(at + half, 360);
        if (x == 0) EXPECT_FLOAT_EQ(at, 0);
        stage.Play(2);
    }
    flyoffs.FlyFrom(AddTarget("beside", {720, 0}).Owner(), {.Text = "5 XP"}, true);
    stage.Play(0.1);
    EXPECT_FLOAT_EQ(flyoffs.Owner().GetBelow<GenericFlyoff>(Among::Active)->Owner().Place.position.x, 720)
        << "messages from another page must stay on that page";
}

TEST_F(ScreenEffectsTest, FlyoffMessagesFromOneOriginFollowEachOther) {
    SceneObject& here = AddTarget("here", {}).Owner();
    SceneObject& there = AddTarget("there", {0, 300}).Owner();
    const auto shown = [&] {
        std::vector<std::string> texts;
        for (const GenericFlyoff* flyoff : flyoffs.Owner().GetAllBelow<GenericFlyoff>(Among::Active))
            texts.push_back(flyoff->_text[0]->_text);
        return texts;
    };
    for (const char* text : {"one", "two"}) flyoffs.FlyFrom(here, {.Text = text}, false);
    flyoffs.FlyFrom(there, {.Text = "three"}, false);
    flyoffs.FlyFrom(here, {.Text = "now"}, true);
    EXPECT_THAT(shown(), ElementsAre("now"));
    stage.Play(0.1);
    EXPECT_THAT(shown(), ElementsAre("one", "three", "now"));
    stage.Play(0.35);
    EXPECT_THAT(shown(), ElementsAre("one", "two", "three", "now"));
    stage.Play(2);
    EXPECT_THAT(shown(), IsEmpty());
    EXPECT_FALSE(flyoffs.GetFlyoff("Flyoffs/Nothing"));
    GenericFlyoff* again = flyoffs.GetFlyoff();
    ASSERT_TRUE(again);
    EXPECT_EQ(flyoffs.Owner().Children().size(), 4u) << "finished flyoffs must be reused";
}

} // namespace Brackwen::Client
