// Tests the tools for administrators and customer support. Calls them as the service does, with strings only.
#include "game/HardCodedProtoIDs.h"
#include "game/loot/LootCommands.h"
#include "game/rewards/DailyRewards.h"
#include "game/store/IAPCommands.h"
#include "game/store/ShopCommands.h"
#include "game/zidor/meta/ZidorGameSession.h"
#include "runtime/time/ManualClock.h"
#include "server/GameClient.h"
#include "server/GameContent.h"
#include "server/GameService.h"
#include "server/ServerHost.h"

#include <gmock/gmock.h>

namespace Brackwen::Server {
namespace {

using testing::HasSubstr;

struct AdminToolsTest : testing::Test {
    GameService service;

    AdminToolsTest() {
        for (const char* player : {"42", "43"}) {
            service.Create(player);
            service.StartSession(player);
        }
    }
    JsonValue Edit(const char* json) { return service.Edit("42", JsonValue::Parse(json)); }
    void Import(const std::string& state) {
        const JsonObject file{{"game_state", state}};
        const JsonObject import{{"Import Gamestate", JsonObject{{"File Upload", JsonValue(file).ToJson()}}}};
        service.Edit("42", JsonObject{{"Advanced", import}});
    }
    JsonValue Page(const std::string& state) { return service.Call("GetPlayerAdminDataDefinition", {state}); }
    JsonValue Section(const char* name) { return Page(service.StateOf("42"))["data"][name]["data"]; }
    JsonValue FactsOf(const std::string& state) { return service.Call("GetConflictData", {state})["data"]; }
};

std::string ErrorOf(const JsonValue& answer) {
    return answer["error"].IsNull() ? "none" : answer["error"].As<std::string>();
}

TEST_F(AdminToolsTest, EditedPlayersMustStartANewSession) {
    GameClient client(service.StateOf("42"));
    client.Do(New<IncreaseChipsCmd>(1000));
    EXPECT_EQ(ErrorOf(service.Send("42", client.TakeBatch())), "none");

    EXPECT_EQ(ErrorOf(Edit(R"({"Currencies": {"stamina": 777}})")), "none");
    client.Do(New<IncreaseChipsCmd>(1000));
    EXPECT_THAT(ErrorOf(service.Send("42", client.TakeBatch())),
                HasSubstr("Pre-command simulation state hashes do not match"));
    service.StartSession("42");
    client.Load(service.StateOf("42"));
    client.Do(New<IncreaseChipsCmd>(1000));
    EXPECT_EQ(ErrorOf(service.Send("42", client.TakeBatch())), "none");
    EXPECT_EQ(FactsOf(service.StateOf("42"))["chips"], 1777);

    const JsonValue copy = service.Call("DuplicateSimulation", {service.StateOf("42"), service.StateOf("43")});
    const JsonValue facts = FactsOf(copy["data"].As<std::string>());
    EXPECT_EQ(facts["qzid"], 43);
    EXPECT_EQ(facts["chips"], 1777);
}

TEST_F(AdminToolsTest, ThePageShowsEditedValues) {
    const JsonValue edited = Edit(R"({"Info": {"Set Name": {"Name": "Ann"}}, "Daily Bonus": {"Streak": 4},
        "Currencies": {"gold": "50", "BelwickPoints": 20},
        "Global Powerups": {"daub_hints": 3, "RemainingTime - daub_hints": "00:00:00", "event_boost": 0},
        "Wy Loyalty Points": {"Add Corvath LP": {"Add Corvath LP": 5}},
        "Player Level": {"Set Player Level": {"Current Level": 1, "New Level": 3}}, "Adventures": {"unknown": 1}})");
    ASSERT_EQ(ErrorOf(edited), "none");
    EXPECT_EQ(edited["dependent_action"]["name"], "set_name");
    EXPECT_EQ(edited["actions"]["update_corvath_player_loyalty"],
              JsonArray({JsonObject{{"amount", 5}, {"reason", 2}}}));
    EXPECT_EQ(edited["actions"]["add_corvath_vip_points"], JsonArray({JsonObject{{"amount", 20}}}));
    EXPECT_THAT(edited["actions"]["publish_stats"].ToJson(), HasSubstr("admin_edit"));

