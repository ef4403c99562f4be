#include "game/clubbingo/ClubZidorCommands.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/clubbingo/ClubZidorOperation.h"
#include "game/clubbingo/ProtoClubZidor.h"
#include "game/clubs/ClubsQuest.h"
#include "game/clubs/Guild.h"
#include "game/commands/Refuse.h"
#include "game/loot/LootPreview.h"
#include "game/loot/Reward.h"
#include "game/player/Player.h"
#include "game/player/PortraitItems.h"
#include "game/resources/ResourceInventory.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "game/zidor/cards/CardDealing.h"

#include <algorithm>

namespace Brackwen::Sim::Meta::Commands {

namespace IDs = HardCodedProtoIDs;
using State = ZidorCardCellState;

QZ_RECORD(NewClubZidorBallAllocatedEvent, Balls)
QZ_RECORD(ClubZidorGenerateZidorCardEvent, Cards)
QZ_RECORD(ClubZidorNotifyBlackOutEvent, Loot)

static Ref<ProtoClubZidor> Rules(const MetaSimulation& sim) {
    return sim.ProtoResolver()->GetByID<ProtoClubZidor>(IDs::ClubZidor);
}

static GeneratedLoot ResourceLoot(const MetaSimulation& sim, int32_t resourceID, int32_t amount) {
    return {.Type = LootType::Resource,
            .Proto = sim.ProtoResolver()->GetByID<Proto::ProtoResource>(resourceID),
            .Amount = FixedPointNumber(amount)};
}

static Array<ClubZidorBall> DrawBalls(MetaSimulation& sim, int32_t count) {
    const int32_t highest = Rules(sim)->ZidorCard->MaxValue();
    Array<ClubZidorBall> balls(static_cast<size_t>(count));
    for (ClubZidorBall& ball : balls) ball = {sim.Random()->Range(1, highest), sim.Player()->QzID()};
    return balls;
}

static void AssignBalls(MetaSimulation& sim, int64_t member, Array<ClubZidorBall> balls, int32_t maxBalls = INT32_MAX) {
    const auto assign = New<ClubZidorUpdateSharedDataOpCmd>(member);
    assign->AssignedBalls = std::move(balls);
    assign->MostBalls = maxBalls;
    PublishGlobal(sim.EventDispatcher(), RequestSharedValueOp{assign});
}

static void RequestBallCalls(MetaSimulation& sim, int64_t member, int32_t amount) {
    const auto call = New<ClubZidorUpdateSharedDataOpCmd>(member);
    call->AmountOfBallsToCall = amount;
    PublishGlobal(sim.EventDispatcher(), RequestSharedValueOp{call});
}

QZ_COMMAND(ClubZidorAwardNewBallCmd, "meta_sim_commands.award_new_club_zidor_ball", NumBallsToAllocate,
           GenerateResources)
void ClubZidorAwardNewBallCmd::Apply(MetaSimulation& sim) const {
    int32_t count = std::clamp(NumBallsToAllocate, 0, Rules(sim)->MaxPreAllocatedBalls);
    if (GenerateResources) ClaimLoot(sim, {ResourceLoot(sim, IDs::Resources::ClubZidorBall, count)});
    const int32_t owned = sim.Resources()->At(IDs::Resources::ClubZidorBall)->Current();
    count = std::min(count, owned);
    const Array<ClubZidorBall> balls = DrawBalls(sim, count);
    AssignBalls(sim, sim.Player()->QzID(), balls, owned);
    PublishGlobal(sim.EventDispatcher(), NewClubZidorBallAllocatedEvent{balls});
}

void ClubZidorCallBallContext::Describe(DescriptionOf<ClubZidorCallBallContext>& type) {
    type.Base<MetaCommandContext>();
    type.Field("AmountOfBallsToCall", &ClubZidorCallBallContext::AmountOfBallsToCall);
    type.Field("BallsCalled", &ClubZidorCallBallContext::BallsCalled);
}

QZ_COMMAND(ClubZidorCallBallCmd, "meta_sim_commands.call_club_zidor_ball", BallsCalled)
Ref<ClubZidorCallBallContext> ClubZidorCallBallCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                  const SharedViews&) const {
    auto context = New<Context>(sim, *this);
    context->BallsCalled = BallsCalled;
    context->AmountOfBallsToCall = static_cast<int32_t>(BallsCalled.size());
    return context;
}
void ClubZidorCallBallCmd::Apply(Context& context) const {
    MetaSimulation& sim = *context.Sim();
    for (const ClubZidorBall& ball : BallsCalled)
        PublishGlobal(sim.EventDispatcher(),
                      ClubsQuest{.BallCalled = ball, .Interaction = ClubsQuest::InteractionType::BallCall});
    RequestBallCalls(sim, sim.Player()->QzID(), context.AmountOfBallsToCall);
    std::vector<Guild::BallHelp>& paid = sim.Guild()->PaidBallHelp;
    for (Guild::BallHelp& help : paid) help.Ball -= context.AmountOfBallsToCall;
    std::erase_if(paid, [](const Guild::BallHelp& help) { return help.Ball < 0; });
}

