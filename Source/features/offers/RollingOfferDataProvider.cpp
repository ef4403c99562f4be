#include "features/offers/RollingOfferDataProvider.h"

#include "core/logging/QzLogger.h"
#include "features/ModelParam.h"
#include "features/offers/ThankYouPurchase.h"
#include "features/rewards/GenericLootPreview.h"
#include "features/rewards/PrizeBoxOpening.h"
#include "features/rewards/RewardFlights.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/loot/PrizeBoxes.h"
#include "game/store/Shop.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "runtime/tasks/Delay.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;
using DeferredClient::ForgetTask;
using Sim::Proto::ProtoPrizeBox;

static constexpr const char *cLogChannel = "RollingOfferDataProvider", *cStepLocked = "rolling_offer_item_locked",
                            *cSendProgress = "rolling_offer_send_user_attribute";

void RollingOfferDataProvider::Describe(DescriptionOf<RollingOfferDataProvider>& type) {
    using Self = RollingOfferDataProvider;
    type.Base<TacticalOfferDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ScrollToItem, InteractiveEnabled, ScrollingEnabled, IsClick)
}

void RollingOfferDataProvider::Initialize(const Ref<IIntent>& intent) {
    _progress = _container.Lock()->TryResolve<RollingOfferManager>();
    TacticalOfferDataProvider::Initialize(intent);
    ScrollingEnabled->Set(Proto()->RollingOfferScrollingEnabled);
    if (!std::exchange(_intent->IsImpressionReported, true))
        ReportAction(TelemetryType::ImpressionTacticalOfferPopup, "rolling_offer", _intent->PopupFromScreen);
    if (Offer().PopupShownCount < 1 && Proto()->RollingOfferFirstTimeAnimation) {
        ReportStep(0);
        ForgetTask(ScrollThroughSteps());
    } else {
        ForgetTask(ScrollToCurrentItem(0));
    }
}

void RollingOfferDataProvider::OnAdd() {
    TacticalOfferDataProvider::OnAdd();
    ForgetTask(DeliverPaidItems());
}

// Delivers a step that the player has paid for, either in this session or in an earlier one that ended before the
// delivery.
Task<> RollingOfferDataProvider::DeliverPaidItems() {
    Item step;
    ShopReceipt receipt;
    {
        const ProcessingScope processing(_tacticalOfferData->IsProcessingPurchase);
        if (Store().Money) co_await Store().Money->ContinueOutstandingPurchases();
        if (Progress() < Steps()) step = _tacticalOfferData->ShopItems->At<StoreCategoryShopItemModel>(Progress());
        const auto isPaid = [&](const Ref<ShopItem>& item) { return step && item->UniqueID() == step->Id(); };
        if (std::ranges::any_of(FindPaidItems(Store()), isPaid))
            receipt = co_await DeliverPaidItem(Store(), {.Item = step->Item(), .IsRollingOffer = true});
    }
    co_await WaitForRoundEnd(Store(), RefTo(this));
    if (receipt.Result == ShopResult::Bought)
        co_await Reveal(step, receipt);
    else
        OnNotBought();
}

// Shows all steps in the order of the content, because the player's progress is an index into this order. If the
// multipliers of earlier steps are unknown (for example, after an offline restart), the current multipliers are stored
// for them.
void RollingOfferDataProvider::FillItems() {
    if (!_progress || !_progress->GetRollingOfferAttribute(Offer().OfferId))
        Store().Actions->TryTriggerAction(cSendProgress, _intent->TacticalOffer);
    std::vector<Ref<ShopItem>> items;
    for (const auto& proto : Proto()->ShopItems()) items.push_back(New<ShopItem>(Store().Shop(), proto.Proto()));
    for (int32_t i = 0; i < std::min(Progress(), static_cast<int32_t>(items.size())); ++i)
        items[static_cast<size_t>(i)]->SetOverrideResourceMultiplierTable(StoredMultipliers(i));
    ShowItems(items);
    for (int32_t i = 0; i < Steps(); ++i) {
        const auto item = _tacticalOfferData->ShopItems->At<StoreCategoryShopItemModel>(i);
        item->Index->Set(i);
        item->IsItemDisabled->Set(i < Progress());
        item->IsItemLocked->Set(i > Progress());
    }
}

const StoredEconEqMultiplierTable* RollingOfferDataProvider::StoredMultipliers(int32_t step) {
    if (!_progress) return nullptr;
    const std::string& offerId = Offer().OfferId;
    const auto* known = _progress->GetRollingOfferAttribute(offerId);
    if (!known) {
        QzLogger::LogError(cLogChannel, "Could not get attribute data for event:{0}", offerId);
        return nullptr;
    }
    if (step >= static_cast<int32_t>(known->RollingOfferEconEQModifier.size())) {
        QzLogger::LogError(cLogChannel, "Could not get Econ EQ multiplier table data for event:{0} at index:{1}",
                           offerId, step);
        return nullptr;
    }
    return &_multipliers.emplace_back(
        StoredEconEqMultiplierTable::Create(known->RollingOfferEconEQModifier[static_cast<size_t>(step)]));
}

