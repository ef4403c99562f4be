#include "features/pass/PassLinks.h"

#include "core/logging/QzLogger.h"
#include "features/MetaServices.h"
#include "features/pass/ZidorPassMainScreenProvider.h"
#include "features/store/ShopPurchase.h"
#include "game/liveevents/Popups.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/store/Shop.h"
#include "game/telemetry/StoreTelemetry.h"

namespace Brackwen::Client {

using Screen = ZidorPassManager::PassScreenName;

static constexpr const char* cChannel = "DeepLinkManager";

static void OpenPass(Container& services) {
    const auto pass = services.Resolve<ZidorPassManager>()->Pass();
    const auto popup = pass ? pass->ActivePopup.Proto() : nullptr;
    if (!popup) throw InvalidOperationException("There is no season pass that could be opened.");
    const auto panels = services.Resolve<BrackwenStackPanelManager>();
    if (!panels->IsPanelActive(popup->Panel))
        panels->ActivatePanel(popup->Panel, UILayerId::LocalPopupLayer4_5,
                              {{&TypeOf<ZidorPassMainScreenProvider>(), nullptr}});
}

// Opens the golden pass offer, or the season pass if the player already has the golden pass. If the golden pass can't
// be bought, or was paid for but hasn't been delivered yet, a message explains this. Offers that open automatically
// show no message.
static void OpenOffer(Container& services, const DeepLinks::Params& params) {
    const MetaServices game(services);
    const auto manager = services.Resolve<ZidorPassManager>();
    const auto pass = manager->Pass();
    if (!pass) return;
    if (manager->IsPurchasedGoldenPass()) return OpenPass(services);
    const auto proto = pass->GoldenPassOffer.Proto();
    if (!proto) return QzLogger::LogWarning(cChannel, "Failed to find bingo pass proto data");
    const auto offer = game.Player->TacticalOfferManager()->GetTacticalOffer(proto);
    if (!offer) return QzLogger::LogWarning(cChannel, "Failed to find bingo pass deep link, deep link ignored.");
    const OfferPopupParam shown{offer, DeepLinks::Find(params, "entry")};
    const bool isAutomatic = shown.EntryType == "closed_battle_pass_main_screen";
    const StoreServices store(services);
    const auto isPaid = [&](const ProtoRef<ProtoShopItem>& each) {
        const Ref<ShopItem> item = store.Shop()->TryGetItemByID(each->UniqueID());
        return item && (isAutomatic ? IsAwaitingDelivery(store, *item) : RefuseIfPendingLimitReached(store, *item));
    };
    if (std::ranges::any_of(proto->ShopItems(), isPaid)) return;
    const bool isSold = services.Has<IInAppPurchases>() && game.Actions->TryTriggerAction("offer_show_popup", shown);
    if (isSold || isAutomatic) return;
    game.Panels().ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, Translated("The golden pass"),
                                            Translated("It can't be bought on this device."), true);
}

static void CelebratePurchase(Container& services) {
    services.Resolve<BrackwenStackPanelManager>()->ActivatePanel("SeasonPass/ThankYou", UILayerId::CelebrationLayer,
                                                                 {});
    services.Resolve<QzAudioManager>()->PostEvent("Play_ui_zidor_pass_show_thank_you_popup");
}

// Called by a button in the golden pass offer.
static void OpenPassFromOffer(Container& services) {
    const MetaServices game(services);
    StoreTelemetry::ReportPass(*game.Player, TelemetryType::ClickToOpenPassPopup, {{"source", Screen::IntroPopup}});
    StoreTelemetry::ReportPass(*game.Player, TelemetryType::ImpressionPassPopup,
                               {{"source", Screen::IntroPopup}, {"screen", Screen::MainScreen}});
    game.Actions->TryTriggerAction("offer_popup_close");
    services.Resolve<IDeepLinks>()->OpenLink("internal://intent/zidor_pass", {});
}

static void ReportPurchaseFromOffer(Container& services) {
    StoreTelemetry::ReportPass(*MetaServices(services).Player, TelemetryType::ImpressionPassPopup,
                               {{"source", Screen::IntroPopup}, {"screen", Screen::PurchaseScreen}});
}

void AddPassLinks(DeepLinks& links, Container& services) {
    const auto with = [container = WeakTo(&services)](void (*open)(Container&, const DeepLinks::Params&)) {
        return [=](const DeepLinks::Params& params) {
            if (const auto locked = container.Lock()) open(*locked, params);
        };
    };
    links.Add("zidor_pass", with([](Container& container, const DeepLinks::Params&) { OpenPass(container); }));
    links.Add("offer_zidor_pass", with(&OpenOffer));
    static constexpr std::pair<const char*, void (*)(Container&)> cActions[] = {
        {"on_golden_pass_purchase_complete", &CelebratePurchase},
        {"open_main_pass_from_intro_popup", &OpenPassFromOffer},
        {"open_pass_purchase_from_intro_popup", &ReportPurchaseFromOffer}};
    for (const auto& [action, handler] : cActions)
        services.Resolve<UIActionRegistry>()->AddActionListener(
            action, [container = WeakTo(&services), handler](const std::string&, const Value&) {
                if (const auto locked = container.Lock()) handler(*locked);
            });
}

} // namespace Brackwen::Client
