// Plays through most of the game online, and checks the telemetry records that reach the statistics service.
#include "content/compiler/ProtoIDGen.h"
#include "features/clubs/ClubsStage.h"
#include "features/consent/AgeVerificationDataProvider.h"
#include "features/links/DeepLinks.h"
#include "features/offers/EconEQInforPopup.h"
#include "game/loot/LootCommands.h"
#include "game/loot/LootContainers.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/powerups/PowerupReinforcement.h"
#include "game/quests/StickerCommands.h"
#include "game/quests/Stickers.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/RewardedVideo.h"
#include "game/telemetry/RecordRows.h"
#include "runtime/io/Files.h"
#include "runtime/text/Strings.h"
#include "session/chat/ChatManager.h"

#include <map>

namespace Brackwen::Client {
namespace {

using Sim::RecordRow;
using enum TelemetryType;

// A field that distinguishes this type of record from others of the same category. If `value` is null, the field may
// have any value that isn't empty.
struct KeyField {
    const char* field;
    const char* value = nullptr;
};
const std::map<TelemetryType, KeyField> cRecorded{
    {EconomySnapshot, {"player_xp"}},
    {EconomySnapshotQz, {"player_xp"}},
    {ItemSnapshot, {"item_name"}},
    {CasinoSnapshot, {"proto_name"}},
    {SessionStart, {"elapsed"}},
    {ItemDelta, {"unit_name"}},
    {GameplayLevelTurn, {"ball_number"}},
    {LevelUp, {"new_level"}},
    {ClubAction, {"player_action"}},
    {QuestAction, {"quest_type_02", "ProtoQuestDaub"}},
    {ScreenInteraction, {"ftue_step"}},
    {ScreenTransition, {"x", "0.50"}}, // horizontal position of a button in the middle of the screen
    {FTUE, {"step_name"}},
    {Feedback, {"feedback_text"}},
    {Performance, {"location", "Territory"}},
    {Chat, {"player_action", "guild_sent"}},
    {LoadTimes, {"combat_load_type"}},
    {ZidorGameCardSelection, {"casino_name"}},
    {ZidorGamePowerupSelection, {"powerup_name"}},
    {PowerupRollReinforcement, {"skipped_powerup_roll_count"}},
    {ZidorGameStart, {"room_id"}},
    {ZidorGameEnd, {"outcome"}},
    {LostConnection, {"loss_type"}},
    {StoreOrOfferImpression, {"store_id"}},
    {ReviewPrompt, {"prompt_chosen"}},
    {CasinoRankChanged, {"casino_stars"}},
    {ExcessLootGranted, {"source_item"}},
    {TessorinAnalyticsEvent, {"st1"}},
    {AgeConfirmed, {"status"}},
    {AdMonetizationReward, {"ad_status"}},
    {RatePopupAppear, {"reason"}},
    {RatePopupClick, {"player_action"}},
    {RateFormAppear, {"qzid"}},
    {RateFormSent, {"feedback"}},
    {RateFormClosed, {"qzid"}},
    {DeleteAccountPopup, {"qzid"}},
    {DeleteAccount, {"user_press"}},
    {TrackPassStatus, {"pass_season"}},
    {ClaimedPassReward, {"prize_id"}},
    {ClickToOpenPassPopup, {"source"}},
    {ImpressionPassPopup, {"screen"}},
    {DebugLog, {"message"}},
    {ImpressionTacticalOfferPopup, {"player_action", "rolling_offer"}},
    {ClickInTacticalOfferPopup, {"trigger_id", "offer_show_popup_Carousel"}},
    {CollectRollingOfferItem, {"current_index_type"}},
    {UI_Popup, {"closed", "true"}},
};
// The types of records that this test can't cause, with the reasons.
const std::map<TelemetryType, const char*> cNotRecorded{
    {IAPStart, "nobody here takes money: PurchasesTest"},
    {IAPEnd, "nobody here takes money: PurchasesTest"},
    {NotificationSent, "the phone has to start the game: EngagementTest"},
    {Exception, "failures are reported to the game's server instead"},
    {Jackpot, "takes luck"},
    {BonusGame, "takes a live event that isn't in the calendar"},
    {ClaimablePassReward, "nothing says when it is due"},
    {PassRoundEnd, "nothing says when it is due"},
};

const RecordRow* RowOf(TelemetryType type) { return RecordRow::Find(type, Sim::TelemetryStream::Stats); }

struct EveningTest : ClubsStage {
    void ReadNewRecords() {
        const std::string text = ReadTextFile(folder.path + "services/" + LocalServices::cStatistics);
        const auto lines = Split(text, '\n'); // the last line may be incomplete
        for (size_t i = records.size() + serverRecords.size(); i + 1 < lines.size(); ++i) {
            const JsonValue record = JsonValue::Parse(lines[i]);
            (record["seq"].IsNull() ? records : serverRecords).push_back(record);
        }
    }
    static bool IsOf(const JsonValue& record, TelemetryType type) {
        static constexpr const char* cNames[] = {"cat_01", "cat_02", "cat_03"};
        const auto& categories = RowOf(type)->Categories;
        for (size_t i = 0; i < categories.size(); ++i)
            if (categories[i] && *categories[i] && record[cNames[i]] != JsonValue(categories[i])) return false;
        const KeyField& key = cRecorded.at(type);
        const JsonValue value = JsonValue::Parse(record["json"].As<std::string>())[key.field];
        if (!key.value) return !value.IsNull() && value != JsonValue("");
        return value == JsonValue(key.value) || value.ToJson() == key.value;
    }
    bool WaitForRecord(TelemetryType type) {
        const auto isOfType = [&](const JsonValue& record) { return IsOf(record, type); };
        for (int32_t seconds = 0; seconds < 90; ++seconds) {
            ReadNewRecords();
            if (std::ranges::any_of(records, isOfType)) return true;
            PlayOnline(1);
        }
        return false;
    }

