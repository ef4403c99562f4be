#pragma once
// The content of a live event, which adds rooms, rewards, quests and offers for a limited time. Events are scheduled by
// the server's calendar (TimelineSchedule.h) or started by triggers.
//
//     "scheduled_events": {"party": {
//         "requirement": {"exp": "Sim.Player.Level >= 3"}, "duration": "2d", "quests": "quest_lists.party",
//         "rooms": [{"adventure_point": "adventure_points.campaign_1_1", "room": "zidor_rooms.party"}],
//         "on_activated_effects": [{"type": "AddZidorLootTable", "event_loot_table": "event_loot_tables.double_xp"}],
//         "on_deactivated_effects": [{"type": "RemoveZidorLootTables"}]}}
//
// ProtoScheduledEventEffect.h defines the base class of the effects. The effects are in the folders of their features.
#include "core/utilities/QzColor.h"
#include "game/liveevents/AdminValues.h"
#include "game/liveevents/ProtoEventHUDData.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/offers/OfferTrigger.h"
#include "game/zidor/content/PowerupEntries.h"
#include "game/zidor/content/RoomCosmetics.h"

namespace Brackwen::Sim::Proto {

class ActivateZidorPassEffect;
class ProtoPopup;
class ProtoQuestList;
class ProtoStickerCollection;
class ProtoTacticalOffer;
class ProtoToaster;

// A type of live event. EventScheduler::IsEventTypeActive() returns whether an event of a given type is active.
class ProtoScheduledEventsType final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoScheduledEventsType>& type);
};

// A level of an event's rewards. The player completes the level's collection to reach the next level.
class EventProgressLevel final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<EventProgressLevel>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    int32_t ProgressIndex = 0;    // 0 for the first level
    int32_t ProgressRequired = 0; // defaults to the index + 1
    int32_t GroupIndex = -1;
    std::optional<QzColor> GroupColor;
    std::string TurnInSound;
    ProtoRef<ProtoStickerCollection> Collection;
    Dictionary<std::string, std::string> ImageFields;
    Ref<LootTable<ILootTableContext>> Rewards;
};

class ProtoScheduledEvent final : public ProtoObject {
public:
    using Effects = std::vector<Ref<ProtoScheduledEventEffect>>; // effects of unknown types are null
    using Triggers = std::vector<Ref<OfferTrigger>>;
    static constexpr std::string_view cSchedulingCategory = "ScheduledEvents";

    static void Describe(DescriptionOf<ProtoScheduledEvent>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    bool HasCollectibles() const;
    bool IsBonusRoundEvent() const; // whether all levels are collections with a bonus round
    Ref<ActivateZidorPassEffect> GetActiveZidorPassEffect() const; // null if the event has no season pass
    bool IsZidorPassEvent() const { return static_cast<bool>(GetActiveZidorPassEffect()); }
    std::vector<ProtoRef<ProtoTacticalOffer>> GetActiveOfferIncluded() const;
    JsonObject ToSchedulingJson() const; // for the scheduling tools

    // Schedule.
    Ref<ProtoAdminData> AdminData = New<ProtoAdminData>();
    Ref<ProtoRequirement<ISimContext<MetaSimulation>>> Requirement; // must be met for the event to start; may be null
    Triggers ActivationTriggers, DeactivationTriggers;
    TimeSpan Duration = TimeSpan::FromDays(2); // for events that are started by a trigger
    bool IgnoreSchedule = false;               // whether the event continues after its removal from the calendar

    // Effects and content.
    Effects OnActivatedEffects, OnDeactivatedEffects;
    Effects OnSkippedEffects;     // run if the event ends without ever having been active
    Effects OnUnscheduledEffects; // run if the event is removed from the calendar before it has ever been active
    Array<Ref<EventRoom>> Rooms;
    Array<Ref<EventPreplacedPowerups>> PreplacedPowerups;
    Array<Ref<EventPowerupMultipliers>> PowerupMultipliers;
    ProtoRef<ProtoQuestList> Quests;
    Array<ProtoRef<ProtoStickerCollection>> Collectibles;
    std::vector<Ref<EventProgressLevel>> Progression;
    ProtoRef<ProtoResource> ProgressResource, SweepstakesResource;
    bool TieProgressToCollectionLevel = false;
    bool Boosted = false, PassPointBoosted = false, IsRollingOffer = false;

    // Presentation.
    ProtoRef<ProtoEventHUDData> HUDData;
    ProtoRef<ProtoToaster> EventStartToaster, EventEndToaster;
    Array<ProtoRef<ProtoPopup>> Popups;
    TimeSpan BoostInfoPageCooldown; // zero if the page is shown every time
    ProtoRef<ProtoScheduledEventsType> EventType;
    std::string SeasonId, Segment; // for telemetry
};

} // namespace Brackwen::Sim::Proto
