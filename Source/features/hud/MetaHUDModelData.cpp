#include "features/hud/MetaHUDModelData.h"

#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/loyalty/ProtoVIP.h"
#include "game/offers/GiftOfTheDay.h"
#include "game/player/Player.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/FreePortal.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;
using Sim::ClientEventDomains::Presentation;

QZ_SCREEN_DATA(MetaHUDModelData, HUDCounters, titleModel, showSettingsModel, showBackButtonModel, showBackArrowButton,
               showBackButtonText, showBackButtonHighlight, metaHUDVisible, navigationHUDVisible, roundelsVisible,
               showPlayerXp, showDiamonds, showGoldenTickets, enableStoreButton, enableRewardsPreviewButton,
               profileIsUnlocked, playerNameIsSet, playerName, playerPortrait, pipBadges, badgesPipIsVisible,
               VIPTierIcon, timerModel, resourceModels, showCollectHighlight, showBuyPip, showMetaCharacterInventoryPip)

MetaHUDModelData::MetaHUDModelData(const Ref<Container>& services, const MetaHudIntent& intent)
    : HUDCounters(MetaServices(*services)), titleModel(intent.Title), showSettingsModel(intent.ShowCog),
      showBackButtonModel(intent.ShowBack), _misc(_services.Content<ProtoMiscellaneous>(Misc)),
      _ui(services->Resolve<UIManager>()), _wishes(services->Resolve<HudWishes>()), _hasBackButton(intent.ShowBack) {
    metaHUDVisible->Set(ShowsMetaHUD());
    ShowProfile();
    if (const auto vip = _services.Resolver->GetOrDefaultByID<ProtoVIP>(Belwick))
        if (!vip->BelwickTiers.empty()) VIPTierIcon->Set(vip->BelwickTiers.front()->Image);
    timerModel = New<TimerModel>(
        _services.Time,
        TimerModel::Window{_services.Time->CoordinatedNow(), _services.Player->FreePortal()->GrantTime().ToDateTime()},
        _services.Text(Strings::Free));
    ActivateResourceSet(New<InventoryBasedHUDResourceSet>(services, intent.ResourceProtoIds));
}

// If the condition can't be evaluated, the HUD is shown.
bool MetaHUDModelData::ShowsMetaHUD() const {
    return !_misc->ShowMetaHUD || _misc->ShowMetaHUD->EvaluateOrDefault(New<MetaSimContext>(_services.Player), true);
}

void MetaHUDModelData::ShowProfile() {
    const Sim::Meta::Player& player = *_services.Player->Player();
    profileIsUnlocked->Set(_misc->IsMet(_misc->PlayerProfileUnlockedExp, _services.Player));
    playerNameIsSet->Set(player.IsNameSet());
    playerName->Set(player.Name());
    playerPortrait->Set(player, *_services.Resolver);
}

void MetaHUDModelData::SubscribeToEvents() {
    _subscriber.SubscribeGlobal(Presentation(),
                                {this, [](MetaHUDModelData& self, const PlayerNamedEvent&) { self.ShowProfile(); }});
    _subscriber.SubscribeGlobal(
        Presentation(), {this, [](MetaHUDModelData& self, const PlayerPortraitChangedEvent&) { self.ShowProfile(); }});
    _subscriber.SubscribeGlobal(Presentation(), {this, [](MetaHUDModelData& self, const PlayerLevelUpEvent&) {
                                                     self.ShowProfile();
                                                     self._services.Actions->TriggerAction("update_pips");
                                                 }});
    _subscriber.SubscribeGlobal(Presentation(), {this, &MetaHUDModelData::AddCollected});
    _subscriber.SubscribeGlobal(_services.Player->EventDispatcher(), {this, &MetaHUDModelData::ShowVIPTier});
    _subscriber.SubscribeGlobal(
        _services.Player->EventDispatcher(),
        {this, [](MetaHUDModelData& self, const Sim::RefundCostEvent&) { self.ShowOwnedAmounts(); }});
    // When a live event ends, the player also receives the rewards for complete collections that weren't turned in.
    _subscriber.SubscribeGlobal(Presentation(), {this, [](MetaHUDModelData& self, const ScheduledEventEndedEvent&) {
                                                     self.ShowOwnedAmounts();
                                                 }});

    ListenForCounters();
    ListenToVisibility();
    ListenToTapTips();
    const Ref<UIActionRegistry>& actions = _services.Actions;
    _actions.On(actions, "activate_hud_resources", this,
                [](MetaHUDModelData& self, const InventoryBasedHUDResourceSet& set) {
                    self.ActivateResourceSet(RefTo(const_cast<InventoryBasedHUDResourceSet*>(&set)));
                });
    _actions.On(actions, "deactivate_hud_resources", this,
                [](MetaHUDModelData& self, const InventoryBasedHUDResourceSet& set) {
                    self.DeactivateResourceSet(RefTo(const_cast<InventoryBasedHUDResourceSet*>(&set)));
                });
    _actions.On(actions, "update_pips", this, &MetaHUDModelData::UpdatePips);
    _actions.On(actions, "show_store_category", this, &MetaHUDModelData::ShowStoreCategory);
    _actions.On(actions, "exit_store_view", this, [](MetaHUDModelData& self) { self.ShowStoreCategory(""); });
}

