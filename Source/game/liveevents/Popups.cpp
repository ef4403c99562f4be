#include "game/liveevents/Popups.h"

#include "content/ProtoParsingServices.h"
#include "game/MetaSimulation.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/offers/TacticalOffer.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Brackwen::Sim::Proto {

PopupContext::PopupContext(Ref<MetaSimulation> sim) : MetaSimContext(std::move(sim)) {}
PopupContext::~PopupContext() = default;
void PopupContext::Describe(DescriptionOf<PopupContext>& type) {
    using Self = PopupContext;
    type.Base<MetaSimContext>();
    QZ_EACH(QZ_RECORD_FIELD, ScheduledEvent, TacticalOffer, ShouldShowChipLink, HasPendingPrompt,
            HasOutstandingPurchase, HasPriorGameRewards, HasLastSeasonRewards, HasPendingLootContainers,
            HasShopStockRemaining, HasRoomUnlockAvailable, HasCasinoUnlockAvailable, HasClubUnlockAvailable,
            HasSlotUnlockAvailable)
    type.Field("Event", &Self::ScheduledEvent); // conditions of live events use this name in all contexts
}

QZ_ENUMERATION(PopupCategory, NotDefined, EconEQ)

QZ_CONTENT(ProtoPopup, Category("pop_ups"), QZ_KEY(Priority, "priority"),
           QZ_KEY(Requirement, "requirement").Validated(), QZ_KEY(Panel, "panel"), QZ_KEY(OnShowEvent, "on_show_event"),
           QZ_KEY(UILayerID, "ui_layer_id"), QZ_KEY(CooldownThreshold, "cooldown_threshold"),
           QZ_KEY(Cooldown, "cooldown"), QZ_KEY(PopupCategory, "popup_category"), QZ_KEY(EventNames, "event_names"),
           QZ_KEY(Strings, "strings"), QZ_KEY(Images, "images"), QZ_KEY(Colors, "colors"), QZ_KEY(Links, "links"),
           b.Property("HasCooldown", &ProtoPopup::HasCooldown))

template<class T> static std::string TypeError(std::string_view key) {
    return Format("'{0}' must be defined as a type of '{1}' in data.", key, TypeOf<T>().FullName());
}

void ProtoPopup::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (Panel.empty() == OnShowEvent.empty())
        services.RecordError(ProtoPath() + " must only define either 'panel' or 'on_show_event' in data.");
    if ((Cooldown == TimeSpan()) != (CooldownThreshold == 0))
        services.RecordError(ProtoPath() + " must define both 'cooldown_threshold' and 'cooldown' in data.");
    if (EventNames.empty()) services.RecordError(TypeError<Array<std::string>>("event_names"));
}

static constexpr std::string_view cDefaultAmount = "default_amount";

void ProtoPopupManager::Describe(DescriptionOf<ProtoPopupManager>& type) {
    ProtoDescription b(type);
    b.Instance("pop_up_manager");
    QZ_KEY(_maxAmounts, "max_amount_of_pop_ups_to_show");
    QZ_KEY(ActivePopups, "active_pop_ups").Resolved();
}

void ProtoPopupManager::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    if (!json.GetChild("max_amount_of_pop_ups_to_show").IsDictionary())
        services.RecordError(TypeError<decltype(_maxAmounts)>("max_amount_of_pop_ups_to_show"));
    else if (!_maxAmounts.Contains(cDefaultAmount))
        services.RecordError("'max_amount_of_pop_ups_to_show' must define a 'default_amount'.");
    if (!json.GetChild("active_pop_ups").IsArray())
        services.RecordError(TypeError<decltype(ActivePopups)>("active_pop_ups"));
}

int32_t ProtoPopupManager::GetMaxAmountOfPopupsToShow(const std::string& eventName) const {
    const int32_t* amount = _maxAmounts.Find(eventName);
    return amount ? *amount : _maxAmounts.At(cDefaultAmount);
}

void ResetPopupCooldownsEffect::Describe(DescriptionOf<ResetPopupCooldownsEffect>& type) {
    ProtoDescription b(type);
    b.Base<ProtoScheduledEventEffect>();
    QZ_KEY(Popups, "pop_ups_to_reset").Required();
}
Task<> ResetPopupCooldownsEffect::Execute(IContext& context) {
    for (const ProtoRef<ProtoPopup>& popup : Popups) context.Sim()->PopupManager()->ResetPopupCooldown(popup);
    return CompletedTask();
}

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

void PopupManager::PopupData::Describe(DescriptionOf<PopupData>& type) {
    using Self = PopupData;
    type.Inside<PopupManager>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, ViewCount, AvailableTime)
}
void PopupManager::Describe(DescriptionOf<PopupManager>& type) {
    using Self = PopupManager;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _allPopups)
    QZ_EACH(QZ_METHOD, GetPopupViewedCount, GetPopupAvailableTime)
    type.Method("GetPopupViewedCount", &Self::ViewedCountOf, {"popup"});
    type.Method("GetPopupViewedCount", &Self::ViewedCountOfID, {"popupId"});
    type.Method("GetPopupAvailableTime", &Self::AvailableTimeOf, {"popup"});
    type.Method("GetPopupAvailableTime", &Self::AvailableTimeOfID, {"popupId"});
}

// The user interface calls this function, too, so it must not modify the simulation.
PopupManager::PopupData PopupManager::DataOf(const Popup& popup) const {
    const PopupData* known = _allPopups.Find(popup.ProtoID());
    return known ? *known : PopupData{0, Sim()->Now()};
}

void PopupManager::IncrementPopupViewedCount(const Popup& popup) {
    const Ref<ProtoPopup> proto = Current(popup);
    if (!proto) return;
    PopupData data = DataOf(popup);
    ++data.ViewCount;
    if (proto->HasCooldown() && data.ViewCount >= proto->CooldownThreshold)
        data = {0, Sim()->Now() + SimTimeSpan(proto->Cooldown)};
    _allPopups[popup.ProtoID()] = data;
}

void PopupManager::ResetPopupCooldown(const Popup& popup) {
    const Ref<ProtoPopup> proto = Current(popup);
    if (proto && proto->HasCooldown()) _allPopups[popup.ProtoID()] = {0, Sim()->Now()};
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(IncrementPopupViewCountCmd, "meta_sim_commands.increment_pop_up_view_count", ProtoPopupRef)
void IncrementPopupViewCountCmd::Apply(MetaSimulation& sim) const {
    sim.PopupManager()->IncrementPopupViewedCount(ProtoPopupRef);
}

} // namespace Brackwen::Sim::Meta::Commands