// Deals 25 cards, but only uses the first one. The number must not change, because the player's subsequent random
// numbers depend on it.
QZ_COMMAND(ClubZidorGenerateNewCardCmd, "meta_sim_commands.generate_club_zidor_card")
void ClubZidorGenerateNewCardCmd::Apply(MetaSimulation& sim) const {
    if (!sim.Guild()->PlayerIsMember()) return;
    const auto rules = Rules(sim);
    const auto dealt =
        Vintrel::Sim::ZidorSim::GenerateZidorCards(*sim.Random(), rules->ZidorCard, rules->ZidorPatterns, 25);
    const auto card = New<ClubZidorCard>(*dealt[0]);
    card->ClubZidorCells[ClubZidorCard::cCentre].RaiseStateTo(State::daubed);

    const auto update = New<ClubZidorUpdateSharedDataOpCmd>(sim.Player()->QzID());
    update->UpdatedCard = card;
    if (const auto portrait =
            sim.ProtoResolver()->GetOrDefaultByID<ProtoPortraitOption>(sim.Player()->Portrait().PortraitKey))
        update->PortraitID = portrait->Image;
    PublishGlobal(sim.EventDispatcher(), RequestSharedValueOp{update});
    PublishGlobal(sim.EventDispatcher(), ClubZidorGenerateZidorCardEvent{{card}});
}

QZ_COMMAND(ClubZidorUpdateSharedDocCmd, "meta_sim_commands.club_zidor_sync_doc", PortraitId, BadgeID, FrameID,
           Blackouts, ClubmateBallsResolved, QzidToDelete, DaubLocalBallCalls, IsReset, SessionTime)
// These strings are sent to all members, so they must be names of the game's own images, not URLs.
bool ClubZidorUpdateSharedDocCmd::CheckAdditionalPreconditions(MetaSimulation&,
                                                               IFailedPreconditionHandler& failed) const {
    const auto isName = [](const std::string& text) { return text.size() <= 200 && text.find("://") == text.npos; };
    return (isName(PortraitId) && isName(BadgeID) && isName(FrameID)) ||
           Refuse(failed, "That isn't the name of a picture");
}
void ClubZidorUpdateSharedDocCmd::Apply(MetaSimulation& sim) const {
    if (!sim.Guild()->PlayerIsMember()) return;
    const int64_t player = sim.Player()->QzID();
    const auto update = New<ClubZidorUpdateSharedDataOpCmd>(player);
    update->PortraitID = PortraitId;
    update->BadgeID = BadgeID;
    update->FrameID = FrameID;
    update->ClubmateBallsResolved = ClubmateBallsResolved;
    if (QzidToDelete == player) update->QzidToDelete = player;
    update->DaubLocalBallCalls = DaubLocalBallCalls;
    update->IsReset = IsReset;
    update->SessionTime = SessionTime;
    PublishGlobal(sim.EventDispatcher(), RequestSharedValueOp{update});
}

