#include "features/offers/OfferPopups.h"

#include "features/offers/EconEQInforPopup.h"
#include "features/offers/RollingOfferDataProvider.h"
#include "features/offers/ThankYouPurchase.h"
#include "features/popups/Popup.h"
#include "features/popups/PopupMoments.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

using Sim::Meta::TacticalOffer;
using StoreTelemetry::PopupEntryType;

// Returns the panel of the offer's popup: the offer's own panel, or a default panel if the offer opens automatically.
// Returns an empty string if there is no popup.
static std::string PanelOf(const Ref<TacticalOffer>& offer) {
    const auto proto = offer ? offer->Proto() : nullptr;
    if (!proto || !proto->PopupPrefab.empty() || proto->Popups.empty()) return proto ? proto->PopupPrefab : "";
    return proto->IsRollingOffer ? "RollingOfferPopup" : "TacticalOfferPopup";
}

std::vector<std::string> TemplatesOf(const Sim::Proto::ProtoTacticalOffer& offer) {
    std::vector<std::string> templates{"UI/" + offer.PopupPrefab};
    if (const auto first = offer.Popups.empty() ? nullptr : offer.Popups[0].Proto())
        templates.push_back("UI/" + first->Panel);
    return templates;
}

bool ShowOffer(const MetaServices& services, const Ref<TacticalOfferIntent>& intent, std::function<void()> whenClosed) {
    const std::string popup = PanelOf(intent->TacticalOffer);
    if (popup.empty()) return false;
    const Type& data = intent->TacticalOffer->Proto()->IsRollingOffer ? TypeOf<RollingOfferDataProvider>()
                                                                      : TypeOf<TacticalOfferDataProvider>();
    return services.Panels().ActivatePanel(popup, UILayerId::LocalPopupLayer5, {{&data, intent}},
                                           StackInsertPosition::Active,
                                           [whenClosed = std::move(whenClosed)](BrackwenStackedPanel& panel) {
                                               panel.CloseAction = whenClosed;
                                           }) != BrackwenStackPanelManager::cNotOpened;
}

// Shows the offer's first popup after a tap. Returns false if this popup doesn't have its own panel.
static bool ShowPopupOf(const Ref<Container>& services, const Ref<TacticalOfferIntent>& tap) {
    const Ref<TacticalOffer>& offer = tap->TacticalOffer;
    const auto proto = offer ? offer->Proto() : nullptr;
    const auto first = proto && !proto->Popups.empty() ? proto->Popups.front() : nullptr;
    if (!first || first->Panel.empty()) return false;
    const auto popup = New<Popup>(New<PopupLobby>(services), first, Popup::Owner{.Offer = offer, .Tap = tap});
    return popup->Show("offer_show_popup") != BrackwenStackPanelManager::cNotOpened;
}

static bool IsOpen(const MetaServices& services, const Ref<TacticalOffer>& offer) {
    return services.Panels().HasOpened([&](const Ref<IIntent>& each) {
        const auto intent = each.As<TacticalOfferIntent>();
        return intent && intent->TacticalOffer == offer;
    });
}

namespace {

class OfferPopups final : public Object {
public:
    OfferPopups(Container& services, const Ref<UIActionRegistry>& actions) : _services(RefTo(&services)) {
        _actions.On(actions, "offer_show_popup", this, &OfferPopups::OnShow);
        _actions.On(actions, "econ_eq_show_popup", this, [](OfferPopups& self) {
            const MetaServices lobby(*self._services.Lock());
            if (!ShowEconEQInfo(lobby, MakeDoneCallback(lobby))) MakeDoneCallback(lobby)();
        });
    }

private:
    static std::function<void()> MakeDoneCallback(const MetaServices& services) {
        return [actions = services.Actions] { actions->TryTriggerAction("popup_done"); };
    }

    void OnShow(const Value& param) {
        const MetaServices services(*_services.Lock());
        const auto intent = New<TacticalOfferIntent>();
        if (param.Is<OfferPopupParam>()) {
            const auto& entry = param.As<OfferPopupParam>();
            if (IsOpen(services, entry.Offer)) return;
            intent->TacticalOffer = entry.Offer;
            intent->OfferType = PopupEntryType::PlayerInitiated;
            intent->PopupTrigger = entry.EntryType == "carousel"  ? EnumTriggerType::Carousel
                                   : entry.EntryType == "roundel" ? EnumTriggerType::Roundel
                                                                  : EnumTriggerType::Unknown;
            intent->PopupFromScreen = intent->PopupTrigger == EnumTriggerType::Roundel
                                          ? entry.EntryScreen
                                          : Format("offer_show_popup_{0}", *intent->PopupTrigger);
            intent->PopupTriggerEventName = entry.EntryType;
            if (!ShowPopupOf(_services.Lock(), intent)) ShowOffer(services, intent);
            return;
        }
        intent->OfferType = PopupEntryType::AutoPopup;
        if (param.Is<PopupMoment>()) {
            const auto& moment = param.As<PopupMoment>();
            intent->TacticalOffer = moment.Offer;
            intent->SetTrigger(moment.EventName);
        }
        if (!intent->TacticalOffer) intent->TacticalOffer = FindUnseen(*services.Player);
        if (!ShowOffer(services, intent, MakeDoneCallback(services))) MakeDoneCallback(services)();
    }

    static Ref<TacticalOffer> FindUnseen(const MetaSimulation& player) {
        for (const auto& [id, offer] : player.TacticalOfferManager()->TrackedOffers())
            if (!offer->PopupShownThisSession && offer->Proto() && !offer->Proto()->Popups.empty() &&
                offer->HasShopStockRemaining())
                return offer;
        return nullptr;
    }

    const WeakRef<Container> _services;
    ActionSubscriber _actions;
};

} // namespace

Feature OffersFeature() {
    return {.Components = {&TypeOf<ThankYouPurchaseDialog>(), &TypeOf<EconEQInforPopupDialog>()},
            .Install = [](Container& services) {
                services.AddInstance(New<OfferPopups>(services, services.Resolve<UIActionRegistry>()));
            }};
}

} // namespace Brackwen::Client
