#include "features/hud/MetaHUDModelData.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/loyalty/ProtoVIP.h"
#include "game/player/Player.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/FreePortal.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;
using Sim::ClientEventDomains::Presentation;

QZ_SCREEN_DATA(MetaHUDModelData, HUDCounters, titleModel, showSettingsModel, showBackButtonModel, showBackArrowButton,
               showBackButtonText, showBackButtonHighlight, metaHUDVisible, navigationHUDVisible, roundelsVisible,
               showPlayerXp, showDiamonds, showGoldenTickets, enableStoreButton, enableRewardsPreviewButton,
               profileIsInteractable, profileIsUnlocked, playerNameIsSet, playerName, playerPortrait, pipBadges,
               badgesPipIsVisible, VIPTierIcon, timerModel, resourceModels, showCollectHighlight, showBuyPip,
               showMetaCharacterInventoryPip)

MetaHUDModelData::MetaHUDModelData(const Ref<Container>& services, const MetaHudIntent& intent)
    : HUDCounters(MetaServices(*services)), titleModel(intent.Title), showSettingsModel(intent.ShowCog),
      showBackButtonModel(intent.ShowBack), _misc(_services.Content<ProtoMiscellaneous>(Misc)),
      _defaultBackButtonState(intent.ShowBack) {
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

bool MetaHUDModelData::ShowsMetaHUD() const {
    return !_misc->ShowMetaHUD || _misc->IsMet(_misc->ShowMetaHUD, _services.Player);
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
    _subscriber.SubscribeGlobal(_services.Player->EventDispatcher(), {this, &MetaHUDModelData::ShowVIPTier});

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
    _actions.On(actions, "add_back_button_state", this, &MetaHUDModelData::AddBackButtonState);
    _actions.On(actions, "remove_back_button_state", this, &MetaHUDModelData::RemoveBackButtonState);
    _actions.On(actions, "Back", this, &MetaHUDModelData::OnBack);
    _actions.On(actions, "update_pips", this, &MetaHUDModelData::UpdatePips);
    _actions.On(actions, "enter_store_view", this, &MetaHUDModelData::EnterStoreView);
    _actions.On(actions, "exit_store_view", this, &MetaHUDModelData::ExitStoreView);
    _actions.On(actions, "show_store_category", this, &MetaHUDModelData::ShowStoreCategory);
}

void MetaHUDModelData::UnsubscribeToEvents() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
}

