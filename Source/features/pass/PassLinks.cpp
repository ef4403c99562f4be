#include "features/pass/PassLinks.h"

#include "features/MetaServices.h"
#include "features/pass/ZidorPassMainScreenProvider.h"
#include "features/store/InAppPurchases.h"
#include "game/liveevents/Popups.h"
#include "game/offers/TacticalOfferManager.h"

namespace Brackwen::Client {

static void OpenPass(Container& services) {
    const auto pass = services.Resolve<ZidorPassManager>()->Pass();
    const auto popup = pass ? pass->ActivePopup.Proto().As<ProtoPopup>() : nullptr;
    if (popup)
        services.Resolve<BrackwenStackPanelManager>()->ActivatePanel(
            popup->Panel, UILayerId::LocalPopupLayer4_5, {{&TypeOf<ZidorPassMainScreenProvider>(), nullptr}});
}

// Where no store is there to sell it, who asks for the golden pass is told so; an offer that comes by itself stays
// away.
static void OpenOffer(Container& services, const DeepLinks::Params& params) {
    const MetaServices game(services);
    const auto pass = services.Resolve<ZidorPassManager>()->Pass();
    const auto offer =
        pass ? game.Player->TacticalOfferManager()->GetTacticalOffer(pass->GoldenPassOffer.Proto()) : nullptr;
    if (!offer) return;
    const auto entry = std::ranges::find(params, "entry", &DeepLinks::Params::value_type::first);
    const OfferPopupParam shown{offer, entry == params.end() ? "" : entry->second};
    const bool isSold = services.Has<IInAppPurchases>() && game.Actions->TryTriggerAction("offer_show_popup", shown);
    if (isSold || shown.EntryType == "closed_battle_pass_main_screen") return;
    game.Panels().ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "The golden pass",
                                            "It is sold in the store, and that needs a connection.", true);
}

static void CelebratePurchase(Container& services) {
    services.Resolve<BrackwenStackPanelManager>()->ActivatePanel("SeasonPass/ThankYou", UILayerId::CelebrationLayer,
                                                                 {});
    services.Resolve<QzAudioManager>()->PostEvent("Play_ui_zidor_pass_show_thank_you_popup");
}

void AddPassLinks(DeepLinks& links, Container& services) {
    const auto with = [container = WeakTo(&services)](void (*open)(Container&, const DeepLinks::Params&)) {
        return [=](const DeepLinks::Params& params) {
            if (const auto there = container.Lock()) open(*there, params);
        };
    };
    links.Add("zidor_pass", with([](Container& there, const DeepLinks::Params&) { OpenPass(there); }));
    links.Add("offer_zidor_pass", with(&OpenOffer));
    services.Resolve<IUIActionRegistry>()->AddActionListener(
        "on_golden_pass_purchase_complete", [container = WeakTo(&services)](const std::string&, const Value&) {
            if (const auto there = container.Lock()) CelebratePurchase(*there);
        });
}

} // namespace Brackwen::Client