    void PlayOnline(double seconds) {
        for (double played = 0; played < seconds; played += 0.01) {
            Frame();
            std::this_thread::sleep_for(std::chrono::microseconds(300));
        }
    }
    void TriggerAndPlay(const std::string& action, const Value& param = {}) {
        Get<UIActionRegistry>()->TriggerAction(action, param);
        PlayOnline(0.5);
    }
    void FollowLink(const std::string& place, const DeepLinks::Params& params = {}) {
        Get<IDeepLinks>()->OpenLink("internal://intent/" + place, params);
        PlayOnline(1);
    }
    void ClosePanels() {
        Get<UIManager>()->StackPanelManager->DeactivateAllPanels();
        PlayOnline(0.5);
    }
    // Closes popups until no more are queued.
    void ClosePopupQueue() {
        const auto isQueueDone = std::make_shared<bool>(false);
        Get<UIActionRegistry>()->AddActionListener("popup_queue_done",
                                                   [=](const std::string&, const Value&) { *isQueueDone = true; });
        for (int32_t i = 0; i < 60 && !*isQueueDone; ++i) ClosePanels();
    }
    template<class T> Ref<T> Content(const std::string& path) {
        return Sim()->ProtoResolver()->GetByID<T>(ProtoIDGen::FromPath(path));
    }
    void Grant(const Ref<ProtoIdentifiable>& resource, int32_t amount) {
        const auto get = New<DEBUG_GenerateLootCmd>();
        get->LootDescriptors = {
            {{.Type = LootType::Resource, .Proto = resource, .Amount = FixedPointNumber(amount)}, true}};
        Do(get);
    }

    // Expects a record of every change of the balance, with the source or purpose of the change.
    void ExpectAllChangesOf(const std::string& currency, const std::vector<JsonValue>& reported) {
        std::optional<int64_t> balance;
        for (const JsonValue& record : reported) {
            const JsonValue details = JsonValue::Parse(record["json"].As<std::string>());
            if (!IsOf(record, ItemDelta) || details["unit_name"] != JsonValue(currency)) continue;
            const auto value = details["value"].As<int64_t>();
            const int64_t change = details["player_action"] == JsonValue("spend") ? -value : value;
            const auto now = details["balance"].As<int64_t>();
            EXPECT_EQ(balance.value_or(now - change) + change, now) << details.ToJson();
            EXPECT_NE(details["source_sink_cat_01"], JsonValue("")) << details.ToJson();
            balance = now;
        }
        const auto resource = Content<Sim::Proto::ProtoResource>("resources." + currency);
        EXPECT_EQ(balance, Sim()->Resources()->At(resource->ProtoID())->Current());
    }