    EXPECT_EQ(Section("Top Level")["Name"]["value"], "Ann");
    EXPECT_EQ(Section("Daily Bonus")["Streak"]["value"], 4);
    EXPECT_EQ(Section("Currencies")["gold"]["value"], 50);
    EXPECT_EQ(Section("Currencies")["gold"]["max"], 2'000'000);
    EXPECT_TRUE(Section("Currencies")["lp"].IsNull());
    EXPECT_EQ(Section("Player Level")["Set Player Level"]["data"]["Current Level"]["value"], 3);
    EXPECT_EQ(FactsOf(service.StateOf("42"))["chips"], 5000 + 500 + 750); // initial chips and rewards of both levels
    EXPECT_EQ(Section("Wy Loyalty Points")["Add Corvath LP"]["disabled"], true);
    const JsonValue powerups =
        Page(service.StateOf("42"))["data"]["Extended Data"]["Global Powerups Game State"]["data"];
    EXPECT_EQ(powerups["daub_hints"]["IsActive"], "True");
    EXPECT_EQ(powerups["event_boost"]["IsActive"], "False");
    EXPECT_EQ(service.Call("GetPlayerAttributesData", {service.StateOf("42")})["Gold"], "50");
    EXPECT_EQ(service.Call("GetScheduledValueData", {})["data"]["scheduled_events.weekend_fair"]["cat"],
              "ScheduledEvents");

    Edit(
        R"({"Currencies": {"BelwickPoints": 5}, "Global Powerups": {"daub_hints": -4}, "Daily Bonus": {"Streak": -1}})");
    EXPECT_EQ(Section("Currencies")["BelwickPoints"]["value"], 20);
    EXPECT_EQ(Section("Daily Bonus")["Streak"]["value"], 4);
    EXPECT_EQ(Section("Global Powerups")["RemainingTime - daub_hints"]["value"],
              Section("Global Powerups")["RemainingTime - event_boost"]["value"]);
}

// A fixture for edits of an offline player by customer support. Tests control the time.
struct AdminClockTest : testing::Test {
    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    ServerHost server{clock};
    std::string state;

