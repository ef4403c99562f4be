#include "core/events/Subscriber.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaWorld.h"
#include "game/loot/Reward.h"
#include "game/mail/MailCommands.h"
#include "game/mail/MailEvents.h"
#include "game/mail/Mailbox.h"
#include "game/shared/SessionData.h"
#include "game/zidor/GameContent.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// Mail templates for these tests, in addition to the game's own.
constexpr std::string_view cContent = R"j({
    "system_mail": {"gift": {
        "expires_in": "2h", "brief_prefab": "'Row'", "detailed_prefab": "'Full'",
        "messages": {"title": "^For player {Sim.Player.QzID}^", "body": "^{Json.RequireLong('no number')}^"},
        "images": {"b": "'two'", "a": "'one'"},
        "attached_loot": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "Resource", "resource": "resources.gold", "min_amount": 7, "max_amount": 7},
            {"loot_type": "Mail", "template": "system_mail.thanks"}]}},
        "thanks": {"expires_in": "1d", "brief_prefab": "'Row'", "detailed_prefab": "'Full'"}},
    "external_mail": {"friend": {"expires_in": "1d", "brief_prefab": "'Row'", "detailed_prefab": "'Friend'"}}
})j";

struct MailTest : testing::Test {
    static const Ref<ProtoDataRoot>& Content() {
        static const Ref<ProtoDataRoot> sContent = CompileGameContentWith(cContent).root;
        return sContent;
    }
    MetaWorld world{Content()};
    const Ref<MetaSimulation> sim = world.NewPlayer(42);
    const Mailbox& mail = sim->Mailbox();
    Core::Subscriber listener;
    std::string backendRequests;

    MailTest() {
        world.player->SetSim(sim);
        listener.SubscribeGlobal(sim->EventDispatcher(), [this](const RequestExternalMessageBoxCreate& box) {
            backendRequests += "make " + box.UniqueName + ' ';
        });
        listener.SubscribeGlobal(sim->EventDispatcher(), [this](const RequestExternalDeleteAllMessages& messages) {
            backendRequests += "delete";
            for (const std::string& id : messages.MessageIds) backendRequests += ' ' + id;
        });
        StartSession(42);
    }
    void StartSession(int64_t qzID) {
        backendRequests.clear();
        sim->UpdateTo(world.clock.UtcNow());
        sim->Mailbox().StartSession(*sim, world.clock.UtcNow(), qzID);
    }
    Ref<Message> SendGift() {
        sim->Process([&] {
            sim->Mailbox().SendSystemMailMessage(
                *sim, world.content->GetByID<ProtoSystemMailTemplate>(ProtoIDGen::FromPath("system_mail.gift")));
        });
        return mail.Messages().back();
    }
    void Ingest(std::string_view messages) {
        SessionData::ReplaceDocument(*world.store, MetaSharedKeys::AllMessages.PersistenceID(),
                                     JsonValue::Parse(messages));
        world.Handle(New<FetchAndIngestExternalMailCmd>());
    }
    std::string LootOf(const Message& message) const {
        std::string text;
        for (const GeneratedLoot& loot : message.LootAttachments()) text += loot.ToString() + ' ';
        return text;
    }
    using ProtoSystemMailTemplate = ProtoSystemMailTemplate;
};

TEST_F(MailTest, EachPlayerHasSeparateMessageBoxes) {
    EXPECT_EQ(backendRequests, "make mail:42 make zidor_game_results:42 ");
    StartSession(42);
    EXPECT_EQ(backendRequests, "");
    StartSession(43); // the documents were copied to another player
    EXPECT_EQ(backendRequests, "make mail:43 make zidor_game_results:43 ");
    EXPECT_EQ(mail.Box().GlobalName, "mail:43");
    EXPECT_FALSE(Mailbox(world.store).TryGet({1}));
    EXPECT_THROW(WyMessageBoxRepository(*world.store).Create("mail"), DuplicateMessageBoxNameException);
    EXPECT_THROW(WyMessageBoxRepository(*world.store).Create("mail:43"), DuplicateMessageBoxNameException);
}

