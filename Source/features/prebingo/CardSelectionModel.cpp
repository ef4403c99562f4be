#include "features/prebingo/CardSelectionModel.h"

#include "content/compiler/InterpolatedLocString.h"
#include "core/logging/QzLogger.h"
#include "features/prebingo/CasinoDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "game/adventures/AdventureContexts.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/LootEvents.h"
#include "game/loot/LootPreview.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/powerups/PowerupMultipliers.h"
#include "game/rewards/PlayerStanding.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/RoomContexts.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(CardSelectionOptionModel, NamedModelCollection, Id, FTUETargetId, NumCards, Icon, Cost, CanAfford,
               Unlocked, LockedDescription, LockedTint, StarsRequired, LockedByStars, PassPointAmount, PassPointIcon,
               ShowPassPointBadge)
QZ_SCREEN_DATA(CardSelectionModel, NamedModelCollection, CardSelectionOptions)

static constexpr const char* cUnlockedColor = "FFFFFF";
static constexpr const char* cLockedColor = "989898";

CardSelectionOptionModel::CardSelectionOptionModel(int32_t index, const Ref<CardAmountOption>& option,
                                                   const Ref<Sim::Proto::ProtoZidorRoom>& room,
                                                   const Ref<Sim::Adventures::AdventurePoint>& casino,
                                                   const BetLevel& betLevel, const CardSelectionServices& services)
    : Id(index), FTUETargetId("card_option_" + std::to_string(index)), NumCards(option->Amount), Icon(option->Icon),
      StarsRequired(option->StarsRequired), _option(option), _room(room),
      _costContext(New<ZidorCostContext>(option->Amount, betLevel, services.Player)),
      _unlockContext(New<AdventurePointCardContext>(casino, option)), _services(services) {
    Cost = New<CostModel<IZidorCostContext>>(room->CostToPlay, _costContext, services.ProtoResolver);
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
    ShowPassPoints();
}

// Returns whether the table always produces the same rewards.
static bool IsDeterministic(const AnyProtoRandomTable& table) {
    using enum Sim::RandomTables::RollStrategies;
    return table.RollStrategy == SelectAll || (table.RollStrategy == Weighted && table.Entries.size() == 1);
}

static int32_t PassPointsOf(const ProtoPowerup& powerup, int32_t passPointId, const Ref<PowerupContext>& context) {
    if (!powerup.BuiltInLoot || !IsDeterministic(*powerup.BuiltInLoot)) return 0;
    for (const Sim::PotentialLoot& loot : Sim::PreviewLoot(*powerup.BuiltInLoot, context))
        if (loot.ProtoID == passPointId) return loot.LowerRange;
    return 0;
}

// Returns the season pass points that a player earns by daubing an entire card in the room.
static int32_t PassPointsOnCard(const Ref<MetaSimulation>& player, const Ref<Sim::Proto::ProtoZidorRoom>& room,
                                const Ref<ProtoZidorBetLevel>& betLevel) {
    const Sim::Meta::ZidorPassMetaData& season = *player->ZidorPass();
    const auto* event = season.Activated() ? player->EventScheduler()->Events().Find(season.EventId()) : nullptr;
    const auto proto = event ? (*event)->Proto() : nullptr;
    if (!proto) return 0;
    const auto context = New<PowerupContext>(nullptr, betLevel);
    context->UnlockedZidorPass = season.UnlockedFeature();
    const auto multipliers = Sim::Meta::GetPowerupMultipliers(player, room, *betLevel);
    int32_t points = 0;
    for (const auto& preplaced : proto->PreplacedPowerups) {
        if (!std::ranges::count(preplaced->Rooms, ProtoRef<Sim::Proto::ProtoZidorRoom>(room)) ||
            !IsDeterministic(*preplaced->Powerups))
            continue;
        for (const Ref<PowerupEntry>& entry : preplaced->Powerups->Preview(context)) {
            const int32_t* multiplier = multipliers.Find(entry->Powerup);
            const int32_t amount = entry->Amount ? entry->Amount->Evaluate(context) : 0;
            points += amount * (multiplier ? *multiplier : 1) *
                      PassPointsOf(*entry->Powerup.Proto(), season.ActivePass()->PassPointResource.ProtoID(), context);
        }
    }
    return points;
}

void CardSelectionOptionModel::ShowPassPoints() {
    const auto pass = _services.Player->ZidorPass()->ActivePass();
    const auto resource = pass ? pass->PassPointResource.Proto() : nullptr;
    int32_t points = 0;
    try {
        points = PassPointsOnCard(_services.Player, _room, _costContext->BetLevel());
    } catch (const Exception& failure) { // expressions in the content may need a round, but none has started yet
        QzLogger::LogWarning("CardSelectionModel", "The season's points aren't known before the round: {0}",
                             failure.Message());
    }
    PassPointAmount->Set(points * NumCards->Value());
    PassPointIcon->Set(resource ? resource->Icon + "-cardselect" : "");
    ShowPassPointBadge->Set(points > 0);
}

bool CardSelectionOptionModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    const auto panels = _services.Panels.Lock();
    if (actionName == "show_tap_tip" && panels && !LockedDescription->Value().empty()) {
        const auto tip = New<GenericTapTipIntent>();
        tip->Title = TextOf(
            _services.ProtoResolver->GetByID<InterpolatedLocString>(HardCodedProtoIDs::Strings::LockedFeatureTitle)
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
    const auto refreshOn = [&]<class... TEvents>(std::type_identity<TEvents>...) {
        (_subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                     {this,
                                      [](CardSelectionModel& self, const TEvents&) {
                                          self.ForEach(
                                              [](CardSelectionOptionModel& option) { option.RefreshModelData(); });
                                      }}),
         ...);
    };
    // ZidorPassManager's events would come too early: it publishes them while the season is still changing.
    refreshOn(std::type_identity<LootGrantedEvent>(), std::type_identity<ZidorPassActivateEvent>(),
              std::type_identity<ZidorPassDeactivateEvent>());
}

void CardSelectionModel::SetBetLevel(const CardSelectionOptionModel::BetLevel& betLevel) {
    ForEach([&](CardSelectionOptionModel& option) { option.SetBetLevel(betLevel); });
}

void CardSelectionModel::OnRemove() {
    NamedModelCollection::OnRemove();
    _subscriber.UnsubscribeAll();
}

} // namespace Brackwen::Client
