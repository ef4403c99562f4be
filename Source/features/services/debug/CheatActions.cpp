// Cheats for testers. Most of them send a command that changes the player's data.
#include "content/ProtoCollection.h"
#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Preferences.h"
#include "features/clubbingo/ClubZidorDataProvider.h"
#include "features/pass/ZidorPassManager.h"
#include "features/services/debug/DebugActions.h"
#include "features/services/debug/DebugMenuDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/clubs/Guild.h"
#include "game/leagues/LeagueCommands.h"
#include "game/leagues/Leagues.h"
#include "game/loot/LootCommands.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/quests/QuestCommands.h"
#include "game/resources/ProtoCheatResource.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/RewardedVideo.h"
#include "game/rewards/TimeBonus.h"
#include "game/time/DebugTimeCommands.h"
#include "game/tutorial/TutorialCommands.h"
#include "runtime/text/Parse.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;
using DeferredClient::ForgetTask;

static constexpr const char *cHud = "update_hud_resources_instant", *cPips = "update_pips",
                            *cCollections = "refresh_collection_pages";

static Task<> ExecuteThenTrigger(Ref<DebugTools> tools, Ref<ISimCommand> command,
                                 std::vector<const char*> thenTrigger) {
    const Task<bool> done = tools->Game.Commands->CheckAndDispatchAsync(command);
    co_await done.End();
    for (const char* action : thenTrigger) tools->Game.Actions->TryTriggerAction(action);
    done.ThrowUnlessSucceeded();
}
void DebugTools::Execute(const Ref<ISimCommand>& command, std::vector<const char*> thenTrigger) const {
    ForgetTask(ExecuteThenTrigger(RefTo(const_cast<DebugTools*>(this)), command, std::move(thenTrigger)));
}

using Amounts = std::vector<std::pair<Ref<ProtoResource>, int32_t>>;

static Ref<ISimCommand> CreateGrantCommand(const Amounts& amounts, bool honorSoftCap) {
    const auto grant = New<DEBUG_GenerateLootCmd>();
    for (const auto& [resource, amount] : amounts)
        grant->LootDescriptors.push_back(
            {{.Type = LootType::Resource, .Proto = resource, .Amount = FixedPointNumber(amount)}, honorSoftCap});
    return grant;
}

// Grants `amount` of each of the player's resources, or only of the resources in `only`.
static void GrantEach(const DebugTools& tools, int32_t amount, bool honorSoftCap, std::vector<const char*> refresh,
                      std::initializer_list<int32_t> only = {}) {
    Amounts amounts;
    for (const auto& [id, owned] : *tools.Game.Player->Resources())
        if (only.size() == 0 || std::ranges::find(only, id) != only.end()) amounts.emplace_back(owned->Proto(), amount);
    tools.Execute(CreateGrantCommand(amounts, honorSoftCap), std::move(refresh));
}

static void RemoveChipsAndDiamonds(DebugTools& tools) {
    Amounts amounts;
    for (const int32_t id : {Resources::Chips, Resources::Diamonds}) {
        const Ref<Resource>& owned = tools.Game.Player->Resources()->At(id);
        amounts.emplace_back(owned->Proto(), -owned->Current());
    }
    tools.Execute(CreateGrantCommand(amounts, false), {cHud, cPips, cCollections});
}

static void GrantResourcesFromContent(DebugTools& tools) {
    const auto all = tools.Game.Resolver->GetOrDefaultByID<ProtoCollection<ProtoCheatResource>>(ResourceCheat);
    if (!all || all->Count() == 0) return;
    Amounts amounts;
    for (const Ref<ProtoCheatResource>& each : *all) amounts.emplace_back(each->Resource.Proto(), each->Quantity);
    tools.Execute(CreateGrantCommand(amounts, false), {cHud, cPips});
}

template<int32_t Levels> static void GainLevels(DebugTools& tools) {
    tools.Execute(New<DEBUG_GainPlayerLevelCmd>(Levels), {cHud});
}