void ClubZidorContext::Describe(DescriptionOf<ClubZidorContext>& type) {
    type.Base<MetaCommandContext>();
    type.Field("ClubZidorSharedView", &ClubZidorContext::ClubZidorSharedView);
}
ClubZidorMember* ClubZidorContext::FindMember(int64_t qzid) const {
    return ClubZidorSharedView ? ClubZidorSharedView->ClubMemberData.Find(qzid) : nullptr;
}

FetchRequests ClubZidorGameCommand::MakeFetchRequests(const Ref<Simulation>&) const {
    return {New<SharedKeyFetchRequest>(MetaSharedKeys::ClubZidor)};
}
Ref<ClubZidorContext> ClubZidorGameCommand::CreateContext(const Ref<MetaSimulation>& sim,
                                                          const SharedViews& fetched) const {
    auto context = New<Context>(sim, *this);
    if (const Ref<Object>* view = fetched.Find(&MetaSharedKeys::ClubZidor))
        context->ClubZidorSharedView = view->As<Meta::ClubZidorSharedView>();
    return context;
}

QZ_COMMAND(ClubZidorFetchSharedDataCmd, "meta_sim_commands.fetch_shared_club_zidor_data")
void ClubZidorFetchSharedDataCmd::Apply(Context& context) const {
    const Ref<MetaSimulation> sim = context.Sim();
    if (sim->Guild()->PlayerIsMember())
        PublishGlobal(sim->EventDispatcher(), ClubZidorFetchedSharedDocumentEvent{context.ClubZidorSharedView});
}

static void SetSourceFields(MetaSimulation& sim, std::string detail, bool push) {
    sim.Publish(
        SetSourceSinkFieldsEvent{.Cat01 = "club_zidor", .Cat02 = std::move(detail), .Name = "normal", .Push = push});
}

QZ_COMMAND(ClubZidorGrantResourceLootCmd, "meta_sim_commands.grant_club_zidor_loot", AffectedPlayerId,
           BallsCalledSinceLastFlush)