TEST_F(MailTest, MessageContentComesFromTheTemplate) {
    const Ref<MessageContent> content = SendGift()->Content();
    EXPECT_EQ(content->Text("title"), "For player 42");
    EXPECT_EQ(content->Text("body"), std::nullopt); // the body's expression can't be evaluated
    EXPECT_EQ(content->Text("missing"), std::nullopt);
    EXPECT_THAT(content->ImageKeys(), ElementsAre("b", "a"));
    EXPECT_EQ(content->Image("a"), "one");
    EXPECT_EQ(content->DetailedViewTemplate(), "Full");
}

TEST_F(MailTest, AttachedLootIsGrantedOnce) {
    const MessageID gift = SendGift()->ID();
    const int32_t before = sim->Resources()->At(IDs::Resources::Diamonds)->Current();
    for (int32_t i = 0; i < 2; ++i) world.Handle(New<ClaimMailCmd>(gift));
    EXPECT_EQ(sim->Resources()->At(IDs::Resources::Diamonds)->Current(), before + 7);
    EXPECT_EQ(mail.Messages().size(), 2u); // the gift and the mail attached to it
    EXPECT_TRUE(mail.TryGet(gift)->HasBeenRead());

    sim->UnreadMailCount = 1;
    for (int32_t i = 0; i < 2; ++i) world.Handle(New<MarkMailReadCmd>(gift));
    EXPECT_EQ(sim->UnreadMailCount, 0);
    world.Handle(New<DeleteMailCmd>(gift));
    EXPECT_FALSE(mail.TryGet(gift));
    const auto again = New<DeleteMailCmd>(gift);
    EXPECT_FALSE(world.HandlerOf(*again)->CanExecuteCommand(
        *again, *Qz::DeferredSim::NullFailedPreconditionHandler::Singleton()));
}

TEST_F(MailTest, ExpiredMailIsRemovedAtTheNextSession) {
    SendGift();
    world.clock.Advance(TimeSpan::FromHours(2) - TimeSpan{1});
    StartSession(42);
    EXPECT_EQ(mail.Messages().size(), 1u);
    world.clock.Advance(TimeSpan{1});
    StartSession(42);
    EXPECT_TRUE(mail.Messages().empty());
}

TEST_F(MailTest, AttachedLootIsGrantedIfTheTemplateIsGone) {
    const std::vector<GeneratedLoot> loot = SendGift()->LootAttachments();
    const int32_t before = sim->Resources()->At(IDs::Resources::Diamonds)->Current();
    for (const TimeSpan left : {TimeSpan::FromHours(1), TimeSpan()}) // the second mail has expired
        sim->Mailbox().Add(New<MetaSimMessageContent>(), {}, world.clock.UtcNow() + left)->AttachLoot(loot);
    for (int32_t start = 0; start < 2; ++start) StartSession(42);
    EXPECT_EQ(sim->Resources()->At(IDs::Resources::Diamonds)->Current(), before + 7);
}

