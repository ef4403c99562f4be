#include "features/hud/HUDCounters.h"

#include "features/hud/PlayerLevels.h"
#include "features/rewards/GeneratedLootItemData.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/player/Player.h"
#include "game/rewards/DailyRewards.h"
#include "game/rewards/PlayerStanding.h"
#include "game/rewards/TimeBonus.h"
#include "game/segmentation/SegmentationManager.h"
#include "screens/ui/effects/LootVomitProvider.h"

namespace Brackwen::Client {

namespace Resources = HardCodedProtoIDs::Resources;

QZ_SCREEN_DATA(HUDCounters, NamedModelCollection, chips, diamonds, vouchers, goldTickets, playerLevel,
               playerLevelProgression, playerLevelProgressionFill, percentTillNextLevel, playerIsMaxLevel,
               xpBarAnimating, showLevelUpPopup, levelUpChipsLoot, levelUpLootVomit, showNextLevelAwards,
               nextLevelChipsLoot, nextLevelLoot, playerStarLevel, playerIsMaxStarLevel, currentStarLevelRewards,
               nextStarLevelRewards)

HUDCounters::HUDCounters(const MetaServices& services)
    : _services(services), _levels(services.Player->Player()->Proto()),
      _counters{
          {chips, Resources::Chips, "increment_HUD_chips", "HUD_chips_changed", "Play_ui_doober_chips"},
          {diamonds, Resources::Diamonds, "increment_HUD_diamonds", "HUD_diamonds_changed", "Play_ui_doober_gem"},
          {vouchers, Resources::Vouchers, "increment_HUD_vouchers", "HUD_vouchers_changed", "Play_ui_doober_voucher"},
          {goldTickets, Resources::GoldTickets, "increment_HUD_gold_tickets", "HUD_gold_tickets_changed",
           "Play_ui_doober_gold_tickets", false}} {
    for (Counter& counter : _counters) {
        counter.target = _services.AmountOf(counter.resource);
        counter.shown->Set(counter.target);
    }
    SetLevelData();
    SetStarLevelData();
}

void HUDCounters::ListenForCounters() {
    const Ref<UIActionRegistry>& actions = _services.Actions;
    for (size_t i = 0; i < _counters.size(); ++i)
        _actions.On(actions, _counters[i].increment, this,
                    [i](HUDCounters& self, const IncrementHUDParam& by) { self.Increment(self._counters[i], by); });
    _actions.On(actions, "HUD_chips_spin_grow", this, &HUDCounters::SpinChips);
    _actions.On(actions, "increment_HUD_xp", this, &HUDCounters::IncrementXP);
    _actions.On(actions, "update_hud_resources_instant", this, &HUDCounters::UpdateImmediately);
    _actions.On(actions, "levelup_celebration", this, &HUDCounters::CelebrateLevel);
    _actions.On(actions, "hide_levelup_popup", this, [](HUDCounters& self) {
        self.showLevelUpPopup->Set(false);
        self.AddLevelUpChips(); // the popup may have been closed before the chips arrived
        self._services.Commands->Dispatch(New<EvaluateSegmentationTreesCmd>()); // a new level may unlock offers
    });
    _actions.On(actions, "started_zidor_game", this, [](HUDCounters& self) { self.showLevelUpPopup->Set(false); });
    _actions.On(actions, "show_next_level_awards", this, &HUDCounters::ShowNextLevelAwards);
    _actions.On(actions, "hide_next_level_awards", this,
                [](HUDCounters& self) { self.showNextLevelAwards->Set(false); });
    _actions.On(actions, "HUD_update_stars", this, &HUDCounters::SetStarLevelData);
}

// Adds `AmountToAdd` to the counter's target instead of the shown value, so that rewards that arrive during the
// animation are all counted. The target never exceeds the amount that the player owns, so that no reward is counted
// twice.
void HUDCounters::Increment(Counter& counter, const IncrementHUDParam& by) {
    const int32_t owned = _services.AmountOf(counter.resource);
    const int32_t amount = by.AmountToAdd.value_or(0);
    counter.target = amount > 0       ? counter.target + std::min(amount, owned - counter.target)
                     : by.AmountToAdd ? counter.target + amount
                                      : owned;
    StartCounting(counter, by.TweenTime);
}

void HUDCounters::AddCollected(const LootProviderCollectedEvent& collected) {
    for (const GeneratedLoot& loot : collected.Loot)
        for (Counter& counter : _counters)
            if (loot.Type == LootType::Resource && loot.Proto.ProtoID() == counter.resource)
                Increment(counter, {.AmountToAdd = loot.WholeAmount()});
}

void HUDCounters::ShowOwnedAmounts() {
    for (Counter& counter : _counters) Increment(counter, {});
}

void HUDCounters::StartCounting(Counter& counter, float seconds) {
    counter.countUp.Stop();
    const int32_t shown = counter.shown->Value();
    if (counter.target == shown) return;
    _services.Actions->TryTriggerAction(counter.changed, counter.target - shown);
    if (seconds > 0 && counter.isAnimated)
        counter.countUp.Start(_services.Clock->Elapsed(), seconds, shown, counter.target);
    else
        counter.shown->Set(counter.target);
}

void HUDCounters::UpdateImmediately() {
    _xp.Stop();
    xpBarAnimating->Set(false);
    SetLevelData();
    _levelChips = 0;
    ShowOwnedAmounts();
}

// `flight` contains the duration in seconds and the LootVomitType of the flying chips.
void HUDCounters::SpinChips(const ActionParams& flight) const {
    if (flight.size() < 2 || !flight[1].Is<LootVomitType>()) return;
    const bool isLarge = flight[1].As<LootVomitType>() >= LootVomitType::ChipsFountainMedium;
    _services.Actions->TryTriggerAction(isLarge ? "HUD_chips_grow" : "HUD_chips_spin");
}

void HUDCounters::Update() {
    const TimeSpan now = _services.Clock->Elapsed();
    for (Counter& counter : _counters)
        if (counter.countUp.IsRunning()) {
            counter.shown->Set(counter.countUp.At(now));
            _services.Audio->PostEvent(counter.sound);
        }
    if (!_xp.IsRunning()) return;
    ShowXP(_xp.At(now), true);
    _services.Audio->PostEvent("Play_ui_doober_xp");
    xpBarAnimating->Set(_xp.IsRunning());
}

void HUDCounters::IncrementXP(const IncrementHUDParam& by) {
    const int32_t xp = _services.Player->Player()->XP();
    if (_lastUpdatedXP == xp) return;
    _xp.Stop();
    _services.Actions->TryTriggerAction("HUD_xp_changed", xp - _lastUpdatedXP);
    xpBarAnimating->Set(by.TweenTime > 0);
    if (by.TweenTime > 0)
        _xp.Start(_services.Clock->Elapsed(), by.TweenTime, _lastUpdatedXP, xp);
    else
        ShowXP(xp, false);
}

void HUDCounters::ShowXP(int32_t xp, bool reachesLevels) {
    _lastUpdatedXP = xp;
    const int32_t level = _levels->GetLevelFromXP(xp);
    if (reachesLevels && level > playerLevel->Value()) {
        for (int32_t reached = playerLevel->Value() + 1; reached <= level; ++reached)
            for (const Sim::PotentialLoot& loot : LootOfLevel(_services, reached))
                if (loot.ProtoID == Resources::Chips) _levelChips += loot.LowerRange;
        levelUpChipsLoot->Set(_levelChips);
        playerLevel->Set(level);
        showLevelUpPopup->Set(true);
        _services.Audio->PostEvent("Play_stinger_ui_level_up");
    }
    ShowProgress(xp);
}

void HUDCounters::ShowProgress(int32_t xp) {
    const LevelSpan level = LevelSpan::Of(*_levels, playerLevel->Value());
    playerIsMaxLevel->Set(level.length <= 0);
    int32_t percent = 100;
    if (level.length > 0) {
        playerLevelProgression->Max->SetUntyped(level.length);
        percent = static_cast<int32_t>(int64_t{xp - level.start} * 100 / level.length);
    }
    playerLevelProgression->Current->SetUntyped(percent);
    playerLevelProgressionFill->Set(static_cast<float>(percent) / 100);
}

void HUDCounters::SetLevelData() {
    playerLevel->Set(_services.Player->Player()->Level());
    _lastUpdatedXP = _services.Player->Player()->XP();
    ShowProgress(_lastUpdatedXP);
}

void HUDCounters::CelebrateLevel() {
    const auto flight =
        LootVomitProvider::GenerateLootVomitData({.Type = LootType::Resource,
                                                  .Proto = _services.Content<ProtoIdentifiable>(Resources::Chips),
                                                  .Amount = FixedPointNumber(10)});
    flight->OnFirstReachDestination.Add(WeakDelegate(this, &HUDCounters::AddLevelUpChips));
    levelUpLootVomit->Set(flight);
}

void HUDCounters::AddLevelUpChips() {
    if (const int32_t earned = std::exchange(_levelChips, 0))
        _services.Actions->TryTriggerAction("increment_HUD_chips", IncrementHUDParam{1.35f, earned});
}

void HUDCounters::ShowNextLevelAwards() {
    nextLevelLoot->Clear();
    for (const Sim::PotentialLoot& loot : LootOfLevel(_services, playerLevel->Value() + 1)) {
        nextLevelLoot->Add(AwardItemOf(loot, loot.LowerRange, _services));
        if (loot.ProtoID == Resources::Chips) nextLevelChipsLoot->Set(loot.LowerRange);
    }
    percentTillNextLevel->Set(100 - playerLevelProgression->Current->AsFloat());
    showNextLevelAwards->Set(true);
}

void HUDCounters::SetStarLevelData() {
    const auto [stars, maxStars] = _services.Player->AdventureManager()->GetStarLevelsAcrossAllAdventures();
    playerStarLevel->Set(stars);
    playerIsMaxStarLevel->Set(stars >= maxStars);
    const auto daily = _services.Player->DailyRewards()->Proto();
    const auto hourly = _services.Player->TimeBonus()->Proto();
    const auto show = [&](ArrayModel& rewards, int32_t extraStars) {
        const int32_t tapTip = 1 + 2 * extraStars;
        rewards.Add(
            StarBonus(daily->GetStarLevelBonusChips(_services.Player, extraStars), Translated("Daily"), tapTip));
        rewards.Add(StarBonus(Sim::Meta::AtOrLast(hourly->BonusChipsPerStarLevel, stars + extraStars),
                              Translated("Hourly"), tapTip + 1));
    };
    currentStarLevelRewards->Clear();
    nextStarLevelRewards->Clear();
    show(*currentStarLevelRewards, 0);
    if (stars < maxStars) show(*nextStarLevelRewards, 1);
}

Ref<ModelBase> HUDCounters::StarBonus(int32_t chips_, const std::string& when, int32_t tapTip) const {
    const auto proto = _services.Content<ProtoResource>(Resources::Chips);
    const GeneratedLootItemData::Details bonus{.Id = tapTip,
                                               .Name = Format(DeviceCulture(), "+{0:N0}", chips_),
                                               .Description = when,
                                               .Icon = proto->Icon,
                                               .TipTitle = TextOf(proto->FriendlyName),
                                               .TipMessage = TextOf(proto->FriendlyDescription)};
    return New<GeneratedLootItemData>(bonus, _services.Actions);
}

} // namespace Brackwen::Client
