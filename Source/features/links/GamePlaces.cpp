#include "features/links/GamePlaces.h"

#include "content/ProtoCollection.h"
#include "core/localization/Translated.h"
#include "core/logging/QzLogger.h"
#include "features/MetaServices.h"
#include "features/account/InitSocialMessageBoxDataProvider.h"
#include "features/feedback/FeedbackDataProvider.h"
#include "features/loyalty/BelwickDataProvider.h"
#include "features/popups/PopupManagerDataProvider.h"
#include "features/settings/SettingsDialog.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/offers/OfferCommands.h"
#include "game/offers/ProtoTacticalOffer.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using Params = DeepLinks::Params;
using Sim::Proto::ProtoIDGen;

static constexpr const char* cChannel = "DeepLinkManager";

// Opens the dialog unless it is already open.
static void Open(const MetaServices& game, const char* dialog, UILayerId layer, std::vector<TypeAndIntent> providers) {
    if (!game.Panels().IsPanelActive(dialog))
        game.Panels().ActivatePanel(dialog, layer, std::move(providers), StackInsertPosition::NextInLine);
}

static void OpenMail(const MetaServices& game, const Params&) { game.Actions->TriggerAction("show_mailbox"); }

static void OpenSettings(const MetaServices& game, const Params& params) {
    Open(game, "SettingsDialog", UILayerId::LocalPopupLayer5,
         SettingsDialog::Providers(DeepLinks::IsTrue(params, "gameplay_state")));
}

static void OpenFeedback(const MetaServices& game, const Params&) {
    Open(game, "FeedbackDialog", UILayerId::LocalPopupLayer5,
         {{&TypeOf<FeedbackDataProvider>(), New<FeedbackIntent>()}});
}

static void OpenTasks(const MetaServices& game, const Params& params) {
    const std::string tab = DeepLinks::Find(params, "tab");
    game.Actions->TriggerAction("enter_quest_state", tab.empty() ? std::string("Daily") : tab);
}

static void AskName(const MetaServices& game, const Params&) { AskForName(game.Panels()); }
static void Authenticate(const MetaServices& game, const Params&) {
    AskForName(game.Panels(), {.IsAuthenticationOnly = true});
}

static void OpenVIPPage(const MetaServices& game, const Params&) {
    Open(game, "Belwick", UILayerId::LocalPopupLayer5, {{&TypeOf<BelwickDataProvider>(), nullptr}});
}

static void GoToClubs(const MetaServices& game, const Params&) { game.Actions->TriggerAction("enter_club_state"); }
static void GoToLeague(const MetaServices& game, const Params&) {
    game.Actions->TriggerAction("enter_club_state_to_league");
}
static void GoToStore(const MetaServices& game, const Params&) { game.Actions->TriggerAction("enter_store_state"); }
static void GoToSlots(const MetaServices& game, const Params&) { game.Actions->TriggerAction("enter_slots_select"); }

// Takes the player to a casino. If the link names no room, or a room that isn't open to the player, the player chooses
// one.
static void GoToCasino(const MetaServices& game, const Params& params) {
    const std::string location = DeepLinks::Find(params, "location"), room = DeepLinks::Find(params, "room");
    const auto proto =
        game.Resolver->GetOrDefaultByID<ProtoAdventurePoint>(ProtoIDGen::FromPath("adventure_points." + location));
    if (proto) {
        const auto points = game.Player->AdventureManager()->GetAdventurePoints(proto);
        if (points.empty()) return;
        game.Actions->TriggerAction("drevask_strip_select_casino",
                                    CameraMoveParam{.Casino = points.front(),
                                                    .ZidorRoom = game.Resolver->GetOrDefaultByID<ProtoZidorRoom>(
                                                        ProtoIDGen::FromPath("zidor_rooms." + room)),
                                                    .Time = 0.5f});
    } else {
        QzLogger::LogWarning(cChannel, "Failed to find AdventurePoint with proto ID {0}, deep link ignored.", location);
    }
    game.Actions->TriggerAction("cancel_all_popup_queues"); // also cancels popups queued on the way to the casino
}

static void ShowOffer(const MetaServices& game, const Params& params) {
    const std::string id = DeepLinks::Find(params, "id"), proto = DeepLinks::Find(params, "proto");
    const Ref<TacticalOfferManager>& offers = game.Player->TacticalOfferManager();
    Ref<TacticalOffer> offer;
    if (!id.empty())
        offer = offers->GetTacticalOffer(id);
    else if (const auto wanted =
                 game.Resolver->GetOrDefaultByID<ProtoTacticalOffer>(ProtoIDGen::FromPath("tactical_offers." + proto)))
        offer = offers->GetTacticalOffer(wanted);
    if (!offer)
        return QzLogger::LogWarning(
            cChannel, "Failed to find TacticalOffer with id {0}, protoId {1}, deep link ignored.", id, proto);
    game.Actions->TriggerAction("offer_show_popup", OfferPopupParam{offer, DeepLinks::Find(params, "entry"),
                                                                    DeepLinks::Find(params, "entry_screen")});
}