void MetaHUDModelData::ListenToVisibility() {
    using Self = MetaHUDModelData;
    const auto on = [this](const char* action, void (*handler)(Self&)) {
        _actions.On(_services.Actions, action, this, handler);
    };
    on("show_metahud", [](Self& self) { self.metaHUDVisible->Set(true); });
    on("hide_metahud", [](Self& self) { self.metaHUDVisible->Set(false); });
    on("enter_zidor_room", [](Self& self) { self.metaHUDVisible->Set(false); });
    on("show_navigationhud", [](Self& self) { self.navigationHUDVisible->Set(true); });
    on("hide_navigationhud", [](Self& self) { self.navigationHUDVisible->Set(false); });
    on("presentation_sequence_running", [](Self& self) {
        self.metaHUDVisible->Set(false);
        self.navigationHUDVisible->Set(false);
    });
    on("presentation_sequence_complete", [](Self& self) {
        self.metaHUDVisible->Set(self.ShowsMetaHUD());
        self.roundelsVisible->Set(self.metaHUDVisible->Value());
        self.navigationHUDVisible->Set(true);
    });
    _actions.On(_services.Actions, "set_metahud_visible", this, [](Self& self, const ActionParams& isVisible) {
        if (isVisible.empty() || !isVisible[0].Is<bool>()) return;
        self.metaHUDVisible->Set(isVisible[0].As<bool>());
        self.roundelsVisible->Set(isVisible.size() < 2 || !isVisible[1].Is<bool>() || isVisible[1].As<bool>());
    });

    // Minigames have the screen for themselves.
    const auto showLobby = [](Self& self, bool isShown) {
        self.navigationHUDVisible->Set(isShown);
        self.showPlayerXp->Set(isShown);
        self.roundelsVisible->Set(isShown);
    };
    _actions.On(_services.Actions, "minigame_scene_ready", this, [=](Self& self) { showLobby(self, false); });
    _actions.On(_services.Actions, "minigame_scene_closed", this, [=](Self& self) { showLobby(self, true); });

    // From a casino a button leads back to the city.
    const auto enterCasino = [](Self& self) {
        self.navigationHUDVisible->Set(false);
        self._defaultBackButtonState = true;
        self.ShowBackButton();
    };
    on("zoom_in_casino_instant", enterCasino);
    on("drevask_strip_camera_zoom_in_initiated", enterCasino);
    on("drevask_strip_camera_zoom_out_initiated", [](Self& self) {
        self._services.Actions->TryTriggerAction("update_mailbox");
        self.navigationHUDVisible->Set(true);
        self._defaultBackButtonState = false;
        self.ShowBackButton();
        self._services.Audio->PostEvent(self._misc->StopPreZidorAmbience);
    });
    on("drevask_strip_force_camera_zoom_out", [](Self& self) { self.navigationHUDVisible->Set(true); });

    on("play_minigame", [](Self& self) { self.showBackButtonHighlight->Set(false); });
    on("highlight_back_button", [](Self& self) { // anew, if it was there
        self.showBackButtonHighlight->Set(false);
        self.showBackButtonHighlight->Set(true);
    });
    _actions.On(_services.Actions, "toggle_back_button_text", this,
                [](Self& self, bool isShown) { self.showBackButtonText->Set(isShown); });
    _actions.On(_services.Actions, "set_pre_zidor_interactive", this, [](Self& self, bool isInteractive) {
        self.enableStoreButton->Set(isInteractive);
        self.profileIsInteractable->Set(isInteractive);
        self.enableRewardsPreviewButton->Set(isInteractive);
        if (isInteractive)
            self.ShowBackButton(); // if there is a way back, and nobody hides it
        else
            self.showBackButtonModel->Set(false);
    });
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

void MetaHUDModelData::AddBackButtonState(const BackButtonState& state) {
    std::erase_if(_backButtonStateList, [&](const BackButtonState& each) { return each.Owner == state.Owner; });
    _backButtonStateList.insert(_backButtonStateList.begin(), state);
    ShowBackButton();
}

void MetaHUDModelData::RemoveBackButtonState(const Ref<Object>& owner) {
    std::erase_if(_backButtonStateList, [&](const BackButtonState& each) { return each.Owner == owner; });
    ShowBackButton();
}

void MetaHUDModelData::ShowBackButton() {
    const BackButtonState state =
        _backButtonStateList.empty() ? BackButtonState{_defaultBackButtonState, {}, false} : _backButtonStateList[0];
    showBackButtonModel->Set(state.Visible);
    showBackArrowButton->Set(state.ArrowIcon);
}

void MetaHUDModelData::OnBack() {
    showBackButtonHighlight->Set(false);
    const Ref<IDataProvidingService> data = OwningService();
    const auto& handlers = data->GetActiveBackHandlers();
    if (handlers.IsEmpty()) return;
    const std::string newest = data->MostRecentAddedBackHandler();
    const WeakRef<IBackHandler>* handler = handlers.Find(newest);
    if (!handler) {
        QzLogger::LogWarning("MetaHUDDataProvider",
                             "MetaHud OnBack() called with a key: {0}, that was no longer in the activeBackHandlers "
                             "dictionary",
                             newest);
        for (const auto& [key, each] : handlers) handler = &each;
    }
    if (const Ref<IBackHandler> closes = handler->Lock()) closes->OnBackButtonPressed();
}

void MetaHUDModelData::EnterStoreView() {
    showDiamonds->Set(true);
    showPlayerXp->Set(false);
    roundelsVisible->Set(false);
    enableStoreButton->Set(false);
}

void MetaHUDModelData::ExitStoreView() {
    showDiamonds->Set(true);
    showGoldenTickets->Set(false);
    const bool isInMinigames = _services.Panels().IsPanelActive("MinigameSelectDialog");
    if (!isInMinigames) roundelsVisible->Set(true);
    showPlayerXp->Set(!isInMinigames);
    enableStoreButton->Set(true);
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
    resourceModels->ClearWithoutDisposing(); // they belong to their set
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