template<int32_t Id, int32_t Minutes> static void ActivatePowerup(DebugTools& tools) {
    const auto powerup = tools.Game.Resolver->GetOrDefaultByID<ProtoGlobalPowerup>(Id);
    if (!powerup) return;
    const auto activate = New<DEBUG_ActivateGlobalPowerupCmd>();
    activate->Powerup = powerup;
    activate->Time = TimeSpan::FromMinutes(Minutes);
    tools.Execute(activate);
}

template<class T> static void SendCommand(DebugTools& tools) { tools.Execute(New<T>()); }

// Gives the player more balls for the club's bingo. Balls that have already been called must first be saved to the
// club's shared document.
static Task<> GiveBalls(Ref<DebugTools> tools, Ref<ISimCommand> give) {
    PublishGlobal(tools->Game.Player->EventDispatcher(), FlushClubZidorBallsEvent());
    for (const Ref<ISimCommand>& command : {give, Ref<ISimCommand>(New<ClubZidorFetchSharedDataCmd>())})
        co_await tools->Game.Commands->CheckAndDispatchAsync(command).End();
    tools->Game.Actions->TryTriggerAction("club_zidor_available_balls_updated");
}
template<class T> static void GiveBalls(DebugTools& tools) { ForgetTask(GiveBalls(RefTo(&tools), New<T>())); }
static void GiveBallsForBlackout(DebugTools& tools) {
    const auto clubBingo = tools.Get<IDataProvidingService>()->GetDataProvider<ClubZidorDataProvider>();
    if (!clubBingo) {
        PublishGlobal(tools.Game.Player->EventDispatcher(), FlushClubZidorBallsEvent());
        throw InvalidOperationException("The club's bingo must be open.");
    }
    const auto give = New<DEBUG_GiveClubZidorBallsForBlackoutCmd>();
    give->Card = clubBingo->Manager()->Card();
    ForgetTask(GiveBalls(RefTo(&tools), give));
}

template<int32_t Amount> static void AddLeagueScore(DebugTools& tools) {
    const auto& events = tools.Game.Player->Leagues()->Events();
    if (events.Count() == 0 || !tools.Game.Player->Guild()->Descriptor.IsValid()) return;
    const Ref<LeagueEvent>& event = events.begin()->second;
    if (!event || !event->IsActive) return;
    const auto add = New<DEBUG_AddLeagueEventScoreCmd>(event);
    add->Amount = Amount;
    tools.Execute(add);
}

static void UnlockGoldPass(DebugTools& tools) {
    if (const auto pass = tools.Get<ZidorPassManager>()->Pass())
        tools.Execute(CreateGrantCommand({{pass->GoldenPassResource.Proto(), 1}}, true), {cHud, cPips});
}

static void AddPassPoints(DebugTools& tools) {
    const auto pass = tools.Get<ZidorPassManager>()->Pass();
    const auto menu = tools.Get<IDataProvidingService>()->GetDataProvider<DebugMenuDataProvider>();
    if (!pass || !menu) return;
    const auto amount = Parse<int32_t>(menu->PassPointAmount->ToString());
    tools.Execute(CreateGrantCommand({{pass->PassPointResource.Proto(), amount}}, true), {cHud, cPips});
}

static Task<> ResetMileStones(Ref<DebugTools> tools) {
    const auto manager = tools->Get<ZidorPassManager>();
    const auto pass = manager->Pass();
    if (!pass) co_return;
    const auto session = tools->Get<MetaSessionProvider>()->Session();
    if (!co_await session->RequestCheatResetMileStone(manager->EventId(), tools->Game.Player->Player()->QzID()))
        co_return QzLogger::LogError("ResetMileStone", "Reset milestone wrong");
    co_await ExecuteThenTrigger(tools, CreateGrantCommand({{pass->PassPointResource.Proto(), -1'000'000}}, true),
                                {cHud, cPips});
    co_await manager->FetchZidorUserProgressData();
    tools->Get<Engine::Preferences>()->Delete("current_milestone_has_animation_active");
}

