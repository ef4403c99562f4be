// One evening of a player, online, as the statistics on this machine record it.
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

// A field by which this kind of record differs from others of its category. If `value` is null, any value will do.
struct Mark {
    const char* field;
    const char* value = nullptr;
};
const std::map<TelemetryType, Mark> cHeard{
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
    {ScreenTransition, {"x", "0.50"}}, // the x of a button in the middle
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
const std::map<TelemetryType, const char*> cUnheard{
    {IAPStart, "nobody here takes money: PurchasesTest"},
    {IAPEnd, "nobody here takes money: PurchasesTest"},
    {NotificationSent, "the phone has to start the game: EngagementTest"},
    {Exception, "the game's server has taken them all"},
    {Jackpot, "takes luck"},
    {BonusGame, "takes a live event that isn't in the calendar"},
    {ClaimablePassReward, "nothing says when it is due"},
    {PassRoundEnd, "nothing says when it is due"},
};

const RecordRow* RowOf(TelemetryType type) { return RecordRow::Find(type, Sim::TelemetryStream::Stats); }

struct EveningTest : ClubsStage {
    void ReadNews() {
        const std::string text = ReadTextFile(folder.path + "services/" + LocalServices::cStatistics);
        const auto lines = Split(text, '\n'); // the last one may still be written
        for (size_t i = records.size() + toldByServer.size(); i + 1 < lines.size(); ++i) {
            const JsonValue record = JsonValue::Parse(lines[i]);
            (record["seq"].IsNull() ? records : toldByServer).push_back(record);
        }
    }
    static bool IsOf(const JsonValue& record, TelemetryType type) {
        static constexpr const char* cNames[] = {"cat_01", "cat_02", "cat_03"};
        const auto& categories = RowOf(type)->Categories;
        for (size_t i = 0; i < categories.size(); ++i)
            if (categories[i] && *categories[i] && record[cNames[i]] != JsonValue(categories[i])) return false;
        const Mark& mark = cHeard.at(type);
        const JsonValue value = JsonValue::Parse(record["json"].As<std::string>())[mark.field];
        if (!mark.value) return !value.IsNull() && value != JsonValue("");
        return value == JsonValue(mark.value) || value.ToJson() == mark.value;
    }
    bool Await(TelemetryType type) {
        const auto isOfType = [&](const JsonValue& record) { return IsOf(record, type); };
        for (int32_t seconds = 0; seconds < 90; ++seconds) {
            ReadNews();
            if (std::ranges::any_of(records, isOfType)) return true;
            Spend(1);
        }
        return false;
    }

    void Spend(double seconds) {
        for (double played = 0; played < seconds; played += 0.01) {
            Frame();
            std::this_thread::sleep_for(std::chrono::microseconds(300));
        }
    }
    void Press(const std::string& action, const Value& param = {}) {
        Get<UIActionRegistry>()->TriggerAction(action, param);
        Spend(0.5);
    }
    void Go(const std::string& place, const DeepLinks::Params& params = {}) {
        Get<IDeepLinks>()->OpenLink("internal://intent/" + place, params);
        Spend(1);
    }
    void CloseAll() {
        Get<UIManager>()->StackPanelManager->DeactivateAllPanels();
        Spend(0.5);
    }
    void SeeTheNews() { // one after the other
        const auto hasSeenAll = std::make_shared<bool>(false);
        Get<UIActionRegistry>()->AddActionListener("popup_queue_done",
                                                   [=](const std::string&, const Value&) { *hasSeenAll = true; });
        for (int32_t i = 0; i < 60 && !*hasSeenAll; ++i) CloseAll();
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

    // Each change of her balance is reported, with its source or its purpose.
    void ExpectAllOf(const std::string& currency, const std::vector<JsonValue>& told) {
        std::optional<int64_t> balance;
        for (const JsonValue& record : told) {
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

    std::vector<JsonValue> records, toldByServer;
};

TEST_F(EveningTest, EachKindOfRecordReachesTheStatistics) {
    TakeName();
    SeeTheNews();

    // A round, with a powerup. Called numbers are daubed automatically.
    const auto help = New<DEBUG_ActivateGlobalPowerupCmd>();
    help->Powerup = Content<ProtoGlobalPowerup>("global_powerups.auto_daub");
    help->Time = TimeSpan::FromHours(1);
    Do(help);
    Tap("UI/FullScreenOverlayLayer/Territory/City/First");
    Tap("UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
    Tap("UI/LocalPopupLayer2/PreZidorDialog/Body/Cards/CardOption");
    Press("roll_standard_powerups_bundle");
    Spend(3);
    Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
    EXPECT_TRUE(Await(GameplayLevelTurn));

    // Then the room stops, so she isn't told what she has won. The client restarts.
    hasRooms = false;
    Press("DEBUG_test_zidor_game_error");
    for (const int32_t starts = game->Played.Client().RestartCount(); game->Played.Client().RestartCount() == starts;)
        Tap(cBox + std::string("/Buttons/One"));
    hasRooms = true;
    Come();
    SeeTheNews();
    Do(New<SeenPowerupReinforcementCmd>(true));
    Do(New<ClearPendingLootContainersCmd>());
    Do(New<AdMonetizationRewardedVideoClaimCmd>());

    // Stickers for a star, and more than she may have.
    const auto stickers = Content<ProtoStickerCollection>("sticker_collections.london_1");
    for (const auto& [sticker, quantity] : stickers->StickerSet) Grant(sticker->ProtoResource.Proto(), quantity + 50);
    Do(New<ClaimStickerCollectionCmd>(stickers));

    // The season's pass.
    Press("open_main_pass_from_intro_popup");
    CloseAll();
    Grant(Content<ProtoIdentifiable>("resources.pass_point"), 30);
    const auto claim = New<ClaimZidorPassMileStoneRewardCmd>();
    claim->EventID = Get<ZidorPassManager>()->EventId();
    Do(claim);

    // The store and the offers.
    Press("enter_store_state");
    CloseAll();
    Go("offer", {{"proto", "treasure"}, {"entry", "carousel"}, {"entry_screen", "unknown"}});
    Tap("UI/LocalPopupLayer5/RollingOfferPopup/Card/Close");
    Get<BrackwenStackPanelManager>()->Open<EconEQInforPopupProvider>();
    Spend(1);
    Tap("UI/LocalPopupLayer5/EconEQInforPopup/Card/Close");
    CloseAll();
    Press("view_lp_store", std::string("show_store"));
    EXPECT_TRUE(Await(TessorinAnalyticsEvent));
    CloseAll();

    // Her opinion of the game.
    const auto ask = New<SetAppReviewStateCmd>(); // even if the game has already asked her, after the star
    ask->NewAppReviewState = AppReviewState::ShouldShowAppReview;
    ask->ShowAppReviewReason = "Got Zidor";
    Do(ask);
    for (const bool sends : {true, false}) {
        Go("feedback");
        const std::string card = "UI/LocalPopupLayer5/FeedbackDialog/Card/";
        Tap(card + "Rate/Stars/Star2");
        Tap(card + "Rate/Send");
        for (const char* field : {"Name", "Email", "Words"}) Write(card + "Form/" + field, "a@b.example");
        if (sends)
            Tap(card + "Form/Send");
        else
            Press("rate_us_android_back_press");
        CloseAll();
    }
    Get<BrackwenStackPanelManager>()->Open<AgeVerificationDataProvider>();
    CloseAll();

    // Her club.
    Do(New<ReserveGuildNameCmd>("Aces"));
    Guild::GuildDescriptor club;
    club.Nationality = "International";
    Do(New<InitializeGuildCmd>(club));
    Do(New<FetchGuildCmd>(true));
    Get<ChatManager>()->SendChatMessage(ChatChannelType::Primary, "Hello!");

    Go("settings");
    Press("show_delete_apple_account_confirm_popup");
    Press("click_no_button_apple_delete_account_confirm_popup");

    for (const Enumerator& each : TypeOf<TelemetryType>().Enumerators()) {
        const auto type = static_cast<TelemetryType>(each.value);
        const bool isHeard = cHeard.contains(type);
        EXPECT_EQ(isHeard || cUnheard.contains(type), RowOf(type) != nullptr) << each.name;
        if (isHeard) EXPECT_TRUE(Await(type)) << each.name;
    }
    for (const JsonValue& record : records) {
        const JsonValue details = JsonValue::Parse(record["json"].As<std::string>());
        if (details["stats_sid"] == JsonValue("local"))
            EXPECT_EQ(details["country"], JsonValue("US")) << record.ToJson();
    }
    for (const auto& told : {records, toldByServer})
        for (const char* currency : {"stamina", "gold"}) ExpectAllOf(currency, told);
}

} // namespace
} // namespace Brackwen::Client
