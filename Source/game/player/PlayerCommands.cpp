#include "game/player/PlayerCommands.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/commands/Refuse.h"
#include "game/loot/Reward.h"
#include "game/player/Player.h"
#include "game/telemetry/BrackwenTelemetry.h"

namespace Brackwen::Sim::Meta::Commands {

namespace IDs = HardCodedProtoIDs;

QZ_COMMAND(SetPlayerNameCmd, "meta_sim_commands.set_player_name", Name)
void SetPlayerNameCmd::Apply(MetaSimulation& sim) const {
    sim.Player()->SetName(Name);
    sim.Player()->NameReservationExpired = false;
}

QZ_COMMAND(SetPlayerPortraitCmd, "meta_sim_commands.set_player_portrait", PortraitProtoID, BadgeProtoID, FrameProtoID,
           HasBadgeSet)
bool SetPlayerPortraitCmd::CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const {
    const auto isAvailable = [&](int32_t option, int32_t defaultID) {
        return option == 0 || option == defaultID || sim.PortraitItems()->OwnsPortraitItem(option);
    };
    return (isAvailable(PortraitProtoID, IDs::DefaultPortraitKey) && isAvailable(BadgeProtoID, IDs::DefaultBadgeKey) &&
            isAvailable(FrameProtoID, IDs::DefaultFrameKey)) ||
           Refuse(failed, "The player doesn't have this portrait, badge or frame");
}
void SetPlayerPortraitCmd::Apply(MetaSimulation& sim) const {
    PlayerPortrait portrait;
    portrait.PortraitKey = PortraitProtoID;
    portrait.BadgeKey = BadgeProtoID;
    portrait.FrameKey = FrameProtoID;
    portrait.BadgeSet = HasBadgeSet;
    sim.Player()->SetPortraitOptions(portrait);
}

QZ_COMMAND(SetPlayerTitleCmd, "meta_sim_commands.set_player_title", PreTitleRef, PostTitleRef)
bool SetPlayerTitleCmd::CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const {
    const auto isAvailable = [&](const ProtoRef<ProtoPlayerTitleOption>& title, int32_t defaultID) {
        return !title || title.ProtoID() == defaultID || sim.HasTitle(title.Proto());
    };
    return (isAvailable(PreTitleRef, IDs::DefaultPreTitleKey) && isAvailable(PostTitleRef, IDs::DefaultPostTitleKey)) ||
           Refuse(failed, "The player hasn't earned this title");
}
void SetPlayerTitleCmd::Apply(MetaSimulation& sim) const { sim.Player()->SetTitle(PreTitleRef, PostTitleRef); }

QZ_COMMAND(SeenPortraitOptionUnlockCmd, "meta_sim_commands.seen_portrait_option_unlock", ProtoID)
void SeenPortraitOptionUnlockCmd::Apply(MetaSimulation& sim) const { sim.PortraitItems()->MarkAsSeen(ProtoID); }

QZ_COMMAND(SeenAllPortraitOptionsUnlockCmd, "meta_sim_commands.seen_all_portrait_options_unlock", Type)
void SeenAllPortraitOptionsUnlockCmd::Apply(MetaSimulation& sim) const { sim.PortraitItems()->MarkAllAsSeen(Type); }

QZ_COMMAND(SetAppReviewStateCmd, "meta_sim_commands.set_new_app_review_state", NewAppReviewState, LastClosedTime,
           NextShowTime, NextTimeResetCardCount, CurrentCardCount, IncrementCloseCount, CloseCount, ShowAppReviewReason)
void SetAppReviewStateCmd::Apply(MetaSimulation& sim) const {
    // Limits the number and length of the reasons, because the player's state is loaded and saved with every call.
    constexpr size_t cLongestReason = 100, cReasonsKept = 10;
    Player& player = *sim.Player();
    PlayerAppReview& review = player.AppReview;
    review.State = NewAppReviewState;
    if (NewAppReviewState != AppReviewState::ShouldShowAppReview || ShowAppReviewReason.empty())
        review.Reasons.clear();
    else if (ShowAppReviewReason.size() <= cLongestReason && !std::ranges::count(review.Reasons, ShowAppReviewReason))
        review.Reasons.push_back(ShowAppReviewReason);
    if (review.Reasons.size() > cReasonsKept) review.Reasons.erase(review.Reasons.begin());
    if (NextShowTime != SimTime::Zero) review.NextShowTime = NextShowTime;
    if (IncrementCloseCount) ++review.CloseCount;
    if (CloseCount > 0) review.CloseCount = CloseCount;
    if (CurrentCardCount > 0) player.PlayedCardNumberInDay = CurrentCardCount;
    if (NewAppReviewState == AppReviewState::ClosedAppReview) player.PlayedCardNumberInDay = 0;
    if (NextTimeResetCardCount.Ticks() > 0) player.PlayedCardNumberResetTime = NextTimeResetCardCount;
}

QZ_COMMAND(SeenPlayerLevelUpCmd, "meta_sim_commands.seen_player_level_up", SeenLevelUpEvent, PreviousLevel)
void SeenPlayerLevelUpCmd::Apply(MetaSimulation& sim) const {
    sim.Player()->LastSeenLevelUpEvent = SeenLevelUpEvent;
    BrackwenTelemetry::Emit(
        sim.TelemetryReceiver(), TelemetryType::LevelUp,
        {{"category", "player"}, {"previousLevel", PreviousLevel}, {"newLevel", sim.Player()->Level()}});
}

QZ_COMMAND(NavBarUnlockCmd, "meta_sim_commands.nav_bar_unlock", NavBarUnlocking)
void NavBarUnlockCmd::Apply(MetaSimulation& sim) const {
    if (NavBarUnlocking != NavBarIds::Clubs) return; // storing other ids would only bloat the player's state
    sim.UnlockNavBar(NavBarUnlocking);
    sim.Publish(NavBarUnlockEvent{NavBarUnlocking});
}

QZ_COMMAND(DEBUG_GainPlayerLevelCmd, "meta_sim_commands.DEBUG_gain_player_levels", LevelsToGain)
void DEBUG_GainPlayerLevelCmd::Apply(MetaSimulation& sim) const {
    Player& player = *sim.Player();
    if (LevelsToGain == 0) return player.DEBUG_SetToAlmostNextLevel();
    const int32_t before = player.Level(), reached = std::min(before + LevelsToGain, player.MaxLevel());
    player.SetLevel(reached);
    for (int32_t level = before + 1; level <= reached; ++level)
        Reward(sim, *player.Proto()->GetLoot(level), New<LootMetaSimContext>(RefTo(&sim)), {.Celebration = false});
}

} // namespace Brackwen::Sim::Meta::Commands
