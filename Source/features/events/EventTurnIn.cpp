// Turning in the collection of a level: the stickers fly to the marker, the marker moves to the next level, and the
// player receives the reward. In a bonus round, prize boxes open first, and then the other rewards fly to the HUD
// automatically.
#include "features/events/EventPageDataProvider.h"
#include "features/rewards/PrizeBoxOpening.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/loot/PrizeBoxes.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/effects/LootVomitProvider.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using Sim::Proto::ProtoPrizeBox;

static constexpr int32_t PRE_CLAIM_FX_DELAY = 300, POST_CLAIM_FX_DELAY = 500; // milliseconds
static constexpr double cMarkerSeconds = 1.5, cLongestFlight = 5;
static constexpr float cFlyingScale = 0.7f;

namespace {

// Counts the rewards that are flying. Rewards without a destination never land, so the wait for them has a time limit.
class Flights {
public:
    void Start(LootVomitModel& from, const Ref<LootVomitData>& flight) {
        if (!LootVomitModel::ValidateData(flight)) return;
        ++*_flying;
        flight->OnEffectFinished.Add([flying = _flying](LootVomitEffectBase&) { --*flying; });
        from.Set(flight);
    }
    Task<> WaitUntilLanded(Ref<IClock> clock, Ref<BoolModel> isRunning) const {
        const TimeSpan end = clock->Elapsed() + TimeSpan::FromSeconds(cLongestFlight);
        while (*_flying > 0 && isRunning->Value() && clock->Elapsed() < end) co_await Yield();
    }

private:
    const std::shared_ptr<int32_t> _flying = std::make_shared<int32_t>(0);
};

const GeneratedLoot* Find(const std::vector<GeneratedLoot>& loot, int32_t protoId) {
    const auto found = std::ranges::find(loot, protoId, [](const GeneratedLoot& each) { return each.Proto.ProtoID(); });
    return found == loot.end() ? nullptr : &*found;
}

PrizeBoxes BoxesIn(const std::vector<GeneratedLoot>& loot) {
    PrizeBoxes boxes;
    for (const GeneratedLoot& each : loot)
        if (const auto box = each.ProtoAs<ProtoPrizeBox>()) boxes[box] += std::max(each.WholeAmount(), 1);
    return boxes;
}

} // namespace

void EventPageDataProvider::OnCollectionTurnedIn(const Loot& loot) {
    if (!_event || !EventStickers->ProtoStickerCollection) return;
    ForgetTask(Services().Sequencer->EnsureMetaSequenced([self = RefTo(this), loot] { return self->TurnIn(loot); }));
}

// At this point, the event has already advanced to the next level, but the page still shows the previous one. If the
// player closes the page during the animation, the rewards are shown immediately, before any other popup opens.
Task<> EventPageDataProvider::TurnIn(Loot loot) {
    const MetaServices services = Services();
    const Ref<Object> heldPopups = HoldPopups(*services.Actions);
    TurnInSequenceRunning->Set(_isOpen);
    EventStickers->IsReadyToCollect->Set(false);
    EventStickers->IsTurnInRunningBonusRound = IsBonusRoundEvent();
    const auto next = _event->CurrentStickerCollection();
    const bool isAtEnd = next && next->Repeatable;
    const float done = EventProgress->Current->AsFloat();
    const auto level = static_cast<int32_t>(done) + 1;
    if (!isAtEnd) _track.Center({level});
    const auto turnedIn = EventStickers->ProtoStickerCollection; // null if the page was refreshed after the last level
    if (turnedIn && turnedIn->IsBonusRound()) co_return co_await TurnInBonusRound(std::move(loot));

    co_await FlyStickers();
    co_await MoveMarker(done);
    if (_isOpen) co_await services.Sequencer->ScaledDelay(PRE_CLAIM_FX_DELAY);
    if (const auto node = _track.NodeOf(level)) node->Claiming->Set(true);
    if (_isOpen) co_await services.Sequencer->ScaledDelay(POST_CLAIM_FX_DELAY);
    ShowProgressImage();
    ShowRewards(services, loot, UILayerId::LocalPopupLayer6);
    ClearPendingBoxes(services, loot);
    if (isAtEnd) UpdateEventProgress(false);
    if (loot.empty()) OnSimpleRewardsClosed();
}

Task<> EventPageDataProvider::FlyStickers() {
    if (_track.Groups().empty()) co_return; // there is no marker for the stickers to fly to
    const MetaServices services = Services();
    Flights flights;
    for (const Ref<ModelBase>& each : *EventStickers->Stickers) {
        const auto sticker = each.Cast<StickerModel>();
        const auto flight = LootVomitProvider::GenerateGenericLootVomitData(
            "progress_marker", sticker->IconInProgress->ResourceIDModel->Value(), sticker->Required(),
            LootVomitType::Curve, cFlyingScale, cFlyingScale);
        flight->OnReachDestination.Add([audio = services.Audio] { audio->PostEvent("Play_ui_doober_chips"); });
        flights.Start(*sticker->ExcessLootVomit, flight);
    }
    co_await flights.WaitUntilLanded(services.Clock, TurnInSequenceRunning);
}

Task<> EventPageDataProvider::MoveMarker(float from) {
    const MetaServices services = Services();
    services.Audio->PostEvent("Play_ui_event_winter_2021_turn_in");
    const TimeSpan start = services.Clock->Elapsed();
    for (double progress = 0; progress < 1 && _isOpen; co_await Yield()) {
        progress = std::min((services.Clock->Elapsed() - start).TotalSeconds() / cMarkerSeconds, 1.0);
        const float position = from + static_cast<float>(Core::Math::Ease::Quadratic::Out(progress));
        EventProgress->Current->SetUntyped(position);
        ProgressMarkerPlacementPercent->Set(_track.MarkerPositionAt(position));
    }
}

// The player already owns the rewards, even if the page is closed before they reach the HUD.
Task<> EventPageDataProvider::TurnInBonusRound(Loot loot) {
    const MetaServices services = Services();
    if (const PrizeBoxes boxes = BoxesIn(loot); !boxes.IsEmpty()) {
        _isOpeningBox = true;
        co_await OpenPrizeBoxes(services, boxes, -1, "");
        _isOpeningBox = false;
        ClearPendingBoxes(services, loot);
    }
    if (EventStickers->IsTurnInRunningBonusRound) co_await FlyBonusLoot(std::move(loot));
    UpdateEventProgress(false);
    OnSimpleRewardsClosed();
    SetBonusRoundStickerProgress();
    Trigger("meta_game_force_reload_hud_events");
    EventStickers->IsTurnInRunningBonusRound = false;
}

Task<> EventPageDataProvider::FlyBonusLoot(Loot loot) {
    const MetaServices services = Services();
    Flights flights;
    for (const auto& items : {BonusRoundLootItems, BonusRoundPiggyLootItem})
        for (const Ref<ModelBase>& each : *items) {
            const auto item = each.Cast<PotentialLootItemData>();
            const GeneratedLoot* won = Find(loot, item->ProtoID);
            if (!won || won->ProtoAs<ProtoPrizeBox>()) continue;
            const auto flight = FlightToHUD(*won, services.Actions);
            flight->ScaleMinMax = {cFlyingScale, cFlyingScale};
            flights.Start(*item->LootVomitModel, flight);
        }
    co_await flights.WaitUntilLanded(services.Clock, TurnInSequenceRunning);
}

} // namespace Brackwen::Client
