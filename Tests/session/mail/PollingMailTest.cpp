#include "session/mail/PollingMailSystem.h"

#include "SharedManualClock.h"
#include "client/fixtures/HeadlessClient.h"
#include "core/events/Publish.h"
#include "game/liveevents/EventCommands.h"
#include "game/mail/Mailbox.h"
#include "game/player/PlayerCommands.h"
#include "screens/navigation/NavState.h"

#include <filesystem>

namespace Brackwen::Client {
namespace {

using Testing::HeadlessClient;
using enum AppStateChange;

struct PollingMailTest : testing::Test {
    const Ref<SharedManualClock> clock = New<SharedManualClock>(DateTime({2021, 3, 4}, DateTimeKind::Utc));
    const std::string folder = testing::TempDir() + "polling_mail";
    const OfflineMessages server = OfflineMessages::Of(folder);
    HeadlessClient client{*clock};
    Ref<PollingMailSystem> mail;
    std::vector<UnreadMailEvent> reports;
    Subscriber subscriber;

    PollingMailTest() {
        std::filesystem::remove_all(folder);
        client.SignInOffline(folder);
        const auto player = New<SimpleSimulationProvider<MetaSimulation>>();
        player->SetSim(client.sim);
        mail = New<PollingMailSystem>(
            PollingMailSystem::Services{clock, player, client.game.SharedValues, client.game.Commands, {}});
        mail->Initialize();
        subscriber.SubscribeGlobal(client.game.Presentation, [this](const UnreadMailEvent& event) {
            EXPECT_EQ(client.sim->UnreadMailCount, event.NumUnreadMessages);
            reports.push_back(event);
        });
    }
    ~PollingMailTest() override { mail->Shutdown(false); }

    void Send(const std::string& id) {
        server.Add("mail:7", id, JsonObject{{"title", id}, {"rewards", JsonObject{{"chips", 50}}}});
    }
    template<class T> void Publish(const T& event) { PublishGlobal(client.game.Presentation, event); }
    // Waits until unread mail has been reported `times` times in total.
    void WaitForReports(size_t times) {
        while (reports.size() < times) client.Frame();
    }
    // Waits until the server has answered all requests.
    void Settle() {
        client.Do(New<SetPlayerNameCmd>());
        client.Await(client.game.Batch->FlushPendingBatchAsync());
    }
    std::vector<Ref<Message>> Mail() { return client.Await(mail->GetMailAsync()); }
};

TEST_F(PollingMailTest, ReportsNewMailInTheLobbyAndFetchesIt) {
    const auto countBefore = static_cast<int32_t>(client.sim->Mailbox().Messages().size());
    Send("first");
    Publish(NavStateTransitionEvent{"", "enter_metagame"});
    WaitForReports(1);
    EXPECT_EQ(reports[0].NumUnreadMessages, countBefore + 1);
    EXPECT_TRUE(reports[0].NewUnreadMessages);

    EXPECT_EQ(std::ssize(Mail()), countBefore + 1);
    EXPECT_EQ(server.Count("mail:7"), 0) << "fetched mail must be deleted from the server";
    const Ref<Message> letter = Mail().back();
    client.Await(mail->ClaimAttachmentsAsync(letter));
    EXPECT_TRUE(Mail().back()->AttachmentsClaimed());
    client.Await(mail->DeleteAsync(letter));
    EXPECT_EQ(std::ssize(Mail()), countBefore);

    clock->Advance(TimeSpan::FromMinutes(5));
    WaitForReports(2);
    EXPECT_EQ(reports[1].NumUnreadMessages, countBefore);
    EXPECT_FALSE(reports[1].NewUnreadMessages);
}

TEST_F(PollingMailTest, ReportsMailCreatedByACommandImmediately) {
    Publish(NavStateTransitionEvent{"", "enter_metagame"});
    Settle();
    const size_t before = reports.size();
    client.Do(New<SeenTownCmd>());
    WaitForReports(before + 1);
    EXPECT_TRUE(reports.back().NewUnreadMessages);
}

TEST_F(PollingMailTest, PausesWhileThePlayerIsAway) {
    Send("first");
    Publish(NavStateTransitionEvent{"", "enter_metagame"});
    WaitForReports(1);
    for (const AppStateChange change : {LostFocus, Paused}) Publish(AppStateChangedEvent{change});
    Send("second");
    clock->Advance(TimeSpan::FromMinutes(20));
    Settle();
    EXPECT_EQ(reports.size(), 1);
    for (const AppStateChange change : {Unpaused, GainedFocus}) Publish(AppStateChangedEvent{change});
    WaitForReports(2);

    Publish(NavStateTransitionEvent{"enter_metagame", "enter_front_end"});
    Send("third");
    clock->Advance(TimeSpan::FromMinutes(20));
    Settle();
    EXPECT_EQ(reports.size(), 2);

    Publish(NavStateTransitionEvent{"", "enter_metagame"});
    WaitForReports(3);
    Publish(AppStateChangedEvent{LostFocus});
    Publish(NavStateTransitionEvent{"enter_metagame", "enter_front_end"});
    Send("fourth");
    clock->Advance(TimeSpan::FromMinutes(20));
    Publish(AppStateChangedEvent{GainedFocus});
    Settle();
    EXPECT_EQ(reports.size(), 3);
}

} // namespace
} // namespace Brackwen::Client