bool ClubZidorGrantResourceLootCmd::CheckAdditionalPreconditions(Context& context,
                                                                 IFailedPreconditionHandler& failed) const {
    const std::string reason = ReasonToRefuse(context);
    return reason.empty() || Refuse(failed, reason);
}
static bool HasNumber(const ClubZidorMember* member, int32_t number) {
    return member && member->ZidorCard &&
           std::ranges::count(member->ZidorCard->ClubZidorCells, number, &ClubZidorCell::CellValue) > 0;
}
std::string ClubZidorGrantResourceLootCmd::ReasonToRefuse(const Context& context) const {
    const MetaSimulation& sim = *context.Sim();
    const int64_t player = sim.Player()->QzID();
    const ClubZidorMember* const own = context.FindMember(player);
    if (!own) return "The player has no card";
    if (AffectedPlayerId == player) return "Players can't help themselves";
    const int32_t ball = BallsCalledSinceLastFlush;
    if (ball < 0 || ball >= sim.Resources()->At(IDs::Resources::ClubZidorBall)->Current())
        return Format("The player has no ball {0}", ball);
    if (std::ranges::count(sim.Guild()->PaidBallHelp, Guild::BallHelp{ball, AffectedPlayerId}))
        return Format("Ball {0} has helped {1} already", ball, AffectedPlayerId);
    // All rewards for an uncalled ball must be for the same number in the same club. Otherwise, a player could take the
    // ball from club to club, or replace it with another one, and be rewarded each time without ever calling it.
    const auto index = static_cast<size_t>(ball);
    const int32_t number = index < own->AvailableBalls.size() ? own->AvailableBalls[index].Value : 0;
    for (const Guild::BallHelp& help : sim.Guild()->PaidBallHelp)
        if (help.Ball == ball && !HasNumber(context.FindMember(help.MemberId), number))
            return Format("Ball {0} has helped others with another number", ball);
    return {};
}
void ClubZidorGrantResourceLootCmd::PreExecute(Context& context) const { SetSourceFields(*context.Sim(), "", true); }
// Does nothing if the member's card doesn't need the number, or if the player has already been rewarded for this help.
static void RewardHelp(MetaSimulation& sim, const Guild::BallHelp& help, int32_t number,
                       const ClubZidorMember& helped) {
    std::vector<Guild::BallHelp>& paid = sim.Guild()->PaidBallHelp;
    const auto isHelped = [&](const ClubZidorCell& cell) {
        return cell.CellValue == number && cell.CellState == State::uncalled;
    };
    if (!helped.ZidorCard || std::ranges::none_of(helped.ZidorCard->ClubZidorCells, isHelped) ||
        std::ranges::count(paid, help))
        return;
    const bool isLast = helped.ZidorCard->DoesBallCallBlackOutForClubZidor(number);
    SetSourceFields(sim, isLast ? "given_last_space" : "given_used_ball", false);
    const auto rules = Rules(sim);
    paid.push_back(help);
    GrantLoot(sim,
              {ResourceLoot(sim, IDs::Resources::Diamonds,
                            isLast ? rules->BlackoutRewardAmount : rules->CellDaubRewardAmount)},
              {.Celebration = false});
}
void ClubZidorGrantResourceLootCmd::Apply(Context& context) const {
    MetaSimulation& sim = *context.Sim();
    const int64_t player = sim.Player()->QzID();
    const auto& balls = context.FindMember(player)->AvailableBalls;
    const auto index = static_cast<size_t>(BallsCalledSinceLastFlush);
    const auto isMeant = [&](int64_t id) {
        return AffectedPlayerId == 0 ? id != player && sim.Guild()->HasMember(id) : id == AffectedPlayerId;
    };
    if (index < balls.size())
        for (const auto& [id, member] : context.ClubZidorSharedView->ClubMemberData)
            if (isMeant(id)) RewardHelp(sim, {BallsCalledSinceLastFlush, id}, balls[index].Value, member);
    sim.Publish(PopSourceSinkFieldsEvent());
}

QZ_COMMAND(ClubZidorGrantWeeklyRewardsCmd, "meta_sim_commands.grant_club_zidor_weekly_rewards")
void ClubZidorGrantWeeklyRewardsCmd::PreExecute(Context& context) const {
    SetSourceFields(*context.Sim(), "black_out", true);
}
static void ClearCard(MetaSimulation& sim, const ClubZidorMember& member) {
    const auto card = New<ClubZidorCard>();
    const Array<ClubZidorCell>& full = member.ZidorCard->ClubZidorCells; // has another length if it is damaged
    for (size_t index = 0; index < std::min(full.size(), card->ClubZidorCells.size()); ++index)
        card->ClubZidorCells[index].CellValue = full[index].CellValue;
    card->ClubZidorCells[ClubZidorCard::cCentre].RaiseStateTo(State::daubed);
    const auto update = New<ClubZidorUpdateSharedDataOpCmd>(member.Qzid);
    update->UpdatedCard = card;
    update->Blackouts = member.Blackouts + 1;
    PublishGlobal(sim.EventDispatcher(), RequestSharedValueOp{update});
}
std::vector<GeneratedLoot> FullCardPrize(const Ref<MetaSimulation>& sim, const ClubZidorMember* member) {
    std::vector<GeneratedLoot> prize;
    if (!member || !member->HasFullCard()) return prize;
    for (const auto& tier : Rules(*sim)->RewardsAfter(member->Blackouts).TierRewards)
        for (const PotentialLoot& entry : PreviewLoot(*tier->LootTable, New<ClubRewardLootContext>(sim)))
            prize.push_back(ResourceLoot(*sim, entry.ProtoID, entry.UpperRange));
    return prize;
}
void ClubZidorGrantWeeklyRewardsCmd::Apply(Context& context) const {
    const Ref<MetaSimulation> sim = context.Sim();
    const ClubZidorMember* member = context.FindMember(sim->Player()->QzID());
    if (member && member->HasFullCard()) {
        std::vector<GeneratedLoot> granted = FullCardPrize(sim, member);
        ClaimLoot(*sim, granted);
        ClearCard(*sim, *member);
        PublishGlobal(sim->EventDispatcher(), ClubZidorNotifyBlackOutEvent{std::move(granted)});
        sim->Publish(ClubsQuest{.Interaction = ClubsQuest::InteractionType::Blackout});
    }
    sim->Publish(PopSourceSinkFieldsEvent());
}

