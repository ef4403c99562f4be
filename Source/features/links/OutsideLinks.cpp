#include "features/links/OutsideLinks.h"

#include "core/localization/Translated.h"
#include "features/links/ChipLinks.h"
#include "features/links/GamePlaces.h"
#include "features/popups/PopupManagerDataProvider.h"
#include "game/EventDomains.h"
#include "game/offers/ProtoTacticalOffer.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/player/Player.h"
#include "screens/IGameRestart.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/panels/PanelServices.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

void OutsideLinks::Initialize() {
    _actions.On(_services.Lock()->Resolve<UIActionRegistry>(), "post_login", this, &OutsideLinks::OnLobbyEntered);
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                [this](const TriggerOfferAlreadyClaimedEvent& event) {
                                    if (event.Offer && !event.Offer->CouponRedemption.empty())
                                        ForgetTask(ReopenGift(_services.Lock(), event.Offer.Proto()));
                                });
}

// Reopens the coupon's gift, or tells the player that it has already been redeemed. During the tutorial, the gift isn't
// reopened, because it appears automatically later.
Task<> OutsideLinks::ReopenGift(Ref<Container> services, Ref<ProtoTacticalOffer> coupon) {
    co_await WaitForRoundEnd(services);
    const MetaServices game(*services);
    const Ref<TacticalOffer> gift = game.Player->TacticalOfferManager()->GetTacticalOffer(coupon);
    if (!gift || !gift->HasShopStockRemaining())
        co_return co_await RefuseCoupon(
            services,
            Translated("Coupon code '{0}' has already been redeemed on this account", coupon->CouponRedemption));
    const auto tutorial = services->TryResolve<ITutorialState>();
    if (!tutorial || !tutorial->IsBusy()) game.Actions->TriggerAction("offer_show_popup", OfferPopupParam{gift});
}

void OutsideLinks::Shutdown(bool) {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
}

void OutsideLinks::OnLobbyEntered() {
    const Ref<Container> services = _services.Lock();
    const auto player = services->Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
    services->Resolve<TeakSDKManager>()->IdentifyUser(std::to_string(player->Player()->QzID()));
    _isSignedIn = true;
}

void OutsideLinks::Update(float) {
    const Ref<Container> services = _services.Lock();
    if (!_isSignedIn || !services->Has<LaunchLink>()) return;
    const auto client = services->TryResolve<IGameRestart>();
    if (client && client->MightRestart()) return; // a restart would close what the link opens
    const std::string url = std::exchange(services->Resolve<LaunchLink>()->Url, "");
    if (!url.empty()) services->Resolve<DeepLinks>()->OnDeepLinkActivated(url);
}

} // namespace Brackwen::Client