// When the offer opens for the first time, the list scrolls from the last step to the current one to show all steps.
Task<> RollingOfferDataProvider::ScrollThroughSteps() {
    ScrollToItem->Set({.DataIndex = Steps() - 1, .UserSpace = true});
    co_await Delay(*Store().Clock, TimeSpan::FromSeconds(1));
    co_await ScrollToCurrentItem(static_cast<float>(Steps()) / 3);
}

// Keeps the previous step visible, and never scrolls past the last three steps.
Task<> RollingOfferDataProvider::ScrollToCurrentItem(float seconds) {
    KestruneData jump{.DataIndex = std::max(0, std::min(Progress() - 1, Steps() - 3)), .UserSpace = true};
    if (seconds > 0) {
        jump.TweenType = TweenType::easeOutQuart;
        jump.Duration = seconds;
    }
    ScrollToItem->Set(jump);
    InteractiveEnabled->Set(false);
    co_await Store().Sequencer->ScaledDelay(TimeSpan::FromSeconds(seconds));
    InteractiveEnabled->Set(true);
}

void RollingOfferDataProvider::OnPurchaseItem(const Item& item) {
    if (_isEventEnded) return QzLogger::LogDebug(cLogChannel, "Tried to purchase an expired event!");
    if (item->IsItemDisabled->Value()) return;
    const bool isLocked = item->IsItemLocked->Value();
    ReportClick(isLocked ? "clicked_on_locked" : item->IsFree->Value() ? "collect" : "buy");
    if (!isLocked && _isRevealingPaid) return;
    if (!isLocked && item->IsSoldHere->Value()) return TacticalOfferDataProvider::OnPurchaseItem(item);
    Store().Audio->PostEvent("Play_ui_cant_do");
    const auto tip = New<GenericTapTipAutoHideIntent>();
    tip->Message = Store().Text(isLocked ? Strings::RollingOfferToolTipDesc : Strings::NotSoldHere);
    tip->Size = {400, 150, 0};
    tip->LifeTime = 4;
    tip->ArrowDirection = GenericTapTipAutoHideIntent::Direction::Down;
    Store().Panels().ActivateTapTipAutoHide(cStepLocked + item->Index->AsString(), tip);
}

// The player can take the next step while the rewards of `item` are flying, unless `item` was bought with real money.
Task<> RollingOfferDataProvider::Reveal(Item item, ShopReceipt receipt) {
    const bool isForMoney = !item->Item()->IAPProductName().empty();
    if (isForMoney) _isRevealingPaid = true;
    ++_revealing;
    const int32_t next = Progress() + (_isEventEnded ? 1 : 0); // the progress stops counting when the offer ends
    UpdateHUDAfterPurchase(Store(), receipt.Loot);
    Store().Actions->TryTriggerAction(cSendProgress, _intent->TacticalOffer);
    if (Proto()) FillItems();
    ReportStep(next);
    co_await ThankIfPaid(item);
    co_await Store().Sequencer->ScaledDelay(100);
    const Task<> flown = FlyOut(item, receipt.Loot);
    co_await flown.End(); // if a prize box fails to open, the player can still take the next step
    if (isForMoney) _isRevealingPaid = false;
    --_revealing;
    ContinueOrClose();
    flown.ThrowUnlessSucceeded();
}

void RollingOfferDataProvider::OnNotBought() {
    if (_isEventEnded) ContinueOrClose();
}

Task<> RollingOfferDataProvider::ThankIfPaid(const Item& item) {
    const Ref<ProtoTacticalOffer> proto = Proto();
    if (item->IsFree->Value() || !proto || proto->PurchaseCompletePopupPrefab.empty()) return CompletedTask();
    return ShowThankYou(Store(), proto->PurchaseCompletePopupPrefab);
}

