#include "session/chat/ChatManager.h"

#include "SharedManualClock.h"
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/HeadlessClient.h"
#include "engine/LoopbackServer.h"
#include "game/clubs/Guild.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/chat/ClubNews.h"

#include <filesystem>
#include <gmock/gmock.h>
#include <mutex>

namespace Brackwen::Client {
namespace {

using Engine::Testing::LoopbackServer;
using testing::ElementsAre;
using Testing::HeadlessClient;

struct ChatLog final : Object, IChatSubscriber {
    void OnChannelLeave(const ChatChannel&) override { lines.push_back("left"); }
    void OnChannelJoin(const ChatChannel& channel) override {
        lines.push_back("joined " + channel.ChannelDesc().ChannelId + TextOf(channel.History()));
    }
    void OnNewMessages(const ChatChannel&, const std::vector<ChatMessage>& messages) override {
        lines.push_back("new" + TextOf(messages));
    }
    void OnMessageSent(const ChatChannel&, const ChatMessage& message) override {
        lines.push_back("sent " + message.Message);
    }
    void OnMessageRefused(const ChatChannel&, const ChatMessage& message) override {
        lines.push_back("refused " + message.Message);
    }
    static std::string TextOf(const auto& messages) {
        std::string text;
        for (const ChatMessage& message : messages) text += " " + message.Username + ":" + message.Message;
        return text;
    }
    std::vector<std::string> lines;
};

struct ChatManagerTest : testing::Test {
    const Ref<SharedManualClock> clock = New<SharedManualClock>(DateTime({2021, 3, 4}, DateTimeKind::Utc));
    const std::string folder = testing::TempDir() + "chat";
    HeadlessClient client{*clock};
    const Ref<UIActionRegistry> actions = New<UIActionRegistry>();
    const Ref<Engine::Preferences> preferences =
        New<Engine::Preferences>(folder + "/preferences.json", *clock, client.main);
    Ref<ChatManager> chat;
    const Ref<ChatLog> log = New<ChatLog>();

    std::mutex mutex;
    std::vector<std::string> asked, answers{"{}"}; // the last answer is used for all further requests
    const LoopbackServer server{[this](const LoopbackServer::Request& request) {
        const std::lock_guard lock(mutex);
        asked.push_back(request.Content);
        return LoopbackServer::Answer(200, answers[std::min(asked.size(), answers.size()) - 1]);
    }};

    ChatManagerTest() {
        std::filesystem::remove_all(folder);
        client.SignInOffline(folder);
        client.sim->Guild()->Descriptor.Name = "Owls";
        const auto player = New<SimpleSimulationProvider<MetaSimulation>>();
        player->SetSim(client.sim);
        chat = New<ChatManager>(ChatManager::Services{.Clock = clock,
                                                      .Time = New<SystemTimeProvider>(*clock),
                                                      .Http = New<Engine::HttpClient>(),
                                                      .Sessions = client.game.Sessions,
                                                      .Player = player,
                                                      .Content = client.game.Content,
                                                      .Actions = actions,
                                                      .Preferences = preferences});
        chat->AddSubscriber(log);
        log->lines.clear();
    }
    ~ChatManagerTest() override { chat->Shutdown(); }
};

TEST_F(ChatManagerTest, DeliversTheClubsMessages) {
    const DeferredClient::Testing::LogWatch errors;
    preferences->SetText("chat_viewed_time", "100");
    answers = {R"({"msgs": [{"user": "Bo", "qzid": 8, "text": "Hi", "ts": "90"}, {"type": "event"}], "idx": 4})",
               R"({"msgs": [{"user": "Ann", "qzid": 7, "text": "mine"}, {"text": "x", "ts": "soon"}, {"ts": -1},
                            {"category": "system-message", "text": "Bye", "event": "memberremoved", "target": 7, "ts": 200}], "idx": 6})",
               "no JSON", R"({"msgs": [], "idx": 6})"};
    int32_t removals = 0;
    std::vector<bool> isUnread; // whether there were unread messages after each answer
    ActionSubscriber listening;
    listening.On(actions, "guild_member_removed", log.Get(), [&](ChatLog&) { ++removals; });
    listening.On(actions, "guild_chat_new_messge", log.Get(),
                 [&](ChatLog&) { isUnread.push_back(chat->HasUnreadMessages()); });

    chat->StartClient("owls");
    client.Frame();
    EXPECT_TRUE(asked.empty()) << "no request may be sent before the server's address is known";
    chat->Initialize("en", "all", server.Url());
    for (; isUnread.size() < 3; client.Frame()) clock->Advance(TimeSpan::FromMilliseconds(50));
    chat->Shutdown();
    EXPECT_THAT(isUnread, ElementsAre(false, true, true));
    EXPECT_EQ(removals, 1);
    EXPECT_THAT(log->lines, ElementsAre("joined owls Bo:Hi", "new Club:Bye", "left"));
    const std::lock_guard lock(mutex);
    EXPECT_THAT(asked,
                ElementsAre("chan=owls&lang", "idx=4&chan=owls&lang", "idx=6&chan=owls&lang", "idx=6&chan=owls&lang"));
}

TEST_F(ChatManagerTest, TranslatesClubNewsButNotPlayersMessages) {
    const std::string promoted = "{0} has been promoted to Officer.";
    const auto addTranslation = [](const std::string& text, const std::string& german) {
        const int32_t id = LocalizedString::ComputeHash(text);
        LocalizedString::LoadLocFromCSV("\"" + std::to_string(id) + "\",\"" + german + "\"");
    };
    const auto textShown = [](int64_t sender, const std::string& text) {
        return ChatMessage::FromJson({{"qzid", sender}, {"text", Format(text, "Bo Bee")}})->DisplayText();
    };
    EXPECT_EQ(textShown(0, promoted), "Bo Bee has been promoted to Officer.");
    EXPECT_EQ(textShown(8, "One\nline"), "One line");
    addTranslation(promoted, "{0} ist jetzt im Vorstand.");
    addTranslation(cNewLeaderNews, "Ein Hoch auf {0}!");
    EXPECT_EQ(textShown(0, promoted), "Bo Bee ist jetzt im Vorstand.");
    EXPECT_EQ(textShown(8, promoted), "Bo Bee has been promoted to Officer.")
        << "members' messages mustn't be translated";
    EXPECT_EQ(textShown(8, cNewLeaderNews), "Ein Hoch auf Bo Bee!")
        << "news of a new leader must be translated, although a member's game sends it";
    for (const std::string& text : {promoted, std::string(cNewLeaderNews)}) addTranslation(text, text);
}

TEST_F(ChatManagerTest, SendsMessagesAndKeepsTheLatest40) {
    chat->StartClient("owls");
    for (int32_t i = 0; i < 41; ++i) chat->SendChatMessage(ChatChannelType::Primary, std::to_string(i));
    client.Frame();
    EXPECT_EQ(chat->Channel().History().size(), 40);
    EXPECT_EQ(chat->Channel().History().front().Message, "1");
    EXPECT_EQ(std::ranges::count(log->lines, "sent 40"), 1);
    chat->SendChatMessage(ChatChannelType::System, "A new leader!");
    EXPECT_EQ(chat->Channel().History().back().Username, "Club");

    client.sim->Guild()->Descriptor.Name.clear();
    EXPECT_THROW(chat->SendChatMessage(ChatChannelType::Primary, "Hello?"), InvalidOperationException);
    EXPECT_EQ(chat->Channel().History().back().Message, "A new leader!");
}

} // namespace
} // namespace Brackwen::Client