    std::vector<JsonValue> records, serverRecords;
};

TEST_F(EveningTest, EachKindOfRecordReachesTheStatistics) {
    ChooseName();
    ClosePopupQueue();

    // A round with powerups. Called numbers are daubed automatically.
    const auto help = New<DEBUG_ActivateGlobalPowerupCmd>();
    help->Powerup = Content<ProtoGlobalPowerup>("global_powerups.auto_daub");
    help->Time = TimeSpan::FromHours(1);
    Do(help);
    Tap("UI/FullScreenOverlayLayer/Territory/City/First");
    Tap("UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
    Tap("UI/LocalPopupLayer2/PreZidorDialog/Body/Cards/CardOption");
    TriggerAndPlay("roll_standard_powerups_bundle");
    PlayOnline(3);
    Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
    EXPECT_TRUE(WaitForRecord(GameplayLevelTurn));

    // The room stops responding, so the round's result never arrives, and the client restarts.
    hasRooms = false;
    TriggerAndPlay("DEBUG_test_zidor_game_error");
    for (const int32_t starts = game->Played.Client().RestartCount(); game->Played.Client().RestartCount() == starts;)
        Tap(cBox + std::string("/Buttons/One"));
    hasRooms = true;
    WaitForLobby();
    ClosePopupQueue();
    Do(New<SeenPowerupReinforcementCmd>(true));
    Do(New<ClearPendingLootContainersCmd>());
    Do(New<AdMonetizationRewardedVideoClaimCmd>());

    // Enough stickers for a star, and more than the player can keep.
    const auto stickers = Content<ProtoStickerCollection>("sticker_collections.london_1");
    for (const auto& [sticker, quantity] : stickers->StickerSet) Grant(sticker->ProtoResource.Proto(), quantity + 50);
    Do(New<ClaimStickerCollectionCmd>(stickers));

    // The season pass.
    TriggerAndPlay("open_main_pass_from_intro_popup");
    ClosePanels();
    Grant(Content<ProtoIdentifiable>("resources.pass_point"), 30);
    const auto claim = New<ClaimZidorPassMileStoneRewardCmd>();
    claim->EventID = Get<ZidorPassManager>()->EventId();
    Do(claim);

    // The store and the offers.
    TriggerAndPlay("enter_store_state");
    ClosePanels();
    FollowLink("offer", {{"proto", "treasure"}, {"entry", "carousel"}, {"entry_screen", "unknown"}});
    Tap("UI/LocalPopupLayer5/RollingOfferPopup/Card/Close");
    Get<BrackwenStackPanelManager>()->Open<EconEQInforPopupProvider>();
    PlayOnline(1);
    Tap("UI/LocalPopupLayer5/EconEQInforPopup/Card/Close");
    ClosePanels();
    TriggerAndPlay("view_lp_store", std::string("show_store"));
    EXPECT_TRUE(WaitForRecord(TessorinAnalyticsEvent));
    ClosePanels();

    // Feedback on the game.
    const auto ask = New<SetAppReviewStateCmd>(); // the game may already have asked for a review, after the star
    ask->NewAppReviewState = AppReviewState::ShouldShowAppReview;
    ask->ShowAppReviewReason = "Got Zidor";
    Do(ask);
    for (const bool sends : {true, false}) {
        FollowLink("feedback");
        const std::string card = "UI/LocalPopupLayer5/FeedbackDialog/Card/";
        Tap(card + "Rate/Stars/Star2");
        Tap(card + "Rate/Send");
        for (const char* field : {"Name", "Email", "Words"}) Write(card + "Form/" + field, "a@b.example");
        if (sends)
            Tap(card + "Form/Send");
        else
            TriggerAndPlay("rate_us_android_back_press");
        ClosePanels();
    }
    Get<BrackwenStackPanelManager>()->Open<AgeVerificationDataProvider>();
    ClosePanels();

    // Her club.
    Do(New<ReserveGuildNameCmd>("Aces"));
    Guild::GuildDescriptor club;
    club.Nationality = "International";
    Do(New<InitializeGuildCmd>(club));
    Do(New<FetchGuildCmd>(true));
    Get<ChatManager>()->SendChatMessage(ChatChannelType::Primary, "Hello!");

    FollowLink("settings");
    TriggerAndPlay("show_delete_apple_account_confirm_popup");
    TriggerAndPlay("click_no_button_apple_delete_account_confirm_popup");

    for (const Enumerator& each : TypeOf<TelemetryType>().Enumerators()) {
        const auto type = static_cast<TelemetryType>(each.value);
        const bool isRecorded = cRecorded.contains(type);
        EXPECT_EQ(isRecorded || cNotRecorded.contains(type), RowOf(type) != nullptr) << each.name;
        if (isRecorded) EXPECT_TRUE(WaitForRecord(type)) << each.name;
    }
    for (const JsonValue& record : records) {
        const JsonValue details = JsonValue::Parse(record["json"].As<std::string>());
        if (details["stats_sid"] == JsonValue("local"))
            EXPECT_EQ(details["country"], JsonValue("US")) << record.ToJson();
    }
    for (const auto& reported : {records, serverRecords})
        for (const char* currency : {"stamina", "gold"}) ExpectAllChangesOf(currency, reported);
}

} // namespace
} // namespace Brackwen::Client
