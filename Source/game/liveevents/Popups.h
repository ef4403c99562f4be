#pragma once
// Dialogs that the game opens by itself at named moments, such as after the login or when an event starts. The lowest
// priority comes first. A popup that was seen often enough may have a cooldown.
//
//     "pop_ups": {"party": {"event_names": ["session_start"], "panel": "PartyDialog", "priority": 5,
//                           "ui_layer_id": "LocalPopupLayer5", "cooldown_threshold": 3, "cooldown": "1h"}},
//     "pop_up_manager": {"max_amount_of_pop_ups_to_show": {"default_amount": 2}, "active_pop_ups": ["pop_ups.party"]}
//
//     if (sim->PopupManager()->GetPopupAvailableTime(popup) <= now) …
//     dispatcher.Dispatch(New<IncrementPopupViewCountCmd>(popup));                // it was shown
#include "core/localization/LocalizedString.h"
#include "game/MetaSimObject.h"
#include "game/ProtoLink.h"
#include "game/commands/SimCommand.h"
#include "game/effects/ProtoScheduledEventEffect.h"

namespace Brackwen::Sim::Meta {
class TacticalOffer;
}

namespace Brackwen::Sim::Proto {

// What the requirement of a popup can check. The client fills it in.
class PopupContext final : public MetaSimContext {
public:
    explicit PopupContext(Ref<MetaSimulation> sim = {});
    ~PopupContext() override;
    static void Describe(DescriptionOf<PopupContext>& type);

    Ref<Meta::ScheduledEvent> ScheduledEvent; // the event whose popup it is, or null
    Ref<Meta::TacticalOffer> TacticalOffer;   // the offer whose popup it is, or null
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
    std::string Panel, OnShowEvent;                  // what it opens, or the event that it triggers instead
    std::string UILayerID;
    Array<std::string> EventNames; // the moments at which it may be shown
    Dictionary<std::string, Ref<LocalizedString>> Strings;
    Dictionary<std::string, std::string> Images, Colors;
    Dictionary<std::string, Ref<ProtoLink>> Links;
    TimeSpan Cooldown;             // how long it isn't shown
    int32_t CooldownThreshold = 0; // the cooldown begins after this many views
    Proto::PopupCategory PopupCategory = PopupCategory::NotDefined;
};

class ProtoPopupManager final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPopupManager>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    int32_t GetMaxAmountOfPopupsToShow(const std::string& eventName) const; // at one moment

    Array<ProtoRef<ProtoPopup>> ActivePopups; // in addition to those of events and offers

private:
    Dictionary<std::string, int32_t> _maxAmounts; // by moment; "default_amount" for all others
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
    void ResetPopupCooldown(const Popup& popup); // it may be shown again immediately

private:
    // For content.
    int32_t ViewedCountOf(const Ref<ProtoPopup>& popup) const { return GetPopupViewedCount(popup); }
    int32_t ViewedCountOfID(int32_t popup) const { return GetPopupViewedCount(Popup::CreateInvalid(popup)); }
    DateTime AvailableTimeOf(const Ref<ProtoPopup>& popup) const { return GetPopupAvailableTime(popup); }
    DateTime AvailableTimeOfID(int32_t popup) const { return GetPopupAvailableTime(Popup::CreateInvalid(popup)); }

    PopupData DataOf(const Popup& popup) const;

    Dictionary<int32_t, PopupData> _allPopups; // by the id of the content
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
