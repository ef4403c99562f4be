// Tests conditions that depend on the player, and the command that stores the content version with the player.
#include "core/events/Subscriber.h"
#include "game/DCCSyncCmd.h"
#include "game/MetaWorld.h"
#include "game/ProtoLink.h"
#include "game/downloads/ProtoContentDownload.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim::MetaTest {
namespace PlayerContentTest {

struct Advert : ProtoObject {
    Ref<ProtoLink> Link;
    static void Describe(DescriptionOf<Advert>& type) {
        ProtoDescription b(type);
        b.Instance("player_content_test_advert");
        QZ_KEY(Link, "link").Validated();
    }
};

TEST(PlayerContent, ConditionsDependOnThePlayer) {
    Types::Register("BrackwenSim", {&TypeOf<Advert>()});
    const Ref<ProtoDataRoot> root = Compile(R"({
        "content_download": {"conditional_downloads": [{"exp": "Sim.Player.QzID > 5", "download_groups": ["town"]}]},
        "player_content_test_advert": {"link": {"uri": "zidor://shop", "requirement": {"exp": "Sim.TotalDaysPlayed > 2"}}}
    })");
    ASSERT_TRUE(root);
    const MetaWorld world;
    const auto download = root->GetByID<ProtoContentDownload>(IDs::ContentDownload);
    for (const int64_t qzID : {5, 6})
        EXPECT_EQ(
            download->ConditionalDownloads()[0]->ShouldDownload(New<DownloadConditionContext>(world.NewPlayer(qzID))),
            qzID == 6);

    const auto advert = root->GetByID<Advert>(ProtoIDGen::Of("player_content_test_advert"));
    const Ref<MetaSimulation> sim = world.NewPlayer(1);
    EXPECT_FALSE(advert->Link->UriRequirement->CheckRequirements(sim));
    sim->TotalDaysPlayed = 3;
    EXPECT_TRUE(advert->Link->UriRequirement->CheckRequirements(sim));
}

TEST(DCCSync, StoresTheContentVersionWithThePlayer) {
    const MetaWorld world;
    const Ref<MetaSimulation> sim = world.NewPlayer(1);
    world.player->SetSim(sim);
    Subscriber subscriber;
    std::string versions;
    subscriber.SubscribeGlobal(sim->EventDispatcher(),
                               [&](const DCC::Shared::DCCUpdateLocalEvent& update) { versions += update.VersionHash; });
    const auto sync = New<DCC::Shared::DCCSyncCmd>();
    sync->VersionHash = "a1";
    sync->SegmentedInfo = "whales,new";
    world.Handle(sync);
    world.Handle(sync);
    EXPECT_EQ(versions, "a1a1");
    EXPECT_EQ(sim->DynamicDataHash + sim->SegmentedInfo, "a1whales,new");
}

} // namespace PlayerContentTest
} // namespace Brackwen::Sim::MetaTest
