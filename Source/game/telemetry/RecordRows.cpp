#include "game/telemetry/RecordRows.h"

#include "core/hashing/FNVHasher.h"
#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/player/Player.h"
#include "game/rewards/DailyRewards.h"
#include "game/telemetry/LinkIdManager.h"
#include "game/telemetry/PlayerFields.h"
#include "game/telemetry/RecordFields.h"
#include "runtime/text/Utf.h"

#include <algorithm>

namespace Brackwen::Sim {

namespace {

using namespace RecordFields;
using T = TelemetryType;
constexpr auto Publisher = TelemetryStream::Publisher, Stats = TelemetryStream::Stats, Both = TelemetryStream::Both;

const RecordField cBundle01 = FromSim(&PlayerFields::Bundle01), cBundle02 = FromSim(&PlayerFields::Bundle02);
const RecordField cQzID = FromSim(
    [](const MetaSimulation& sim, JsonObject& fields) { fields.Set("qz_id", std::to_string(sim.Player()->QzID())); });
const RecordField cMsgDate = FromSim([](const MetaSimulation& sim, JsonObject& fields) {
    fields.Set("msgdate", TextOf(sim.Now().ToDateTime(), "yyyy-MM-dd"));
});
const RecordField cLevelAndStreak = FromSim([](const MetaSimulation& sim, JsonObject& fields) {
    fields.Set("player_xp", sim.Player()->XP());
    fields.Set("player_level", sim.Player()->Level());
    fields.Set("daily_streak", sim.DailyRewards()->NumConsecutiveCollections);
});
void LinkID(const Writing& w) {
    if (w.LinkIds && w.Sim) w.Set("link_id", w.LinkIds->GetLinkIdAsString(*w.Sim));
}

void SourceAndSink(const Writing& w) {
    w.Set("source_sink_cat_01", Read<std::string>(w, "source_sink_01"));
    w.Set("source_sink_cat_02", Read<std::string>(w, "source_sink_02"));
    w.Set("source_sink_name", Read<std::string>(w, "source_sink_name", "normal"));
    w.Set("source_sink_instance", Read<int32_t>(w, "source_sink_instance", -1));
    w.Set("transaction_id", Read<std::string>(w, "transaction_id", "-100"));
    w.Set("milestone_number", Read<int32_t>(w, "milestone_number", -1));
    w.Set("segment", Read<std::string>(w, "segment"));
}

void PurchaseStatus(const Writing& w) {
    w.Set("purchase_status", Read<bool>(w, "success") ? "success" : Read<bool>(w, "canceled") ? "canceled" : "failed");
}

void LevelUp(const Writing& w) {
    if (const auto category = Read<std::string>(w, "category"); category != "player")
        return QzLogger::LogError("QuillmoorDataTransformTelemetryReceiver", "Unknown level up category: {0}",
                                  category);
    w.Set("category", "player");
    w.Set("unit_name", "player");
    w.Set("unit_instance", "");
    w.Set("previous_level", Read<int32_t>(w, "previousLevel"));
    w.Set("new_level", Read<int32_t>(w, "newLevel"));
    for (const char* unused : {"instances_consumed", "old_hero_xp", "new_hero_xp"}) w.Set(unused, "");
}

// Omits the stack trace if the message is long. "code" is a hash of the written trace, so that exceptions can be told
// apart. If `hashesOmittedTrace` is true, an omitted trace is hashed, too.
void ClientException(const Writing& w, bool hashesOmittedTrace) {
    const auto message = Read<std::string>(w, "message"), received = Read<std::string>(w, "stackTrace");
    const std::string trace = CountUtf16(message) > 1000 ? "" : received;
    w.Set("error", CutToUtf16Units(message, 32000));
    w.Set("stackTrace", trace);
    Flags({"visible"})(w);
    Texts({"platform", "version", "orig_time"})(w);
    w.Set("code",
          TextOf(static_cast<uint32_t>(Hashing::HashingExt::FNVHash(hashesOmittedTrace ? received : trace)), "X"));
}

void FTUEStep(const Writing& w) {
    w.Set("step_name", Read<std::string>(w, "sequence_name") + ":" + Read<std::string>(w, "step_name"));
}

void LoadType(const Writing& w) {
    w.Set("combat_load_type", std::string(Read<bool>(w, "startingLoad") ? "start" : "end") +
                                  (Read<bool>(w, "enteringFeature") ? " enter" : " exit"));
}

void ToScreen(const Writing& w) {
    const auto state = Read<std::string>(w, "substateId");
    w.Set("to_screen", state.empty() ? ReadText(w, "nextPanelId") : JsonValue(state));
}

// Adds a description of the player to records about joining or leaving a club.
void ClubMember(const Writing& w) {
    const auto action = Read<std::string>(w, "player_action");
    if (action != "leave_guild" && action != "join_guild_request") return;
    LinkID(w);
    if (!w.Sim) return;
    PlayerFields::GameplayStats(*w.Sim, w.Record.AdditionalDetails);
    PlayerFields::Bundle02(*w.Sim, w.Record.AdditionalDetails);
}

void RollingIndex(const Writing& w) {
    const auto index = Read<int32_t>(w, "current_index");
    w.Set("current_index", index == -1 ? JsonValue() : JsonValue(index));
}

void OpenRooms(const Writing& w) {
    const auto state = Read<std::string>(w, "casino_rooms_unlocked");
    w.Set("casino_rooms_unlocked", state == "Unlocked" || state == "Complete" ? 1 : 0);
}

void AllInputs(const Writing& w) {
    for (const auto& [key, value] : w.Record.InputParams) w.Set(key, value);
}

const RecordField cCasino = Together({TextFrom("snapshot_from", "from"), LinkID, Ints({"protoid"}),
                                      Texts({"proto_name", "casino_name"}), Ints({"casino_stars"})});
const RecordField cProduct =
    Together({Texts({"transaction_id"}), TextFrom("prod_id", "product_id"), Texts({"proto_name"})});
const RecordField cPurchase =
    Together({cProduct, PurchaseStatus, Texts({"store_trans_id"}), Formatted("price", "F2"),
              Ints({"purchase_segment_id"}), Numbers({"purchase_formula_value"}), Ints({"almost_out_of_chips"}),
              Texts({"source", "monetization_segment"}), cQzID});
const RecordField cPass =
    Together({Texts({"pass_season", "pass_user_segment"}), Ints({"premium"}), Texts({"pass_purchased_ts"}),
              Ints({"current_pass_level", "current_progression", "next_level_goal", "is_extra_milestone"})});
const RecordField cOffer = Together({Texts({"action"}), TextFrom("player_action", "action"), Numbers({"x", "y"}),
                                     Texts({"from_screen", "season_id", "skin_type"})});
const RecordField cPowerups = Together({Texts({"powerup_type", "powerup_name", "powerup_rarity"}),
                                        Ints({"powerup_slot"}), Flags({"reroll_flag", "used_powerup"}),
                                        Ints({"spin_number", "reel_number"}), Flags({"is_premium"}), Ints({"score"})});
const RecordField cCards = Together({Texts({"casino_name", "number_of_cards"}), Ints({"bet_amount"}),
                                     Flags({"max_bet"}), Ints({"progressive_jackpot_amount"})});
const RecordField cReinforcement =
    Ints({"seen_powerup_reinforcement_count", "skipped_powerup_roll_count", "returned_to_powerup_roll_count"});
const RecordField cOutcome =
    Together({LinkID, Texts({"outcome"}),
              Ints({"bingos_called", "number_of_balls_called", "number_of_daubs", "number_of_user_daubs",
                    "number_of_free_spaces", "powerups_used", "cards_bingoed", "powerups_placed",
                    "casino_powerups_daubed", "jackpots_called", "cards_with_jackpots"})});
const RecordField cPlayed =
    Together({Ints({"bet_amount", "cards_played"}), Texts({"room_type", "room_skin", "casino_name", "casino_room"}),
              Flags({"pass_point_boost_active"}), Numbers({"pass_point_boost"}), cQzID, cMsgDate});
const RecordField cExcess =
    Together({Texts({"source_item"}), Ints({"source_amount"}), Texts({"type", "proto"}), Ints({"amount"})});

const std::vector<RecordRow>& Rows() {
    static const std::vector<RecordRow> sRows{
        // Economy and progress.
        {T::ItemDelta,
         Both,
         {"economy", "", ""},
         {Category("cat_03", "event_cat03"), LinkID, OneOf("player_action", "player_action", {"collect", "spend"}),
          OneOf("economy_category", "category", {"currency", "items"}), Texts({"unit_name"}),
          As<uint32_t>("unit_instance", "unit_instance", UINT32_MAX), As<int32_t>("value", "amount"),
          As<int64_t>("time_spent", "time_passed"), Ints({"time_remaining", "balance"}),
          As<int32_t>("unclaimed_value", "unclaimedAmount"), Texts({"event_id"}), cBundle02, SourceAndSink}},
        {T::EconomySnapshot,
         Publisher,
         {"snapshot", "player", ""},
         {cBundle02, LinkID, TextFrom("snapshot_from", "from"), cLevelAndStreak,
          FromSim(&PlayerFields::GameplayStats)}},
        {T::EconomySnapshotQz,
         Publisher,
         {"snapshot", "player", ""},
         {cBundle02, LinkID, TextFrom("snapshot_from", "from"), cLevelAndStreak,
          FromSim(&PlayerFields::GameplayStats)}},
        {T::EconomySnapshot,
         Stats,
         {"snapshot", "player", ""},
         {cBundle02, FromSim(&PlayerFields::PlayerIcon), LinkID, Texts({"from"}), cLevelAndStreak}},
        {T::EconomySnapshotQz,
         Stats,
         {"snapshot", "player", ""},
         {cBundle02, FromSim(&PlayerFields::PlayerIcon), LinkID, Texts({"from"}), cLevelAndStreak}},
        {T::ItemSnapshot,
         Publisher,
         {"snapshot", "collection", "inventory"},
         {LinkID, TextFrom("snapshot_from", "from"), Texts({"item_name"}), Ints({"item_quantity"}),
          Texts({"item_type"}), Constant("item_level", -1), Ints({"item_rarity"}), Constant("item_equipped", false)}},
        {T::ItemSnapshot,
         Stats,
         {"snapshot", "collection", "inventory"},
         {LinkID, Texts({"from", "item_name"}), Ints({"item_quantity"})}},
        {T::CasinoSnapshot,
         Publisher,
         {"snapshot", "collection", "casinos"},
         {cCasino, Texts({"casino_rooms_unlocked"})}},
        {T::CasinoSnapshot, Stats, {"snapshot", "collection", "casinos"}, {cCasino, OpenRooms}},
        {T::LevelUp, Publisher, {"gameplay", "level_up", ""}, {LinkID, LevelUp}},
        {T::LevelUp,
         Stats,
         {"gameplay", "level_up", ""},
         {LinkID, LevelUp, As<uint32_t>("unit_instance", "unit_instance", UINT32_MAX), cBundle01}},
        {T::QuestAction,
         Both,
         {"gameplay", "quests", ""},
         {LinkID, Texts({"player_action", "quest_type_01", "quest_type_02", "quest_name", "quest_instance"}),
          Formatted("progression", "N4"), Ints({"quest_ongoing", "target"}), Texts({"segment"}), cBundle01}},
        {T::CasinoRankChanged,
         Publisher,
         {"economy", "campaign", "casinos"},
         {Texts({"casino_name"}), Ints({"casino_stars"})}},
        {T::CasinoRankChanged,
         Stats,
         {"economy", "campaign", "casinos"},
         {Texts({"casino_name"}), Ints({"casino_stars"}), Constant("transaction_id", -1), cBundle02}},
        {T::ExcessLootGranted, Publisher, {"economy", "campaign", "casinos"}, {cExcess}},
        {T::ExcessLootGranted,
         Stats,
         {"economy", "campaign", "casinos"},
         {cExcess, Constant("transaction_id", -1), cBundle02}},
        {T::BonusGame,
         Both,
         {"gameplay", "bonus_game", ""},
         {cQzID, Ints({"milestone_index"}), LinkID,
          Ints({"item_sum", "item_target", "item_added", "item_next_collection_sum"}), Numbers({"progression"}),
          Texts({"segment"}), Ints({"chips_added", "chips_sum"}), Texts({"season_id"}),
          Ints({"item_index", "recompletion_index"}), Texts({"bonus_game_type"})}},

        // Purchases, offers and the pass.
        {T::IAPStart,
         Both,
         {"iap_start", "", ""},
         {cProduct, Formatted("price", "F2"), Ints({"purchase_segment_id"}), Formatted("purchase_formula_value", "F2"),
          Texts({"source", "monetization_segment"}), cQzID}},
        {T::IAPEnd, Publisher, {"iap_end", "", ""}, {cPurchase, Constant("currency", "USD")}},
        {T::IAPEnd, Stats, {"iap_end", "", ""}, {cPurchase}},
        {T::StoreOrOfferImpression,
         Both,
         {"offers_and_store", "", ""},
         {Category("cat_02", "cat2"), Category("cat_03", "cat3"), LinkID, Texts({"panel_id", "offer_proto"}),
          Ints({"offer_item_count"}), Texts({"offer_type", "auto_popup_trigger", "view_time"}), Ints({"purchased_qty"}),
          Texts({"purchased_product_id", "store_id"}), Formatted("price", "F2"), Ints({"purchase_segment_id"}),
          Numbers({"purchase_formula_value"}), Texts({"source", "monetization_segment"})}},
        {T::ImpressionTacticalOfferPopup, Both, {"ui", "", ""}, {cOffer, Texts({"event_id"}), cQzID}},
        {T::ClickInTacticalOfferPopup,
         Both,
         {"ui", "", ""},
         {cOffer, Texts({"trigger_id", "event_id"}), Numbers({"season_progress"}), cQzID}},
        {T::CollectRollingOfferItem,
         Both,
         {"rolling_offer", "", ""},
         {Texts({"segment", "event_id"}), RollingIndex, Texts({"current_index_type"}), Numbers({"progress"}),
          Ints({"max_index"}), Texts({"seasons_completed", "last_season_completed"}),
          Flags({"purchased_current_season"}), Texts({"current_index_sale_mark"}), cQzID}},
        {T::AdMonetizationReward,
         Both,
         {"admonetization", "reward", ""},
         {LinkID, Inputs<std::string>({"qzid", "ad_placement", "ad_currency", "ad_status"})}},
        {T::TrackPassStatus, Both, {"player_information", "", "battle_pass"}, {cPass}},
        {T::ClaimablePassReward, Both, {"gameplay", "", "battle_pass"}, {Texts({"player_action"}), cPass}},
        {T::ClaimedPassReward,
         Both,
         {"economy", "", "battle_pass"},
         {Texts({"player_action", "prize_id"}), LinkID, Constant("economy_category", ""), Constant("unit_name", ""),
          Ints({"unit_instance", "value", "time_spent", "time_remaining", "balance", "unclaimed_value"}),
          Constant("transaction_id", "-1"), cBundle02, cPass}},
        {T::PassRoundEnd, Both, {"gameplay", "", "battle_pass"}, {Texts({"player_action"}), cPass}},
        {T::ClickToOpenPassPopup, Both, {"ui", "click_attempt", "battle_pass"}, {Texts({"source"}), cPass}},
        {T::ImpressionPassPopup, Both, {"ui", "click_success", "battle_pass"}, {Texts({"screen", "source"}), cPass}},

        // Rounds.
        {T::Jackpot,
         Both,
         {"jackpot", "", ""},
         {Texts({"room", "casino_name"}), AsText("jackpot", "jackpot"), Ints({"bet_level_tier"})}},
        {T::ZidorGameCardSelection, Publisher, {"gameplay", "campaign", "card_select"}, {LinkID, cCards}},
        {T::ZidorGameCardSelection, Stats, {"gameplay", "campaign", "card_select"}, {LinkID, cCards, cBundle01}},
        {T::ZidorGamePowerupSelection, Publisher, {"gameplay", "campaign", "powerup_select"}, {LinkID, cPowerups}},
        {T::ZidorGamePowerupSelection,
         Stats,
         {"gameplay", "campaign", "powerup_select"},
         {LinkID, cPowerups, cBundle01}},
        {T::PowerupRollReinforcement, Publisher, {"gameplay", "campaign", "powerup_select"}, {LinkID, cReinforcement}},
        {T::PowerupRollReinforcement,
         Stats,
         {"gameplay", "campaign", "powerup_select"},
         {LinkID, cReinforcement, cBundle01}},
        {T::ZidorGameStart,
         Publisher,
         {"gameplay", "campaign", "level_start"},
         {LinkID, Texts({"room_id"}), Ints({"auto_hint", "event_boost"})}},
        {T::ZidorGameStart,
         Stats,
         {"gameplay", "campaign", "level_start"},
         {LinkID, Texts({"room_id"}), As<int32_t>("daub_hints", "auto_hint"), Ints({"event_boost"}), cBundle02}},
        {T::GameplayLevelTurn,
         Both,
         {"gameplay", "campaign", "level_turn"},
         {LinkID, Texts({"room_id"}), Ints({"card_number", "turn_number", "ball_number"}),
          Texts({"powerup_type", "powerup_rarity", "powerup_name"}),
          Flags({"zidor_achieved", "jackpot_achieved", "is_scripted_game"})}},
        {T::ZidorGameEnd,
         Publisher,
         {"gameplay", "campaign", "level_end"},
         {cOutcome, Ints({"auto_hint", "event_boost"}), cPlayed}},
        {T::ZidorGameEnd,
         Stats,
         {"gameplay", "campaign", "level_end"},
         {cOutcome, As<int32_t>("daub_hints", "auto_hint"), Ints({"event_boost", "almost_out_of_chips"}), cPlayed,
          cBundle01}},
        {T::LostConnection, Both, {"lost_connection", "", ""}, {LinkID, Texts({"loss_type"})}},

        // Sessions, players and clubs.
        {T::SessionStart,
         Publisher,
         {"session", "", ""},
         {Category("cat_02", "tag"), TextsIfAny({"client_user_id", "install_id", "ipadr"}), Ints({"ipint"}),
          TextsIfAny({"geo_cc", "geo_rgn", "client", "server", "environment", "app_version", "build_number",
                      "dev_model", "dev_os", "platform"}),
          As<int32_t>("platform_id", "platform_id", -1),
          TextsIfAny({"facebook_id", "adjust_id", "apple_adjust_id", "google_adjust_id"}), Flags({"is_tablet"}),
          TextIfAny("elapsed", "elapsed_time"), TextsIfAny({"test_group", "test_id"})}},
        {T::SessionStart,
         Stats,
         {"game_session", "", ""},
         {Category("cat_02", "tag"), TextFrom("elapsed", "elapsed_time")}},
        {T::PlayerInformation,
         Publisher,
         {"player_information", "", ""},
         {Texts({"install_ts", "first_fb_connect_ts", "first_session_ts"})}},
        {T::ClubAction,
         Publisher,
         {"guild", "player", ""},
         {AsText("snapshot_from", "player_action"), ClubMember, FromSim(&PlayerFields::ClubDetails)}},
        {T::ClubAction, Stats, {"guild", "player", ""}, {Texts({"player_action", "guild_id"})}},
        {T::Social,
         Publisher,
         {"social", "", ""},
         {AsText("network_name", "provider_name"), AsText("network_id", "provider_id"),
          Inputs<std::string>({"first_name", "last_name", "email", "player_action"})}},
        {T::TessorinAnalyticsEvent, Publisher, {"rewards", "", ""}, {AllInputs, cBundle02}},
        {T::TessorinAnalyticsEvent, Stats, {}, {AllInputs}},
        {T::AgeConfirmed, Both, {"age_verification", "", ""}, {Texts({"status"}), Ints({"failed_attempt_count"})}},
        {T::DeleteAccountPopup, Both, {"delete_account_popup", "", ""}, {Texts({"qzid"})}},
        {T::DeleteAccount, Both, {"delete_account", "", ""}, {Texts({"qzid", "user_press"})}},

        // Ratings and feedback.
        {T::RatePopupAppear, Both, {"rate_popup_appear", "", ""}, {Texts({"qzid", "reason"})}},
        {T::RatePopupClick, Both, {"rate_popup_click", "", ""}, {Texts({"qzid", "player_action"})}},
        {T::RateFormAppear, Both, {"rate_form_appear", "", ""}, {Texts({"qzid"})}},
        {T::RateFormSent, Both, {"rate_form_sent", "", ""}, {Texts({"qzid", "name", "email", "category", "feedback"})}},
        {T::RateFormClosed, Both, {"rate_form_closed", "", ""}, {Texts({"qzid"})}},
        {T::ReviewPrompt, Both, {"review_prompt", "", ""}, {Texts({"prompt_chosen"}), cBundle02}},
        {T::Feedback,
         Both,
         {"feedback", "", ""},
         {Texts({"feedback_name", "feedback_email", "feedback_type", "feedback_text"}), cBundle01}},

        // Client events.
        {T::UI_Popup,
         Both,
         {"ui", "popup", ""},
         {Texts({"popup_id", "trigger_id", "source"}), Flags({"closed"}),
          [](const Writing& w) {
              for (const char* click : {"click_button_1", "click_button_2", "click_button_3"})
                  w.Set(click, w.Input(click)); // null if there was no such button
          },
          Texts({"text_button_1", "text_button_2", "text_button_3"})}},
        {T::ScreenInteraction,
         Both,
         {"ui", "", ""},
         {Formatted<float>("x", "G"), Formatted<float>("y", "G"), TextIfAny("button", "buttonId"),
          TextIfAny("action", "actionName"), Formatted("ftue_step", "F0", "FTUEStep")}},
        {T::ScreenTransition,
         Both,
         {"ui", "", ""},
         {AsText("action", "actionName"), TextFrom("button", "buttonId"), TextFrom("from_screen", "previousPanelId"),
          ToScreen, Constant("length", ""), Formatted("x", "N2", "coordX"), Formatted("y", "N2", "coordY")}},
        {T::FTUE,
         Both,
         {"ftue", "", ""},
         {FTUEStep, AsText("step_description", "step_description"),
          As<int32_t>("total_step_number", "total_step_count"), As<int32_t>("step_number", "step_index"),
          Formatted("step_time", "F0", "step_duration"), As<int32_t>("step_group_number", "sequence_index"),
          Flags({"last_step"})}},
        {T::NotificationSent,
         Publisher,
         {"notification", "", ""},
         {Texts({"notification_name", "notification_type"}), cBundle01}},
        {T::NotificationSent,
         Stats,
         {"notification", "", ""},
         {Texts({"notification_name", "notification_type"}), AsText("action", "action", "Default"), cBundle01}},
        {T::Performance, Both, {"performance", "", ""}, {AllInputs}},
        {T::Exception, Publisher, {"client_exceptions_public", "", ""}, {[](const Writing& w) {
             ClientException(w, false);
         }}},
        {T::Exception, Stats, {"client_exceptions_public", "", ""}, {[](const Writing& w) {
             ClientException(w, true);
         }}},
        {T::Chat, Publisher, {"chat", "", ""}, {Constant("player_action", "send")}},
        {T::Chat, Stats, {"chat", "", ""}, {AsText("player_action", "player_action", "sent")}},
        {T::LoadTimes,
         Both,
         {"combat_loading_time", "", ""},
         {LinkID, LoadType, As<int64_t>("combat_load_time", "load_time")}},
        {T::DebugLog, Stats, {"debug", "", ""}, {AsText("qzid", "qzid"), AsText("message", "message")}},
    };
    return sRows;
}

} // namespace

const RecordRow* RecordRow::Find(TelemetryType type, TelemetryStream stream) {
    const auto row = std::ranges::find_if(Rows(), [&](const RecordRow& row) {
        return row.Type == type && (static_cast<int>(row.Stream) & static_cast<int>(stream)) != 0;
    });
    return row == Rows().end() ? nullptr : &*row;
}

} // namespace Brackwen::Sim