void MetaHUDModelData::UnsubscribeToEvents() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
}

void MetaHUDModelData::Update() {
    HUDCounters::Update();
    const auto back = _wishes->Find(&HudWish::Back, _hasBackButton ? HudBackButton::Plain : HudBackButton::None);
    showBackButtonModel->Set(back != HudBackButton::None);
    showBackArrowButton->Set(back == HudBackButton::Arrow);
    enableStoreButton->Set(_wishes->Find(&HudWish::Buttons, true));
    enableRewardsPreviewButton->Set(enableStoreButton->Value() && _wishes->Find(&HudWish::NextLevel, true));
    const bool isInLobby = _wishes->Find(&HudWish::Lobby, true);
    showPlayerXp->Set(isInLobby);
    roundelsVisible->Set(isInLobby && _hasRoundels);
    navigationHUDVisible->Set(isInLobby && _hasNavigation);
    showBuyPip->Set(!Sim::Meta::FindGiftTab(_services.Player).empty());
}

void MetaHUDModelData::ListenToVisibility() {
    using Self = MetaHUDModelData;
    const auto on = [this](const char* action, void (*handler)(Self&)) {
        _actions.On(_services.Actions, action, this, handler);
    };
    on("show_metahud", [](Self& self) { self.metaHUDVisible->Set(true); });
    on("hide_metahud", [](Self& self) { self.metaHUDVisible->Set(false); });
    on("enter_zidor_room", [](Self& self) { self.metaHUDVisible->Set(false); });
    on("show_navigationhud", [](Self& self) { self._hasNavigation = true; });
    on("hide_navigationhud", [](Self& self) { self._hasNavigation = false; });
    on("presentation_sequence_running", [](Self& self) {
        self.metaHUDVisible->Set(false);
        self._hasNavigation = false;
    });
    on("presentation_sequence_complete", [](Self& self) {
        self.metaHUDVisible->Set(self.ShowsMetaHUD());
        self._hasRoundels = self.metaHUDVisible->Value();
        self._hasNavigation = !self._hasBackButton; // the sequence may have ended in a casino
    });
    _actions.On(_services.Actions, "set_metahud_visible", this, [](Self& self, const ActionParams& isVisible) {
        if (isVisible.empty() || !isVisible[0].Is<bool>()) return;
        self.metaHUDVisible->Set(isVisible[0].As<bool>());
        self._hasRoundels = isVisible.size() < 2 || !isVisible[1].Is<bool>() || isVisible[1].As<bool>();
    });

    // In a casino, the back button leads to the city.
    const auto enterCasino = [](Self& self) {
        self._hasNavigation = false;
        self._hasBackButton = true;
    };
    on("zoom_in_casino_instant", enterCasino);
    on("drevask_strip_camera_zoom_in_initiated", enterCasino);
    on("drevask_strip_camera_zoom_out_initiated", [](Self& self) {
        self._services.Actions->TryTriggerAction("update_mailbox");
        self._hasNavigation = true;
        self._hasBackButton = false;
        self._services.Audio->PostEvent(self._misc->StopPreZidorAmbience);
    });
    on("drevask_strip_force_camera_zoom_out", [](Self& self) { self._hasNavigation = true; });

    on("Back", [](Self& self) {
        self.showBackButtonHighlight->Set(false);
        self._ui.Lock()->GoBack();
    });
    for (const char* action : {"play_minigame", "minigame_select_closed"})
        on(action, [](Self& self) { self.showBackButtonHighlight->Set(false); });
    on("highlight_back_button", [](Self& self) { // restarts the highlight if it is already on
        self.showBackButtonHighlight->Set(false);
        self.showBackButtonHighlight->Set(true);
    });
    _actions.On(_services.Actions, "toggle_back_button_text", this,
                [](Self& self, bool isShown) { self.showBackButtonText->Set(isShown); });
}