// The link identifies the event by the id of its scheduled run ("id") or by its content ("proto"). Only a link with an
// "id" can open the event's main page or main popup.
static void ShowEvent(const MetaServices& game, const Params& params) {
    const std::string id = DeepLinks::Find(params, "id"), proto = DeepLinks::Find(params, "proto"),
                      target = DeepLinks::Find(params, "target"), entry = DeepLinks::Find(params, "entry");
    const auto& events = game.Player->EventScheduler()->Events();
    if (const auto* event = events.Find(id); event && (*event)->Proto() && (*event)->Proto()->HUDData)
        return game.Actions->TriggerAction(target == "main"         ? "event_show_main_page"
                                           : target == "main_popup" ? "event_show_main_popup"
                                                                    : "event_show_popup",
                                           EventPopupParam{*event, entry});
    if (proto.empty())
        return QzLogger::LogWarning(cChannel, "Failed to find ScheduledEvent with id {0}, deep link ignored.", id);
    const int32_t wanted = ProtoIDGen::FromPath("scheduled_events." + proto);
    for (const auto& [run, event] : events)
        if (event->ProtoReference().ProtoID() == wanted)
            return game.Actions->TriggerAction("event_show_popup", EventPopupParam{event, entry});
}

static void TriggerOffer(const MetaServices& game, const Ref<ProtoTacticalOffer>& offer) {
    game.Commands->Dispatch(New<TriggerOfferCmd>(ProtoRef<ProtoTacticalOffer>(offer)));
}

static void ActivateOffer(const MetaServices& game, const Params& params) {
    const std::string id = DeepLinks::Find(params, "id");
    const auto offer =
        game.Resolver->GetOrDefaultByID<ProtoTacticalOffer>(ProtoIDGen::FromPath("tactical_offers." + id));
    if (!offer)
        return QzLogger::LogWarning(cChannel, "Failed to find TacticalOffer with id {0}, deep link ignored.", id);
    TriggerOffer(game, offer);
}

Task<> RefuseCoupon(Ref<Container> services, std::string reason) {
    co_await WaitForRoundEnd(services);
    services->Resolve<BrackwenStackPanelManager>()->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, Translated("Coupon Invalid"), reason, false, StackInsertPosition::Active,
        {{.ButtonText = TextOf(BuiltInLocStrings::OK), .IsDefaultAction = true}});
}

static void RedeemCoupon(Container& services, const Params& params) {
    const std::string path = DeepLinks::Find(params, DeepLinks::cPath), code = ToLower(path.substr(0, path.find('/')));
    const MetaServices game(services);
    const auto offers =
        game.Resolver->GetOrDefaultByID<ProtoCollection<ProtoTacticalOffer>>(HardCodedProtoIDs::TacticalOffersCategory);
    if (offers)
        for (const Ref<ProtoTacticalOffer>& offer : *offers)
            if (!offer->CouponRedemption.empty() && ToLower(offer->CouponRedemption) == code)
                return TriggerOffer(game, offer);
    // The link may come from an untrusted source, so the message shows at most 40 characters of the code, and no
    // rich-text tags.
    const std::string_view shown = CutToUtf16Units(std::string_view(code).substr(0, code.find_first_of("<\n")), 40);
    DeferredClient::ForgetTask(
        RefuseCoupon(RefTo(&services), Translated("Coupon code '{0}' is no longer available", shown)));
}

void AddGamePlaces(DeepLinks& links, Container& services) {
    static constexpr std::pair<const char*, void (*)(const MetaServices&, const Params&)> cPlaces[] = {
        {"mail", &OpenMail},           {"settings", &OpenSettings}, {"feedback", &OpenFeedback},
        {"task", &OpenTasks},          {"set_name", &AskName},      {"authenticate", &Authenticate},
        {"go_to_league", &GoToLeague}, {"play_zidor", &GoToCasino}, {"activateOffer", &ActivateOffer},
        {"offer", &ShowOffer},         {"event", &ShowEvent},       {"Belwick", &OpenVIPPage},
        {"clubs", &GoToClubs},         {"store", &GoToStore},       {"slots", &GoToSlots},
    };
    for (const auto& [name, open] : cPlaces)
        links.Add(name, [container = WeakTo(&services), open](const Params& params) {
            if (const auto there = container.Lock()) open(MetaServices(*there), params);
        });
    links.AddExternal("coupon", [container = WeakTo(&services)](const Params& params) {
        if (const auto there = container.Lock()) RedeemCoupon(*there, params);
    });
}

} // namespace Brackwen::Client