TEST_F(MailTest, IngestsValidMessagesFromTheBackend) {
    Ingest("[]");
    EXPECT_EQ(backendRequests, "make mail:42 make zidor_game_results:42 ");
    backendRequests.clear();
    const auto log = New<Utils::BufferedChannelLogger>();
    const auto logger = std::exchange(QzLogger::DefaultLogger, log);
    Ingest(R"j([
        {"msg_id": "a", "ts": 1700000000000, "data": {"title": "From Ann", "proto": "external_mail.gone", "rewards":
            {"gold": 10, "stamina": 0, "moon": 5, "chips": "x"}, "source_sink_01": "support"}},
        {"msg_id": "b", "expires": 1700000005000, "data": {"proto": "external_mail.friend", "attached_loot":
            [{"type": "player_xp", "amount": "3"}, {"type": "powerup", "amount": "3"}, 5]}},
        {"msg_id": "c", "ts": 1700000000000, "data": {"type": "teak", "rewards": {"chips": 20, "vouchers": 1}}},
        {"msg_id": "without times", "data": {"rewards": {"chips": 20}}},
        {"msg_id": "with another key", "ts": 1700000000000, "msg": {"rewards": {"chips": 20}}},
        {"msg_id": "in seconds", "ts": 1700000000, "data": {"rewards": {"chips": 20}}}])j");
    QzLogger::DefaultLogger = logger;
    EXPECT_THAT(log->GetFullLogText(10000),
                AllOf(HasSubstr(R"({"moon":5})"), HasSubstr(R"({"chips":"x"})"), Not(HasSubstr("stamina"))));
    EXPECT_EQ(backendRequests, "delete a b c without times in seconds");
    const std::vector<Ref<Message>> messages = mail.Messages();
    ASSERT_EQ(messages.size(), 5u);
    EXPECT_EQ(messages[0]->Content()->Text("title"), "From Ann");
    EXPECT_EQ(LootOf(*messages[0]), "(Resource) resources.gold x10 ");
    EXPECT_EQ(messages[0]->Expiration(), DateTime::FromUnixMilliseconds(1700000000000) + TimeSpan::FromDays(5));
    EXPECT_EQ(messages[0]->OptionalData()["source_sink_01"], JsonValue("support"));
    EXPECT_EQ(messages[1]->Content()->DetailedViewTemplate(), "Friend");
    EXPECT_EQ(messages[1]->LootAttachments().size(), 1u);
    EXPECT_EQ(messages[1]->Expiration(), DateTime::FromUnixMilliseconds(1700000005000));
    EXPECT_EQ(messages[2]->Content()->DetailedViewTemplate(), "Mail/Message");
    EXPECT_EQ(LootOf(*messages[2]), "(Resource) resources.stamina x20 ");
    for (const size_t undated : {3, 4})
        EXPECT_EQ(messages[undated]->Expiration(), sim->Now().ToDateTime() + TimeSpan::FromDays(5));
}

TEST(MessageRepositoryTest, ReusesTheSlotsOfDeletedMessages) {
    const MetaWorld world;
    WyMessageRepository messages(*world.store);
    const auto add = [&] {
        return messages.AddMessage({1}, New<ExternallyDeliveredMessageContentAdaptor>(), {}, {})->ID().UniqueID;
    };
    EXPECT_EQ(add(), 0x01000001);
    EXPECT_EQ(add(), 0x01000002);
    EXPECT_EQ(add(), 0x01000003);
    EXPECT_TRUE(messages.Delete({0x01000002}));
    EXPECT_FALSE(messages.Delete({0x01000002}));
    EXPECT_EQ(add(), 0x03000002); // the same slot with a new version
    EXPECT_FALSE(messages.TryGetMessage({0x01000002}));
    EXPECT_TRUE(messages.TryGetMessage({0x03000002}));
    EXPECT_TRUE(messages.Delete({0x01000001}));
    EXPECT_EQ(add(), 0x03000001);
    for (int32_t id : {0, 0x01000000, 0x01000005}) EXPECT_FALSE(messages.TryGetMessage({id})) << id;
    EXPECT_EQ(messages.GetAllMessages({1}).size(), 3u);
    EXPECT_TRUE(messages.GetAllMessages({2}).empty());

    // Corrupt data may contain lists of different lengths and a wrong count.
    Ref<WyMessageRepository::MsgSetInfo> slots;
    world.store->TryLoad<WyMessageRepository::MsgSetInfo>(WyMessageRepository::MsgSetInfo::PID(), slots);
    const Type& type = slots->GetType();
    type.FindField("_allocatedCount")->Write(*slots, Value(-5));
    type.FindField("_associatedMsgBoxEntries")->Write(*slots, Value(std::vector<MessageBoxID>{{1}}));
    EXPECT_EQ(messages.GetAllMessages({1}).size(), 1u);
    for (int32_t more = 0; more < 3; ++more) add();
    EXPECT_EQ(messages.GetAllMessages({1}).size(), 4u);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