std::span<const DebugAction> CheatActions() {
    static constexpr DebugAction cActions[] = {
        {"DEBUG_Resources", "1,000 of everything",
         [](DebugTools& tools) {
             GrantEach(tools, 1000, true, {cHud, cPips});
         }},
        {"DEBUG_Resources_Max", "100,000 of everything",
         [](DebugTools& tools) {
             GrantEach(tools, 100'000, false, {cHud, cPips, cCollections});
         }},
        {"DEBUG_Resources_Min", "No chips, no diamonds", &RemoveChipsAndDiamonds},
        {"DEBUG_Resources_Cheat", "The content's set", &GrantResourcesFromContent},
        {"DEBUG_Stamina", "100,000 chips",
         [](DebugTools& tools) { GrantEach(tools, 100'000, true, {cHud}, {Resources::Chips}); }},
        {"DEBUG_Add_Memorabilia", "Memorabilia",
         [](DebugTools& tools) {
             GrantEach(tools, 1, true, {cHud, cPips, cCollections},
                       {Resources::ChristmasAlbum, Resources::Millie, Resources::StandUpMic, Resources::TrackSuit});
         }},
        {"DEBUG_Almost_Level_Player", "Almost a level", &GainLevels<0>},
        {"DEBUG_Level_Player", "A level", &GainLevels<1>},
        {"DEBUG_Level_Player_Max", "99 levels", &GainLevels<99>},
        {"DEBUG_grant_daub_hints", "Daub hints", &ActivatePowerup<GlobalPowerups::DaubHints, 2>},
        {"DEBUG_grant_auto_daub", "Auto-daub", &ActivatePowerup<GlobalPowerups::AutoDaub, 20>},
        {"DEBUG_grant_event_boost", "Event boost", &ActivatePowerup<GlobalPowerups::EventBoost, 20>},
        {"DEBUG_grant_pass_point_boost", "Pass boost", &ActivatePowerup<GlobalPowerups::PassPointBoost, 20>},
        {"DEBUG_deactivate_all_global_powerups", "No boosts", &SendCommand<DEBUG_DeactivateAllGlobalPowerupsCmd>},
        {"DEBUG_give_club_zidor_ball", "A club ball", &GiveBalls<DEBUG_GiveClubZidorBallCmd>},
        {"DEBUG_give_ten_club_zidor_balls", "Ten club balls", &GiveBalls<DEBUG_GiveTenClubZidorBallsCmd>},
        {"DEBUG_give_club_zidor_balls_for_blackout", "Balls for a blackout", &GiveBallsForBlackout},
        {"DEBUG_clubmate_call_balls", "A clubmate calls", &SendCommand<DEBUG_ClubZidorClubmateCallBallsCmd>},
        {"DEBUG_disable_ftue", "No tutorial", &SendCommand<DEBUG_DisableFTUECmd>},
        {"DEBUG_fast_forward", "Announce 8 hours",
         [](DebugTools& tools) { tools.Execute(New<DEBUG_FastForwardCmd>(TimeSpan::FromHours(8))); }},
        {"DEBUG_increment_event_quests", "Event quests go on",
         [](DebugTools& tools) { tools.Execute(New<DEBUG_IncrementEventQuestsCmd>(), {cPips}); }},
        {"DEBUG_send_fake_event_mail", "League letters", &SendCommand<DEBUG_SendFakeLeagueEventMessagesCmd>},
        {"DEBUG_add_league_event_score_5000", "5,000 league points", &AddLeagueScore<5000>},
        {"DEBUG_add_league_event_score_50000", "50,000 league points", &AddLeagueScore<50'000>},
        {"DEBUG_reset_collect_bonus_timer", "Time bonus is ready", &SendCommand<DEBUG_ResetClaimBonusTimerCmd>,
         "[DEBUG] DEBUG_Reset_Collect_Bonus_Timer"},
        {"DEBUG_admonetization_rewarded_video_timer_reset", "Video is ready",
         &SendCommand<DEBUG_AdMonetizationRewardedVideoTimerResetCmd>,
         "[DEBUG] DEBUG_AdMonetization_Rewarded_Video_Timer_Reset"},
        {"DEBUG_UnlockGoldPass", "Golden pass", &UnlockGoldPass},
        {"DEBUG_AddPassPoint", "Pass points", &AddPassPoints},
        {"DEBUG_ResetMileStone", "Season from the start",
         [](DebugTools& tools) { ForgetTask(ResetMileStones(RefTo(&tools))); }},
    };
    return cActions;
}

} // namespace Brackwen::Client