// Gives testers balls and the same amount of the ball resource, without a limit.
static void GiveBalls(MetaSimulation& sim, const Array<ClubZidorBall>& balls) {
    ClaimLoot(sim, {ResourceLoot(sim, IDs::Resources::ClubZidorBall, static_cast<int32_t>(balls.size()))});
    AssignBalls(sim, sim.Player()->QzID(), balls);
}

QZ_COMMAND(DEBUG_GiveClubZidorBallCmd, "meta_sim_commands.DEBUG_give_club_zidor_ball")
void DEBUG_GiveClubZidorBallCmd::Apply(MetaSimulation& sim) const {
    if (sim.Guild()->PlayerIsMember()) GiveBalls(sim, DrawBalls(sim, 1));
}

QZ_COMMAND(DEBUG_GiveTenClubZidorBallsCmd, "meta_sim_commands.DEBUG_give_ten_club_zidor_balls")
void DEBUG_GiveTenClubZidorBallsCmd::Apply(MetaSimulation& sim) const {
    if (sim.Guild()->PlayerIsMember()) GiveBalls(sim, DrawBalls(sim, 10));
}

static Array<ClubZidorBall> BallsFor(const ClubZidorCard& card, int64_t caller, bool uncalledOnly) {
    std::vector<ClubZidorBall> balls;
    for (const ClubZidorCell& cell : card.ClubZidorCells)
        if (!uncalledOnly || cell.CellState == State::uncalled) balls.push_back({cell.CellValue, caller});
    return {balls.begin(), balls.end()};
}

QZ_COMMAND(DEBUG_GiveClubZidorBallsForBlackoutCmd, "meta_sim_commands.DEBUG_give_club_zidor_balls_for_blackout", Card)
void DEBUG_GiveClubZidorBallsForBlackoutCmd::Apply(MetaSimulation& sim) const {
    if (sim.Guild()->PlayerIsMember() && Card) GiveBalls(sim, BallsFor(*Card, sim.Player()->QzID(), false));
}

QZ_COMMAND(DEBUG_ClubZidorClubmateCallBallsCmd, "meta_sim_commands.DEBUG_club_zidor_clubmate_call_balls")
void DEBUG_ClubZidorClubmateCallBallsCmd::Apply(Context& context) const {
    MetaSimulation& sim = *context.Sim();
    if (!sim.Guild()->PlayerIsMember()) return;
    const int64_t player = sim.Player()->QzID();
    const auto& members = sim.Guild()->Members();
    const auto clubmate = std::ranges::find_if(members, [&](const auto& each) { return each.first != player; });
    const ClubZidorMember* own = context.FindMember(player);
    const ClubZidorMember* caller = clubmate == members.end() ? nullptr : context.FindMember(clubmate->first);
    if (!own || !own->ZidorCard || !caller) throw InvalidOperationException("At least two members have to play");
    const Array<ClubZidorBall> balls = BallsFor(*own->ZidorCard, caller->Qzid, true);
    AssignBalls(sim, caller->Qzid, balls);
    RequestBallCalls(sim, caller->Qzid, static_cast<int32_t>(caller->AvailableBalls.size() + balls.size()));
}

} // namespace Brackwen::Sim::Meta::Commands
