#include "client/features/prebingo/CardSelectionModel.h"

#include "client/features/prebingo/CasinoDataProvider.h"
#include "content/compiler/InterpolatedLocString.h"
#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "game/adventures/AdventureContexts.h"
#include "game/loot/LootEvents.h"
#include "game/rewards/PlayerStanding.h"
#include "game/zidor/content/RoomContexts.h"

namespace Brackwen::Client {

MODELS(CardSelectionOptionModel, NamedModelCollection, Id, FTUETargetId, NumCards, Icon, Cost, CanAfford, Unlocked,
       LockedDescription, LockedTint, StarsRequired, LockedByStars, PassPointAmount, PassPointIcon, ShowPassPointBadge)
MODELS(CardSelectionModel, NamedModelCollection, CardSelectionOptions)

static constexpr const char* cUnlockedColor = "FFFFFF";
static constexpr const char* cLockedColor = "989898";

CardSelectionOptionModel::CardSelectionOptionModel(int32_t index, const Ref<Sim::Proto::CardAmountOption>& option,
                                                   const Ref<Sim::Proto::ProtoZidorRoom>& room,
                                                   const Ref<Sim::Adventures::AdventurePoint>& casino,
                                                   const BetLevel& betLevel, const CardSelectionServices& services)
    : Id(index), FTUETargetId("card_option_" + std::to_string(index)), NumCards(option->Amount), Icon(option->Icon),
      StarsRequired(option->StarsRequired), _option(option), _room(room),
      _costContext(New<Sim::Proto::ZidorCostContext>(option->Amount, betLevel, services.Player)),
      _unlockContext(New<Sim::Proto::AdventurePointCardContext>(casino, option)), _services(services) {
    Cost = New<CostModel<Sim::Proto::IZidorCostContext>>(room->CostToPlay, _costContext, services.ProtoResolver);
    if (option->UnlockRequirement)
        LockedDescription->Set(FirstVisibleMessage(option->UnlockRequirement->GenerateReport(_unlockContext)));
    RefreshModelData();
}

std::vector<SpendableAndAmount> CardSelectionOptionModel::Costs() const {
    return _room->CostToPlay->GetCosts(_costContext);
}

void CardSelectionOptionModel::SetBetLevel(const BetLevel& betLevel) {
    _costContext->SetBetLevel(betLevel);
    Cost->Update();
    RefreshModelData();
}

void CardSelectionOptionModel::RefreshModelData() {
    CanAfford->Set(CanSpend(Costs()));
    Unlocked->Set(!_option->UnlockRequirement || _option->UnlockRequirement->CheckRequirements(_unlockContext));
    LockedTint->Set(Unlocked->Value() ? cUnlockedColor : cLockedColor);
    LockedByStars->Set(TotalStarLevel(*_services.Player) < StarsRequired->Value());
}

bool CardSelectionOptionModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    const auto panels = _services.Panels.Lock();
    if (actionName == "show_tap_tip" && panels && !LockedDescription->Value().empty()) {
        const auto tip = New<GenericTapTipIntent>();
        tip->Title = TextOf(
            _services.ProtoResolver
                ->GetByID<Sim::Proto::InterpolatedLocString>(Sim::Proto::HardCodedProtoIDs::Strings::LockedFeatureTitle)
                ->Evaluate());
        tip->Message = LockedDescription->Value();
        panels->ActivateTapTip("Locked" + std::to_string(Id->Value()), tip);
    }
    return NamedModelCollection::TryDefaultActionHandling(actionName, params);
}

void CardSelectionModel::Init(const Ref<Sim::Proto::ProtoZidorRoom>& room,
                              const Ref<Sim::Adventures::AdventurePoint>& casino,
                              const CardSelectionOptionModel::BetLevel& betLevel,
                              const CardSelectionServices& services) {
    ArrayModel::Elements options;
    for (const auto& option : room->CardAmountsAvailable)
        options.push_back(New<CardSelectionOptionModel>(static_cast<int32_t>(options.size()), option, room, casino,
                                                        betLevel, services));
    CardSelectionOptions->Clear();
    CardSelectionOptions->AddRange(options);
    _subscriber.UnsubscribeAll();
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, [](CardSelectionModel& self, const Sim::Meta::LootGrantedEvent&) {
                                     self.ForEach([](CardSelectionOptionModel& option) { option.RefreshModelData(); });
                                 }});
}

void CardSelectionModel::SetBetLevel(const CardSelectionOptionModel::BetLevel& betLevel) {
    ForEach([&](CardSelectionOptionModel& option) { option.SetBetLevel(betLevel); });
}

void CardSelectionModel::OnRemove() {
    NamedModelCollection::OnRemove();
    _subscriber.UnsubscribeAll();
}

} // namespace Brackwen::Client