    AdminClockTest() {
        TypeVersions();
        server.Start({}, CompiledContent(), std::string(GameClient::cContent));
        StoreState(server.CreateNewPlayerSaveData("FF", "42", ""));
        StartSession();
    }
    void StoreState(const std::string& answer) { state = JsonValue::Parse(answer)["data"].As<std::string>(); }
    void StartSession() { StoreState(server.StartSession("42", state, "", "")); }
    void Edit(const char* page) {
        StoreState(server.ProcessPlayerAdminDataInteraction(state, page, R"({"qzid": "42"})"));
    }
    JsonValue Page() { return JsonValue::Parse(server.GetPlayerAdminDataDefinition(state))["data"]; }
};

TEST_F(AdminClockTest, BoostsForOfflinePlayersStartWithTheEdit) {
    const auto isActive = [this] {
        return Page()["Extended Data"]["Global Powerups Game State"]["data"]["daub_hints"]["IsActive"] == "True";
    };
    clock.Advance(TimeSpan::FromDays(3));
    Edit(R"({"Global Powerups": {"daub_hints": 2}})");
    clock.Advance(TimeSpan::FromMinutes(61));
    StartSession();
    EXPECT_TRUE(isActive());
    EXPECT_EQ(Page()["Global Powerups"]["data"]["RemainingTime - daub_hints"]["value"], "00:59:00");
    clock.Advance(TimeSpan::FromMinutes(61)); // the boost also expires while the player is offline
    EXPECT_FALSE(isActive());
    StartSession();
    EXPECT_FALSE(isActive());
}

TEST_F(AdminClockTest, ALostStreakCanBeGivenBack) {
    const auto streak = [this] { return Page()["Daily Bonus"]["data"]["Streak"]["value"]; };
    const auto play = [this](const Ref<ISimCommand>& command) {
        StartSession();
        GameClient client(state, clock);
        client.Do(command);
        StoreState(server.RunSimCommands(state, client.TakeBatch(), ""));
    };
    play(New<Meta::Commands::EnableDailyRewardsCmd>());
    Edit(R"({"Daily Bonus": {"Streak": 3}})");
    EXPECT_EQ(streak(), 3);
    clock.Advance(TimeSpan::FromDays(3));
    EXPECT_EQ(streak(), 0);
    Edit(R"({"Daily Bonus": {"Streak": 3}})");
    clock.Advance(TimeSpan::FromHours(2));
    play(New<Meta::Commands::ClaimDailyRewardCmd>());
    EXPECT_EQ(streak(), 4);
}

// If a reset dropped the payment, the player would have to pay again when the result arrives, and would win nothing.
TEST_F(AdminClockTest, PaidRoundsStayPaidAfterAReset) {
    const auto open = [this] {
        server.Player().Open(state);
        return server.Player().Shared.MetaSim->Sim();
    };
    open()->StartGameSession({.Ticket = 7}, {});
    state = server.Player().Shared.Store->RetrievePersistencyData();
    Edit(R"({"Advanced": {"Reset Gamestate": {}}})");
    EXPECT_TRUE(open()->HasPaidFor(7));
}

TEST_F(AdminToolsTest, InvalidEditsChangeNothing) {
    const std::string state = service.StateOf("42");
    for (const char* page :
         {R"({"Currencies": {"gold": 1, "stamina": ""}})", R"({"Currencies": {"stamina": 3000000000}})",
          R"({"Currencies": {"gold": 1, "unknown": 1}})", R"({"Global Powerups": {"unknown": 1}})",
          R"({"Wy Loyalty Points": {"Add Corvath LP": -5}})", R"({"Send Mail": {"body": ""}})",
          R"({"Currencies": {"stamina": -500}})", R"({"Daily Bonus": {"Streak": "x"}})",
          R"({"Global Powerups": {"daub_hints": "5 hours"}})",
          R"({"Advanced": {"Import Gamestate": {"File Upload": "?"}}})",
          R"({"Advanced": {"Import Gamestate": {"File Upload": "{}"}}})"})
        EXPECT_NE(ErrorOf(Edit(page)), "none") << page;
    EXPECT_EQ(service.StateOf("42"), state);
}

TEST_F(AdminToolsTest, StatesCanBeImportedAndReset) {
    Edit(R"({"Currencies": {"stamina": 777}})");
    const JsonObject file{{"game_state", service.StateOf("42")}};
    const JsonObject import{{"Import Gamestate", JsonObject{{"File Upload", JsonValue(file).ToJson()}}}};
    const JsonObject page{{"Advanced", import}, {"Currencies", JsonObject{{"stamina", 5}}}};
    EXPECT_EQ(ErrorOf(service.Edit("43", page)), "none");
    EXPECT_EQ(FactsOf(service.StateOf("43"))["qzid"], 43);
    EXPECT_EQ(FactsOf(service.StateOf("43"))["chips"], 777);

    // Even if the state can't be read, the page must offer to import another state, or to reset the player.
    const JsonValue broken = Page("?");
    EXPECT_EQ(broken["error_msg"], "Failed to deserialize the player's gamestate");
    EXPECT_FALSE(broken["data"]["Advanced"]["data"]["Reset Gamestate"].IsNull());
    Edit(R"({"Advanced": {"Reset Gamestate": {}}})");
    EXPECT_EQ(FactsOf(service.StateOf("42"))["chips"], 5000);
    EXPECT_EQ(FactsOf(service.StateOf("42"))["qzid"], 42);
    EXPECT_EQ(ErrorOf(service.StartSession("42")), "none");

    const JsonValue unknown = service.Call("GetPlayerAdminDataDefinitionVer2", {service.StateOf("42"), "D"});
    EXPECT_EQ(unknown["error_code"], "InvalidDCCVersion");
    EXPECT_EQ(unknown["data"], "S-D");
}

TEST_F(AdminToolsTest, ImportsKeepResourcesDefinedInAPatch) {
    const JsonArray files{
        JsonObject{{"hash", "1"},
                   {"name", "moon"},
                   {"content", R"({"resources": {"dust": {"soft_limit": 500, "hard_limit": 500}}})"}}};
    service.Call("AddData", {GameClient::cContent.data(), "moon", JsonValue(files).ToJson(), ""});
    const JsonObject session{{"dynamic_hash", "moon"}};
    service.StartSession("42", session);
    Edit(R"({"Currencies": {"dust": 50}})");
    Import(service.StateOf("42"));
    service.StartSession("42", session);
    EXPECT_EQ(Section("Currencies")["dust"]["value"], 50);
}

struct PaymentsTest : AdminToolsTest {
    const char* const cItem = "shop_items.chips_small";

