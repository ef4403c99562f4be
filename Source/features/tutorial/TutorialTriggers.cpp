#include "features/tutorial/TutorialTriggers.h"

#include "features/lobby/MetaGameState.h"
#include "features/minigames/MinigameDialogs.h"
#include "features/prebingo/PrebingoEvents.h"
#include "features/room/RoomEvents.h"
#include "features/tutorial/TutorialEvents.h"
#include "game/adventures/AdventureEvents.h"
#include "game/adventures/AdventurePoint.h"
#include "game/loot/LootEvents.h"
#include "game/zidor/round/RoundEvents.h"
#include "game/zidor/round/ZidorSim.h"
#include "screens/ui/panels/PanelBase.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

namespace Rounds = Vintrel::Sim::ZidorSim;

template<class E> static void Nothing(FTUEContext&, const E&, Container&) {}

template<class E> static void Panel(FTUEContext& context, const E& event, Container&) {
    context.PanelName = event.Panel->GetStringId();
}

static void PanelHidden(FTUEContext& context, const UIPanelHiddenEvent& event, Container& services) {
    Panel(context, event, services);
    const auto lobby = services.Resolve<NavState>()->ActiveNavState()->GetStateFromHierarchy<MetaGameState>();
    if (lobby) context.UIState = TextOf(lobby->CurrentSubstate());
    const auto* top = services.Resolve<UIManager>()->StackPanelManager->TopLevelPanel();
    context.TopLevelUI = top ? top->GetStringId() : "";
}

static void StateChange(FTUEContext& context, const NavStateTransitionEvent& event, Container&) {
    context.PreviousUIState = event.PreviousTransition;
    context.NewUIState = event.Transition;
}

template<class E> static void Adventure(FTUEContext& context, const E& event, Container&) {
    context.Adventure = event.Adventure;
}
template<class E> static void AdventurePoint(FTUEContext& context, const E& event, Container&) {
    context.AdventurePoint = event.Point;
}
static void Loot(FTUEContext& context, const LootGrantedEvent& event, Container&) {
    context.Loot.assign(event.Loot.begin(), event.Loot.end());
}
static void Named(FTUEContext& context, const FTUENamedEvent& event, Container&) { context.NamedEvent = event.Name; }

static void Prebingo(FTUEContext& context, const PreZidorDialogShown& event, Container&) {
    context.AdventurePoint = event.AdventurePoint;
    context.Proto = event.ProtoZidorRoom;
}

// For events during a round: sets the context's adventure point to the casino where the player last played.
static void AtLastPoint(FTUEContext& context) {
    if (const auto player = context.Sim()) context.AdventurePoint = player->LastAdventurePointPlayed();
}

static void Ball(FTUEContext& context, const BallCalledEvent& event, Container&) {
    AtLastPoint(context);
    context.CalledBall = event.Number;
}

static void BallFound(FTUEContext& context, const CalledBallFoundOnSpaceEvent& event, Container&) {
    AtLastPoint(context);
    context.CalledBall = event.BallNumber;
    const auto space = context.ZidorSim
                           ? context.ZidorSim->GetZidorCard(event.CardIndex)->GetSpaceByNumber(event.BallNumber)
                           : nullptr;
    context.CardSpace = ZidorCardSpace{.CardIndex = event.CardIndex,
                                       .Value = event.BallNumber,
                                       .IsOffScreen = event.IsOffScreen,
                                       .Powerup = space ? space->Powerup() : nullptr};
}

static void Daub(FTUEContext& context, const Rounds::DaubedSpaceEvent& event, Container&) {
    AtLastPoint(context);
    context.Powerup = event.Powerup.Proto();
    context.CardSpace = ZidorCardSpace{.CardIndex = event.CardIndex, .Value = event.Number, .Powerup = context.Powerup};
}

static void PowerupReady(FTUEContext& context, const PowerupReadyEvent& event, Container&) {
    AtLastPoint(context);
    context.Powerup = event.Powerup;
}
static void PowerupActivated(FTUEContext& context, const Rounds::PowerupActivatedEvent& event, Container&) {
    AtLastPoint(context);
    context.Powerup = event.PowerupUsed;
    context.PowerupIndex = event.Index;
    context.TotalPowerupCards = event.TotalPowerups;
}

