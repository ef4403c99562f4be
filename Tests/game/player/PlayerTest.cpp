#include "game/player/PlayerCommands.h"

#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/player/DefaultNames.h"

namespace Brackwen::Sim::MetaTest {

static Ref<ProtoDataRoot> ContentWithLevels(const std::string& version, const std::string& table) {
    return Compile(R"j({
        "resources": {"stamina": {"soft_limit": 1, "hard_limit": 9}, "gold": {"soft_limit": 1, "hard_limit": 9}},
        "player_title_options": {"pre_title_1": {"title": "New"}, "post_title_1": {"title": "Dauber", "type": "Post"},
                                 "lucky": {"title": "Lucky"}},
        "misc": {"qzid_whitelist": [42]},
        "player": {"default_name": "Player {0}", "min_name_length": 1, "max_name_length": 9,
                   "level_progression_version": )j" +
                   version + R"(, "level_progression": )" + table +
                   R"(, "rewards": [{"roll_strategy": "SelectAll"}, {"roll_strategy": "SelectAll"},
                                              {"roll_strategy": "SelectAll"}]}})");
}

struct PlayerTest : testing::Test {
    const Ref<ProtoDataRoot> content = ContentWithLevels("1", "[0, 100, 300]");
    MetaWorld world{content};
    const Ref<MetaSimulation> sim = world.NewPlayer(42);
    Player& player = *sim->Player();
    std::string events;
    Subscriber subscriber;

    PlayerTest() {
        const auto& dispatcher = sim->EventDispatcher();
        subscriber.SubscribeGlobal(dispatcher, [this](const PlayerLevelUpEvent& up) {
            events += "from " + std::to_string(up.PreviousLevel) + ". ";
        });
        subscriber.SubscribeGlobal(dispatcher, [this](const PublishSocialPlayerEvent&) { events += "publish. "; });
    }
    // Returns the player as loaded with `newContent` in the next session.
    Ref<Player> ReloadPlayer(const Ref<ProtoDataRoot>& newContent) {
        if (!world.store->Contains(MetaSimulation::PID()))
            world.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
        next = std::make_unique<MetaWorld>(newContent);
        next->store->SetPersistencyData(world.store->RetrievePersistencyData(), true);
        const Ref<Player> loaded = next->store->Load<MetaSimulation>(MetaSimulation::PID())->Player();
        loaded->UpdatePlayerLevel(true);
        return loaded;
    }
    std::unique_ptr<MetaWorld> next;
};

TEST_F(PlayerTest, DefaultNamesAreTranslatedForTheReader) {
    const auto setTranslation = [](const char* form) {
        const int32_t id = LocalizedString::ComputeHash("Player {0}");
        LocalizedString::LoadLocFromCSV("\"" + std::to_string(id) + "\",\"" + form + "\"");
    };
    const auto translate = [&](const char* text) { return TranslateDefaultNames(text, sim->ProtoResolver()); };
    EXPECT_EQ(translate("Player 42"), "Player 42");
    setTranslation("Spieler {0}");
    EXPECT_EQ(player.Name(), "Player 42") << "names must be stored and sent untranslated";
    EXPECT_EQ(translate("Player 42"), "Spieler 42");
    EXPECT_EQ(translate("Player 7 thanks Player 42!"), "Spieler 7 thanks Spieler 42!");
    EXPECT_EQ(translate("Player One"), "Player One") << "names chosen by players mustn't be translated";
    EXPECT_EQ(TranslateDefaultNames("Player 42", nullptr), "Player 42");
    setTranslation("Player {0}");
}

TEST_F(PlayerTest, LevelRisesWithExperience) {
    const struct {
        int32_t xp, clampedXP, level;
    } cases[] = {{99, 99, 1}, {100, 100, 2}, {299, 299, 2}, {1000, 300, 3}, {-5, 0, 1}};
    for (const auto& each : cases) {
        player.SetXP(each.xp);
        EXPECT_EQ(player.XP(), each.clampedXP);
        EXPECT_EQ(player.Level(), each.level);
    }
    events.clear();
    player.SetXP(350);
    EXPECT_EQ(events, "from 1. publish. ");
    player.SetLevel(2);
    player.DEBUG_SetToAlmostNextLevel();
    EXPECT_EQ(player.XP(), 299);
}

TEST_F(PlayerTest, KeepsTheLevelWhenTheTableChanges) {
    player.SetXP(150);
    EXPECT_EQ(ReloadPlayer(content)->XP(), 150);
    const Ref<Player> later = ReloadPlayer(ContentWithLevels("2", "[0, 200, 500]"));
    EXPECT_EQ(later->XP(), 497);
    EXPECT_EQ(later->Level(), 2);
    // If the table changes without a new version, the player keeps the same progress within the level, here 25%.
    const Ref<Player> silent = ReloadPlayer(ContentWithLevels("1", "[0, 200, 600]"));
    EXPECT_EQ(silent->XP(), 300);
    EXPECT_EQ(silent->Level(), 2);
}

TEST_F(PlayerTest, HasANameAndATitle) {
    EXPECT_EQ(player.Name(), "Player 42");
    EXPECT_TRUE(player.IsOnWhiteList());
    EXPECT_FALSE(world.NewPlayer(43)->Player()->IsOnWhiteList());
    EXPECT_EQ(player.Title(), "New Dauber");
    const auto lucky = content->CreateProtoRef<ProtoPlayerTitleOption>(ProtoIDGen::Of("player_title_options.lucky"));
    player.SetTitle(lucky, {});
    EXPECT_EQ(player.Title(), "Lucky Dauber");
    player.SetName("Ann");
    EXPECT_EQ(ReloadPlayer(content)->Name() + ", " + ReloadPlayer(content)->Title(), "Ann, Lucky Dauber");
}

TEST(PlayerCommands, SetTheNameAndEarnedPortraits) {
    const MetaWorld world;
    const Ref<MetaSimulation> sim = world.NewPlayer(1);
    world.player->SetSim(sim);
    sim->Player()->NameReservationExpired = true;
    const auto name = New<SetPlayerNameCmd>();
    name->Name = "Bob";
    world.Handle(name);
    EXPECT_EQ(sim->Player()->Name(), "Bob");
    EXPECT_FALSE(sim->Player()->NameReservationExpired);

    const auto portrait = New<SetPlayerPortraitCmd>();
    portrait->PortraitProtoID = 5;
    world.Handle(portrait);
    EXPECT_EQ(sim->Player()->Portrait().PortraitKey, IDs::DefaultPortraitKey)
        << "a portrait must be earned before it can be used";
    sim->PortraitItems()->Add(New<PortraitItem>(ProtoRef<ProtoPortraitOption>::CreateInvalid(5)), true);
    world.Handle(portrait);
    EXPECT_EQ(sim->Player()->Portrait().PortraitKey, 5);
    EXPECT_EQ(sim->Player()->Portrait().FrameKey, IDs::DefaultFrameKey);
}

} // namespace Brackwen::Sim::MetaTest