    void ReserveItem() {
        GameClient client(service.StateOf("42"));
        const auto reserve = New<Meta::Commands::IAP::ReserveIAPCmd>();
        reserve->IAP = "pack_small_1";
        reserve->StoreItem = cItem;
        client.TryDo(reserve);
        service.Send("42", client.TakeBatch());
    }
    void SendServerFirst(const Ref<ISimCommand>& command, const FetchRequests& requests = {}) {
        GameClient client(service.StateOf("42"));
        client.unsent = {New<TimeStampedSimCommand>(client.Sim().Now(), command, 0, 0)};
        service.SendServerFirst("42", client.TakeBatch(), FormatFetchRequestJson(requests));
    }
    void VerifyReceipt(const char* receipt, bool isGenuine = true) {
        const auto verify = New<Meta::Commands::IAP::VerifyReceiptCmd>();
        verify->IAP = "pack_small_1";
        verify->Store = "google";
        verify->Receipt = receipt;
        service.documents.Clear();
        if (isGenuine) service.documents["purchase_receipt_verification"] = JsonObject{{"product_id", verify->IAP}};
        SendServerFirst(verify, verify->MakeFetchRequests({}));
    }
    bool ClaimItem() {
        GameClient client(service.StateOf("42"));
        const bool isClaimed = client.TryDo(New<PurchaseShopItemCmd>(cItem));
        service.Send("42", client.TakeBatch());
        return isClaimed;
    }
    bool TryPurchase(const char* receipt) {
        service.StartSession("42");
        ReserveItem();
        VerifyReceipt(receipt);
        return ClaimItem();
    }
    void ResetPlayer() {
        Edit(R"({"Advanced": {"Reset Gamestate": {}}})");
        service.StartSession("42");
    }
};

TEST_F(PaymentsTest, ReceiptsAndTicketsStayUsedAfterAReset) {
    EXPECT_TRUE(TryPurchase("first"));
    ResetPlayer();
    EXPECT_FALSE(TryPurchase("first"));
    EXPECT_TRUE(TryPurchase("second"));
    EXPECT_GT(GameClient(service.StateOf("42")).Sim().NewTicket(), 100)
        << "tickets of earlier rounds mustn't be reused";
}

// If a receipt isn't genuine, the service may omit the verification document instead of sending null.
TEST_F(PaymentsTest, AVerificationIsValidForOneReceiptOnly) {
    EXPECT_TRUE(TryPurchase("first"));
    const auto acknowledge = New<Meta::Commands::IAP::AcknowledgePurchaseCmd>();
    acknowledge->ProductId = "pack_small_1";
    SendServerFirst(acknowledge);
    GameClient client(service.StateOf("42"));
    const auto remove = New<Meta::Commands::IAP::IAPRemoveVerifiedTransactionCmd>();
    remove->IAP = "pack_small_1";
    remove->PurchaseSuccessful = true;
    client.Do(remove);
    service.Send("42", client.TakeBatch());
    ReserveItem();
    VerifyReceipt("made up", false);
    EXPECT_FALSE(ClaimItem());
}

TEST_F(PaymentsTest, PaidItemsCanBeClaimedAfterAReset) {
    service.StartSession("42");
    ReserveItem();
    ResetPlayer();
    VerifyReceipt("first");
    ResetPlayer();
    EXPECT_TRUE(ClaimItem());
    EXPECT_FALSE(ClaimItem());
}

TEST_F(AdminToolsTest, AdministratorsSendMail) {
    namespace IDs = HardCodedProtoIDs;
    const JsonValue page = JsonValue::Parse(R"({"Send Mail": {"subject": "Hello", "body": "Sorry!", "expiration": 10,
        "source_sink_name": "outage", "recipient_qzids": "43, 42, 43",
        "contents": {"chips": 5000, "auth_hint": 30, "event_boost": 0}}})");
    const JsonValue sent = service.Call("ProcessGeneralAdminDataInteraction", {page.ToJson()})["dependent_action"];
    EXPECT_EQ(sent["name"], "send_bulk_messages");
    const JsonArray& mails = sent["data"]["messages"].As<JsonArray>();
    ASSERT_EQ(mails.Count(), 2);
    EXPECT_EQ(mails[1]["box_id"], "mail:42");
    const JsonArray loot{
        JsonObject{{"type", "resource"}, {"proto", IDs::Resources::Chips}, {"amount", "5000"}},
        JsonObject{{"proto", IDs::GlobalPowerups::DaubHints}, {"type", "global_powerup"}, {"time", "1.6:00"}}};
    const JsonObject message{{"title", "Hello"},
                             {"body", "Sorry!"},
                             {"attached_loot", loot},
                             {"source_sink_01", "admin_mail"},
                             {"source_sink_name", "outage"}};
    EXPECT_EQ(mails[0], JsonObject({{"box_id", "mail:43"},
                                    {"msg", message},
                                    {"ttl", 864'000'000},
                                    {"max_box_size", nullptr},
                                    {"full_strategy", nullptr}}));

    EXPECT_EQ(service.Edit("42", page)["actions"]["send_message"], mails);
    EXPECT_TRUE(service.Call("ProcessGeneralAdminDataInteraction", {"{}"})["dependent_action"].IsNull());

    // Sent mail can't be recalled, so no mail may be sent if any field is invalid.
    const std::tuple<const char*, JsonValue, const char*> cMistakes[] = {
        {"contents", JsonObject{{"chips", "5,000"}}, "'chips'"},
        {"contents", JsonObject{{"chips", 99'999'999'999}}, "'chips'"},
        {"expiration", "10 days", "'expiration'"},
        {"expiration", 9'999'999, "'expiration'"},
        {"recipient_qzids", "43, 4x2", "'4x2'"},
        {"recipient_qzids", "43\n42", "commas"},
        {"recipient_qzids", JsonValue(), "no recipients"},
    };
    for (const auto& [id, value, error] : cMistakes) {
        JsonObject mail = page["Send Mail"].As<JsonObject>();
        mail.Set(id, value);
        const JsonValue answer =
            service.Call("ProcessGeneralAdminDataInteraction", {JsonValue(JsonObject{{"Send Mail", mail}}).ToJson()});
        EXPECT_THAT(ErrorOf(answer), HasSubstr(error));
    }
}

TEST_F(AdminToolsTest, TheBackendCanQueryContentAndErasePlayers) {
    const JsonValue segmentation = service.Call("GetSegmentationData", {})["data"];
    EXPECT_EQ(segmentation["fields"]["test_group"].ToJson(), R"({"id":"test_group","name":"Test group","type":"mod"})");
    const auto fieldsOf = [&](const char* tactic) {
        std::string names;
        for (const auto& [name, field] : segmentation["tactics"][tactic]["fields"].As<JsonObject>())
            names += name + " ";
        return names;
    };
    const std::string commonFields = "timed start_datetime end_datetime purchase_limit ";
    EXPECT_EQ(fieldsOf("newcomers"), commonFields + "threshold offers ");
    EXPECT_EQ(fieldsOf("rotation"), commonFields + "interval offer0 offer1 offer2 offer3 offer4 offer5 ");
    EXPECT_EQ(segmentation["tactics"]["rotation"]["fields"]["interval"]["interval_value"], "30m,2h,1d");

    EXPECT_EQ(service.Call("GetOfferData", {})["data"]["starter"]["desc"], "<no admin_desc>");
    EXPECT_EQ(service.Call("GetBackendServicesConfig", {})["data"]["player_default_ttl_secs"], 157'680'000);
    EXPECT_EQ(service.Call("ErasePlayer", {service.StateOf("42")})["actions"].ToJson(),
              R"({"remove_sample":[{"type":"social_player_profile","id":42}],)"
              R"("delete_all_messages":[{"box_id":"mail:42"},{"box_id":"zidor_game_results:42"}]})");
}

} // namespace
} // namespace Brackwen::Server