Task<> RollingOfferDataProvider::FlyOut(Item item, std::vector<GeneratedLoot> loot) {
    const StoreServices services = Store();
    const std::string source = item->Item()->Proto()->EconSource();
    PrizeBoxes boxes;
    int32_t flown = 0;
    for (const GeneratedLoot& each : loot) {
        if (const auto box = each.ProtoAs<ProtoPrizeBox>()) {
            boxes[box] += std::max(1, each.WholeAmount());
            continue;
        }
        const auto origin = flown < item->_shopItems->Count()
                                ? item->_shopItems->At<PotentialLootItemData>(flown)->LootVomitModel
                                : Own<LootVomitModel>();
        ++flown;
        const Ref<LootVomitData> flight = FlightToHUD(each, services.Actions);
        if (flight->TargetId.empty()) continue;
        flight->Type = each.Proto.ProtoID() == HardCodedProtoIDs::Resources::Chips ? LootVomitType::ChipsFountainMedium
                                                                                   : FlightTypeOf(each, flight->Type);
        if (each.Type != LootType::GlobalPowerup) services.Audio->PostEvent("Play_ui_loot_vomit_level_01");
        origin->Set(flight);
        co_await services.Sequencer->ScaledDelay(100);
    }
    if (!boxes.IsEmpty()) co_await OpenPrizeBoxes(services, boxes, -1, source);
    co_await services.Sequencer->ScaledDelay(500);
    // Otherwise, the rewards would fly again when the player scrolls back to the step.
    for (const Ref<ModelBase>& reward : *item->_shopItems)
        reward.Cast<PotentialLootItemData>()->LootVomitModel->Clear();
}

// Scrolls to the next step, or closes the offer if there is none. If the player is paying for a step, the offer only
// closes after the step has been delivered and its rewards have been shown.
void RollingOfferDataProvider::ContinueOrClose() {
    if (!OwningService()) return; // the player has closed this offer and may have opened another
    if (!_isEventEnded && Proto() && Progress() < Steps()) return ForgetTask(ScrollToCurrentItem(1));
    if (!_revealing && !_tacticalOfferData->IsProcessingPurchase->Value())
        Store().Actions->TryTriggerAction("offer_popup_close");
}

void RollingOfferDataProvider::OnPreview(const Item& item, const Ref<ProtoPrizeBox>& box) {
    ReportClick("view_prizebox");
    const auto* multipliers = item->IsItemDisabled->Value() ? StoredMultipliers(item->Index->Value()) : nullptr;
    ShowPreview(item, CreatePrizeBoxPreview(Store(), *box, item->Item()->Proto()->EconSource(), multipliers));
}

void RollingOfferDataProvider::OnClose(const Value& param) {
    const auto isByButton = ModelParam<BoolModel>(param);
    if (isByButton && isByButton->Value()) ReportClick("close");
}

void RollingOfferDataProvider::OnEnded() {
    TacticalOfferDataProvider::OnEnded();
    _isEventEnded = true;
    ContinueOrClose();
}

void RollingOfferDataProvider::ReportAction(TelemetryType type, const char* action, const std::string& screen,
                                            JsonObject fields) const {
    const auto proto = Proto();
    if (!proto) return;
    fields.Set("action", action);
    fields.Set("from_screen", screen);
    fields.Set("season_id", proto->SeasonId);
    fields.Set("skin_type", proto->SkinType);
    fields.Set("event_id", proto->SeasonId);
    BrackwenTelemetry::Emit(Store().Player->TelemetryReceiver(), type, std::move(fields));
}

void RollingOfferDataProvider::ReportClick(const char* action) const {
    ReportAction(TelemetryType::ClickInTacticalOfferPopup, action, "rolling_offer",
                 {{"trigger_id", _intent->PopupFromScreen},
                  {"season_progress", Steps() ? static_cast<double>(Progress()) / Steps() : 0.0}});
}

bool RollingOfferDataProvider::IsPurchasedThisSeason(int32_t step) const {
    for (int32_t i = 0; i < std::min(step, Steps()); ++i)
        if (!_tacticalOfferData->ShopItems->At<StoreCategoryShopItemModel>(i)->IsFree->Value()) return true;
    return false;
}

void RollingOfferDataProvider::ReportStep(int32_t step) const {
    const auto proto = Proto();
    if (!proto) return;
    const Item item = step < Steps() ? _tacticalOfferData->ShopItems->At<StoreCategoryShopItemModel>(step) : nullptr;
    const auto mark = item ? item->StringFields->TryGetValue("sale_mark") : nullptr;
    StoreTelemetry::ReportRollingOfferItem(
        *Store().Player, {.Segment = proto->SegmentedName,
                          .EventId = proto->SeasonId,
                          .CurrentIndex = item ? step + 1 : -1,
                          .MaxIndex = Steps(),
                          .CurrentIndexType = !item                   ? "null"
                                              : item->IsFree->Value() ? "free"
                                                                      : "paid",
                          .CurrentIndexSaleMark = !item  ? "null"
                                                  : mark ? mark->Value()
                                                         : "none",
                          .Progress = Steps() ? static_cast<double>(step) / Steps() : 0.0,
                          .SeasonsCompleted = _progress ? _progress->SeasonCompleted : std::nullopt,
                          .LastSeasonCompleted = _progress ? _progress->LastSeasonCompleted : std::nullopt,
                          .PurchasedCurrentSeason = IsPurchasedThisSeason(step)});
}

} // namespace Brackwen::Client
