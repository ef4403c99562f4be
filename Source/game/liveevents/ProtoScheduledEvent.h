#pragma once
// A live event: for a limited time, there are additional rooms, rewards, quests and offers. The server has the calendar
// (TimelineSchedule.h). An event may also be started by something that the player does.
//
//     "scheduled_events": {"party": {
//         "requirement": {"exp": "Sim.Player.Level >= 3"}, "duration": "2d", "quests": "quest_lists.party",
//         "rooms": [{"adventure_point": "adventure_points.campaign_1_1", "room": "zidor_rooms.party"}],
//         "on_activated_effects": [{"type": "AddZidorLootTable", "event_loot_table": "event_loot_tables.double_xp"}],
//         "on_deactivated_effects": [{"type": "RemoveZidorLootTables"}]}}
//
// The effects are in ProtoScheduledEventEffect.h, and in the folders of the features that they belong to.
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

// A kind of event. EventScheduler::IsEventTypeActive says whether an event of this kind is active.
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
    int32_t ProgressRequired = 0; // the index + 1, unless the content says something else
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
    bool IsBonusRoundEvent() const; // all of its levels are collections with a bonus round
    Ref<ActivateZidorPassEffect> GetActiveZidorPassEffect() const; // null if the event has no season pass
    bool IsZidorPassEvent() const { return static_cast<bool>(GetActiveZidorPassEffect()); }
    std::vector<ProtoRef<ProtoTacticalOffer>> GetActiveOfferIncluded() const;
    JsonObject ToSchedulingJson() const; // for the operators' tools

    // Schedule.
    Ref<ProtoAdminData> AdminData = New<ProtoAdminData>();
    Ref<ProtoRequirement<ISimContext<MetaSimulation>>> Requirement; // for the event to start; may be null
    Triggers ActivationTriggers, DeactivationTriggers;
    TimeSpan Duration = TimeSpan::FromDays(2); // for events that are started by a trigger
    bool IgnoreSchedule = false;               // if true, the event continues when it is taken off the calendar

    // Effects and content.
    Effects OnActivatedEffects, OnDeactivatedEffects;
    Effects OnSkippedEffects;     // run if the event ends without ever having been active
    Effects OnUnscheduledEffects; // run if the event is taken off the calendar before it was ever active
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
    TimeSpan BoostInfoPageCooldown; // zero: the page is shown every time
    ProtoRef<ProtoScheduledEventsType> EventType;
    std::string SeasonId, Segment; // for the telemetry
};

} // namespace Brackwen::Sim::Proto