// Finds the first undaubed space with a called number on the two cards of the new page.
static void SwappedCards(FTUEContext& context, const SwappedCardsEvent& event, Container&) {
    constexpr int32_t cCardsPerPage = 2;
    AtLastPoint(context);
    const auto& round = context.ZidorSim;
    const int32_t first = event.CardPage * cCardsPerPage;
    for (int32_t card = first; round && card < std::min(first + cCardsPerPage, round->ZidorCardCount()); ++card)
        for (const auto& space : round->GetZidorCard(card)->Spaces()) {
            if (space->IsDaubed() || space->FreeSpace()) continue;
            if (!round->RoomSim()->WasBallCalled(round->Now(), space->Value())) continue;
            context.FirstAvailableSpace =
                ZidorCardSpace{.CardIndex = card, .Value = space->Value(), .Powerup = space->Powerup()};
            return;
        }
}

template<class E, void (*Fill)(FTUEContext&, const E&, Container&)> static TutorialTrigger On(std::string_view name) {
    return {name, [](WeakRef<Container> services, TutorialTrigger::Fire fire) -> Core::EventHandler {
                return [services, fire = std::move(fire)](const E& event) {
                    fire([&](FTUEContext& context) { Fill(context, event, *services.Lock()); });
                };
            }};
}
template<class E> static TutorialTrigger On(std::string_view name) { return On<E, &Nothing<E>>(name); }

const TutorialTrigger* TutorialTrigger::Find(std::string_view name) {
    using namespace Sim::Adventures;
    static const TutorialTrigger cTriggers[] = {
        On<NavStateTransitionEvent, &StateChange>("on_ui_state_change"),
        On<UIPanelPreShowEvent, &Panel<UIPanelPreShowEvent>>("on_panel_preshow"),
        On<UIPanelShownEvent, &Panel<UIPanelShownEvent>>("on_panel_shown"),
        On<UIPanelHiddenEvent, &PanelHidden>("on_panel_hidden"),
        On<AdventureUnlockedEvent, &Adventure<AdventureUnlockedEvent>>("on_adventure_unlocked"),
        On<Client::AdventureActivatedEvent>("on_adventure_activated"),
        On<AdventureCompletedEvent, &Adventure<AdventureCompletedEvent>>("on_adventure_completed"),
        On<AdventurePointUnlockedEvent, &AdventurePoint<AdventurePointUnlockedEvent>>("on_adventure_point_unlocked"),
        On<AdventurePointCompletedEvent, &AdventurePoint<AdventurePointCompletedEvent>>("on_adventure_point_completed"),
        On<LootGrantedEvent, &Loot>("on_loot_granted"),
        On<GachaPresentationCompletedEvent>("on_gacha_presentation_completed"),
        On<FTUENamedEvent, &Named>("on_ftue_named_event"),
        On<PreZidorDialogShown, &Prebingo>("on_prebingo_shown"),
        On<CameraReadyEvent>("on_camera_ready"),
        On<ClubZidorShownEvent>("on_club_zidor_shown"),
        On<TermsOfServiceDisplayedEvent>("on_terms_of_service_displayed"),
        On<TermsOfServiceAcceptedEvent>("on_terms_of_service_accepted"),
        On<EnteredSlotsSelectFromSlotsEvent>("on_enter_slots_select_from_slots"),
        On<BallCalledEvent, &Ball>("on_zidor_ball_called"),
        On<CalledBallFoundOnSpaceEvent, &BallFound>("on_called_ball_found_on_space"),
        On<Rounds::LocalPlayerCalledZidorEvent>("on_local_player_called_zidor"),
        On<Rounds::DaubedSpaceEvent, &Daub>("on_daubed_space"),
        On<PowerupReadyEvent, &PowerupReady>("on_powerup_ready"),
        On<Rounds::PowerupActivatedEvent, &PowerupActivated>("on_powerup_card_activated"),
        On<SwappedCardsEvent, &SwappedCards>("on_swapped_cards"),
    };
    const auto* found = std::ranges::find(cTriggers, name, &TutorialTrigger::Name);
    return found == std::end(cTriggers) ? nullptr : found;
}

} // namespace Brackwen::Client
