#include "game/liveevents/ProtoScheduledEvent.h"

#include "content/ProtoParsingServices.h"
#include "game/MetaSimulation.h"
#include "game/adventures/ProtoAdventurePoint.h"
#include "game/liveevents/Popups.h"
#include "game/liveevents/ProtoToaster.h"
#include "game/offers/OfferCommands.h"
#include "game/pass/ProtoBattlePass.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/quests/ProtoQuestSlot.h"
#include "game/quests/StickerCollections.h"
#include "game/zidor/content/JsonTables.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoScheduledEventsType, Category("scheduled_events_type"))

void EventProgressLevel::Describe(DescriptionOf<EventProgressLevel>& type) {
    using Self = EventProgressLevel;
    ProtoDescription b(type);
    QZ_KEY(ProgressRequired, "progress_required");
    QZ_KEY(GroupIndex, "group_index");
    QZ_KEY(GroupColor, "group_color");
    QZ_KEY(TurnInSound, "turn_in_sound");
    QZ_KEY(Collection, "collection").Resolved();
    QZ_KEY(Rewards, "rewards").Validated();
    QZ_EACH(QZ_SERIALIZED_FIELD, ProgressIndex, ImageFields)
}
void EventProgressLevel::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoComponent::InitFromJsonNode(services, json);
    ReadAllEntries(json.GetChild("images"), ImageFields);
}

void ProtoScheduledEvent::Describe(DescriptionOf<ProtoScheduledEvent>& type) {
    ProtoDescription b(type);
    b.Category("scheduled_events");
    QZ_KEY(AdminData, "admin").Validated();
    QZ_KEY(Requirement, "requirement").Validated();
    QZ_KEY(EventStartToaster, "start_toaster").Resolved();
    QZ_KEY(EventEndToaster, "end_toaster").Resolved();
    QZ_KEY(HUDData, "hud_data").Resolved();
    QZ_KEY(Quests, "quests").Resolved();
    QZ_KEY(Boosted, "boosted");
    QZ_KEY(PassPointBoosted, "pass_point_boosted");
    QZ_KEY(BoostInfoPageCooldown, "boost_info_page_cooldown");
    QZ_KEY(IsRollingOffer, "rolling_offer");
    QZ_KEY(Duration, "duration");
    QZ_KEY(SeasonId, "season_id");
    QZ_KEY(Segment, "segment");
    QZ_KEY(EventType, "event_type").Resolved();
    QZ_KEY(Rooms, "rooms").Validated();
    QZ_KEY(PreplacedPowerups, "preplaced_powerups").Validated();
    QZ_KEY(PowerupMultipliers, "powerup_multipliers").Validated();
    QZ_KEY(Collectibles, "collectibles").Resolved();
    QZ_KEY(ProgressResource, "progress_resource").Resolved();
    QZ_KEY(SweepstakesResource, "sweepstakes_resource").Resolved();
    QZ_KEY(TieProgressToCollectionLevel, "tie_progress_to_collection_level");
    QZ_KEY(Progression, "progression").Validated();
    QZ_KEY(Popups, "active_pop_ups").Resolved();
    QZ_KEY(OnActivatedEffects, "on_activated_effects").Validated();
    QZ_KEY(OnDeactivatedEffects, "on_deactivated_effects").Validated();
    QZ_KEY(OnSkippedEffects, "on_skipped_effects").Validated();
    QZ_KEY(OnUnscheduledEffects, "on_unscheduled_effects").Validated();
    QZ_KEY(ActivationTriggers, "activation_triggers").Validated();
    QZ_KEY(DeactivationTriggers, "deactivation_triggers").Validated();
    QZ_KEY(IgnoreSchedule, "ignore_schedule");
    b.Property("HasCollectibles", &ProtoScheduledEvent::HasCollectibles);
    b.Property("IsBonusRoundEvent", &ProtoScheduledEvent::IsBonusRoundEvent);
    b.Property("IsZidorPassEvent", &ProtoScheduledEvent::IsZidorPassEvent);
    b.Property("GetActiveZidorPassEffect", &ProtoScheduledEvent::GetActiveZidorPassEffect);
    b.Method("GetActiveOfferIncluded", &ProtoScheduledEvent::GetActiveOfferIncluded);
}

void ProtoScheduledEvent::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    if (Duration <= TimeSpan()) throw InvalidOperationException("duration must be a positive, non-zero value");
    const std::vector<JsonNode> levels = json.GetArrayAsObjects("progression");
    for (size_t i = 0; i < Progression.size(); ++i) {
        Progression[i]->ProgressIndex = static_cast<int32_t>(i);
        if (!levels[i].ContainsChild("progress_required"))
            Progression[i]->ProgressRequired = static_cast<int32_t>(i) + 1;
    }
    // Gives each room a reference to this event.
    services.AddPostProcessingStep({}, [self = RefTo(this)](const auto&) {
        for (const Ref<EventRoom>& entry : self->Rooms)
            if (ProtoZidorRoom* room = entry->Room.Get()) room->RoomEvent = self;
    });
}

void ProtoScheduledEvent::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    for (const Ref<EventRoom>& entry : Rooms) {
        services.RequireReference(entry->Room);
        services.RequireReference(entry->AdventurePoint);
    }
    if (!IsBonusRoundEvent()) return;
    for (const Ref<EventProgressLevel>& level : Progression)
        for (const auto& [sticker, quantity] : level->Collection->StickerSet) {
            if (!sticker)
                services.RecordError("Collection Sticker Proto is null");
            else if (!sticker->ProtoResource)
                services.RecordError("Collection Resource Proto is null");
        }
}

bool ProtoScheduledEvent::HasCollectibles() const {
    return !Collectibles.empty() ||
           std::ranges::any_of(Progression, [](const auto& level) { return level->Collection.HasValue(); });
}

bool ProtoScheduledEvent::IsBonusRoundEvent() const {
    return !Progression.empty() && std::ranges::all_of(Progression, [](const auto& level) {
        return level->Collection && level->Collection->IsBonusRound();
    });
}

Ref<ActivateZidorPassEffect> ProtoScheduledEvent::GetActiveZidorPassEffect() const {
    for (const Ref<ProtoScheduledEventEffect>& effect : OnActivatedEffects)
        if (const auto pass = effect.As<ActivateZidorPassEffect>()) return pass;
    return {};
}

std::vector<ProtoRef<ProtoTacticalOffer>> ProtoScheduledEvent::GetActiveOfferIncluded() const {
    std::vector<ProtoRef<ProtoTacticalOffer>> offers;
    for (const Ref<ProtoScheduledEventEffect>& effect : OnActivatedEffects)
        if (const auto offer = effect.As<ActivateTacticalOfferEffect>()) offers.push_back(offer->Offer());
    return offers;
}

JsonObject ProtoScheduledEvent::ToSchedulingJson() const {
    JsonObject json{{"name", ProtoPath()}, {"cat", cSchedulingCategory}};
    json.Set("desc", AdminData->Description.empty() ? JsonValue() : JsonValue(AdminData->Description));
    if (const JsonObject values = AdminData->ValuesToSchedulingJson(); !values.IsEmpty()) json.Set("values", values);
    return json;
}

} // namespace Brackwen::Sim::Proto