void MetaHUDModelData::ListenToTapTips() {
    using Self = MetaHUDModelData;
    const auto onBoost = [&](const char* action, int32_t powerup) {
        _actions.On(_services.Actions, action, this, [=](Self& self) {
            if (const auto boost = self._services.Resolver->GetOrDefaultByID<ProtoGlobalPowerup>(powerup))
                self.ShowTapTip(action, TextOf(boost->Name), TextOf(boost->Description));
        });
    };
    onBoost("event_boost_01", GlobalPowerups::EventBoost);
    onBoost("pass_point_boost_01", GlobalPowerups::PassPointBoost);
    _actions.On(_services.Actions, "show_gold_ticket_taptip", this, [](Self& self) {
        if (const auto tickets = self._services.Player->Resources()->Find(Resources::GoldTickets))
            self.ShowTapTip("gold_ticket_taptip", TextOf(tickets->Proto()->FriendlyName),
                            TextOf(tickets->Proto()->FriendlyDescription));
    });
    _actions.On(_services.Actions, "show_voucher_taptip", this, [](Self& self) {
        self.ShowTapTip("voucher_taptip", self._services.Text(Strings::VoucherHUDTapTipTitle),
                        self._services.Text(Strings::VoucherHUDTapTipMessage));
    });
}

void MetaHUDModelData::ShowTapTip(const char* id, const std::string& title, const std::string& message) {
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = title;
    tip->Message = message;
    _services.Panels().ActivateTapTip(id, tip);
}

void MetaHUDModelData::ShowVIPTier(const FetchedCorvathPlayerStateEvent& fetched) {
    const auto status = fetched.View ? fetched.View->CurrentStatusView : nullptr;
    const auto vip = _services.Resolver->GetOrDefaultByID<ProtoVIP>(Belwick);
    if (!status || !vip || status->Tier < 1 || status->Tier > static_cast<int32_t>(vip->BelwickTiers.size())) return;
    VIPTierIcon->Set(vip->BelwickTiers[static_cast<size_t>(status->Tier - 1)]->Image);
}

void MetaHUDModelData::UpdatePips() {
    pipBadges->Set(_services.Player->PortraitItems()->UnseenPortraitItems(Sim::Meta::ePortraitOptionType::Badge));
    badgesPipIsVisible->Set(pipBadges->Value() >= 1 && profileIsUnlocked->Value());
}

void MetaHUDModelData::ShowStoreCategory(const std::string& category) {
    showGoldenTickets->Set(category == "prizes");
    showDiamonds->Set(category != "prizes");
}

void MetaHUDModelData::ActivateResourceSet(const ResourceSet& set) {
    if (set == ActiveResourceSet()) return;
    DeactivateActiveResourceSet();
    std::erase(_resourceSetStack, set);
    _resourceSetStack.push_back(set);
    resourceModels->AddRange(set->Models);
    set->ResourceSetChanged.Add(WeakDelegate(this, &MetaHUDModelData::UpdateActiveResourceSet));
    set->OnDisplayedOnHUD();
}

void MetaHUDModelData::DeactivateActiveResourceSet() {
    resourceModels->ClearWithoutDisposing(); // the models belong to the resource set
    if (const ResourceSet active = ActiveResourceSet()) {
        active->ResourceSetChanged.RemoveAllOf(RefTo(this));
        active->OnHiddenFromHUD();
    }
}

void MetaHUDModelData::UpdateActiveResourceSet() {
    resourceModels->Clear();
    resourceModels->AddRange(ActiveResourceSet()->Models);
}

void MetaHUDModelData::DeactivateResourceSet(const ResourceSet& set) {
    if (set == ActiveResourceSet()) {
        if (_resourceSetStack.size() > 1)
            ActivateResourceSet(ResourceSet(_resourceSetStack[_resourceSetStack.size() - 2]));
        else
            DeactivateActiveResourceSet();
    }
    std::erase(_resourceSetStack, set);
}

} // namespace Brackwen::Client
