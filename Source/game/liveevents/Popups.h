#pragma once
// Dialogs that the game opens automatically at certain moments, such as after login or when an event starts. Popups
// with the lowest priority value are shown first. A popup can have a cooldown that begins after a number of views.
//
//     "pop_ups": {"party": {"event_names": ["session_start"], "panel": "PartyDialog", "priority": 5,
//                           "ui_layer_id": "LocalPopupLayer5", "cooldown_threshold": 3, "cooldown": "1h"}},
//     "pop_up_manager": {"max_amount_of_pop_ups_to_show": {"default_amount": 2}, "active_pop_ups": ["pop_ups.party"]}
//
//     if (sim->PopupManager()->GetPopupAvailableTime(popup) <= now) …
//     dispatcher.Dispatch(New<IncrementPopupViewCountCmd>(popup));                // after showing the popup
#include "core/localization/LocalizedString.h"
#include "game/MetaSimObject.h"
#include "game/ProtoLink.h"
#include "game/commands/SimCommand.h"
#include "game/effects/ProtoScheduledEventEffect.h"

namespace Brackwen::Sim::Meta {
class TacticalOffer;
}

namespace Brackwen::Sim::Proto {

// The context in which a popup's requirement is evaluated. The client fills it in.
class PopupContext final : public MetaSimContext {
public:
    explicit PopupContext(Ref<MetaSimulation> sim = {});
    ~PopupContext() override;
    static void Describe(DescriptionOf<PopupContext>& type);

    Ref<Meta::ScheduledEvent> ScheduledEvent; // the event that the popup belongs to, or null
    Ref<Meta::TacticalOffer> TacticalOffer;   // the offer that the popup belongs to, or null
    bool ShouldShowChipLink = false, HasPendingPrompt = false, HasOutstandingPurchase = false;
    bool HasPriorGameRewards = false, HasLastSeasonRewards = false, HasPendingLootContainers = false,
         HasShopStockRemaining = false;
    bool HasRoomUnlockAvailable = false, HasCasinoUnlockAvailable = false;
    bool HasClubUnlockAvailable = false, HasSlotUnlockAvailable = false;
};

enum class PopupCategory : int32_t { NotDefined, EconEQ };
void Describe(DescriptionOf<PopupCategory>& type);

class ProtoPopup final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPopup>& type);
    void Validate(IValidationServices& services) override;

    bool HasCooldown() const { return Cooldown != TimeSpan() && CooldownThreshold != 0; }

    int32_t Priority = 0;
    Ref<ProtoRequirement<PopupContext>> Requirement; // may be null
    std::string Panel, OnShowEvent;                  // the dialog to open or the event to trigger; exactly one is set
    std::string UILayerID;
    Array<std::string> EventNames; // the moments at which the popup may be shown
    Dictionary<std::string, Ref<LocalizedString>> Strings;
    Dictionary<std::string, std::string> Images, Colors;
    Dictionary<std::string, Ref<ProtoLink>> Links;
    TimeSpan Cooldown;             // how long the popup isn't shown
    int32_t CooldownThreshold = 0; // the cooldown begins after this many views
    Proto::PopupCategory PopupCategory = PopupCategory::NotDefined;
};

class ProtoPopupManager final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPopupManager>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    int32_t GetMaxAmountOfPopupsToShow(const std::string& eventName) const; // the limit for one moment

    Array<ProtoRef<ProtoPopup>> ActivePopups; // in addition to the popups of events and offers

private:
    Dictionary<std::string, int32_t> _maxAmounts; // by moment; "default_amount" applies to all other moments
};

class ResetPopupCooldownsEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<ResetPopupCooldownsEffect>& type);
    Task<> Execute(IContext& context) override;

    Array<ProtoRef<ProtoPopup>> Popups;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class PopupManager final : public MetaSimObject {
public:
    using Popup = ProtoRef<ProtoPopup>;

    struct PopupData {
        int32_t ViewCount = 0; // since the last cooldown
        SimTime AvailableTime; // the end of the cooldown
        static void Describe(DescriptionOf<PopupData>& type);
    };

    static void Describe(DescriptionOf<PopupManager>& type);

    int32_t GetPopupViewedCount(const Popup& popup) const { return DataOf(popup).ViewCount; }
    DateTime GetPopupAvailableTime(const Popup& popup) const { return DataOf(popup).AvailableTime.ToDateTime(); }
    void IncrementPopupViewedCount(const Popup& popup);
    void ResetPopupCooldown(const Popup& popup); // allows the popup to be shown again immediately

private:
    // Used by expressions in the content.
    int32_t ViewedCountOf(const Ref<ProtoPopup>& popup) const { return GetPopupViewedCount(popup); }
    int32_t ViewedCountOfID(int32_t popup) const { return GetPopupViewedCount(Popup::CreateInvalid(popup)); }
    DateTime AvailableTimeOf(const Ref<ProtoPopup>& popup) const { return GetPopupAvailableTime(popup); }
    DateTime AvailableTimeOfID(int32_t popup) const { return GetPopupAvailableTime(Popup::CreateInvalid(popup)); }

    PopupData DataOf(const Popup& popup) const;

    Dictionary<int32_t, PopupData> _allPopups; // by the id of the ProtoPopup
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class IncrementPopupViewCountCmd final : public MetaCommand {
public:
    explicit IncrementPopupViewCountCmd(ProtoRef<ProtoPopup> popup = {}) : ProtoPopupRef(std::move(popup)) {}
    static void Describe(DescriptionOf<IncrementPopupViewCountCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoPopup> ProtoPopupRef;
};

} // namespace Brackwen::Sim::Meta::Commands
