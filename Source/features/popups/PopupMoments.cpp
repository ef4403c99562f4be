#include "features/popups/PopupMoments.h"

#include <algorithm>

namespace Brackwen::Client {

using Trigger = Sim::Proto::EnumTriggerType;

Trigger TriggerOf(std::string_view eventName) {
    static constexpr std::pair<std::string_view, Trigger> cMoments[] = {
        {"session_start", Trigger::PostLogin},
        {"post_login", Trigger::PostLogin},
        {"player_level_up", Trigger::PostLevelUp},
        {"enter_clubs", Trigger::EnterClubs},
        {"leave_clubs", Trigger::LeaveClubs},
        {"close_store_panel", Trigger::ExitShop},
        {"return_from_game", Trigger::PostZidorGame},
        {"back_in_town", Trigger::PostZidorGame},
        {"on_activate", Trigger::OnActivate},
        {"post_zidor_game", Trigger::PostZidorGame},
        {"fail_start_game_not_enough_chips", Trigger::StartZidorGameFailNotEnoughChips},
        {"fail_start_game_not_enough_chips_default", Trigger::StartZidorGameFailNotEnoughChips},
        {"fail_draw_powerups_not_enough_diamonds", Trigger::DrawPowerupsCardsFailNotEnoughDiamonds},
        {"enter_pre_zidor_from_quest_state", Trigger::EnterPreZidor},
        {"app_focused", Trigger::AppFocused},
        {"tier_up", Trigger::VIPTierIncrease},
        {"powerup_expired", Trigger::PowerupExpired},
        {"enter_slots_state", Trigger::EnterSlotsSelect},
        {"leave_slots_state", Trigger::LeaveSlotsSelect},
        {"enter_shop", Trigger::EnterShop},
        {"exit_shop", Trigger::ExitShop},
        {"re_enter_pre_zidor", Trigger::ReenterPreZidor},
        {"exit_4_card_game", Trigger::Exit4cardGame},
        {"four_card_no_daub_hint", Trigger::FourCardNoDaubHint},
    };
    const auto found = std::ranges::find(cMoments, eventName, &std::pair<std::string_view, Trigger>::first);
    return found == std::end(cMoments) ? Trigger::Unknown : found->second;
}

} // namespace Brackwen::Client
