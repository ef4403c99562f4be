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
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

CONTENT(ProtoScheduledEventsType, Category("scheduled_events_type"))

COMPONENT(EventProgressLevel,
          b.Field("ProgressIndex", &EventProgressLevel::ProgressIndex).Mark(Serialization::SerializedField()),
          KEY(ProgressRequired, "progress_required"), KEY(GroupIndex, "group_index"), KEY(GroupColor, "group_color"),
          KEY(TurnInSound, "turn_in_sound"), KEY(Collection, "collection").Resolved(), KEY(ImageFields, "images"),
          KEY(Rewards, "rewards").Validated())

void ProtoScheduledEvent::Describe(DescriptionOf<ProtoScheduledEvent>& type) {
    ProtoDescription b(type);
    b.Category("scheduled_events");
    KEY(AdminData, "admin").Validated();
    KEY(Requirement, "requirement").Validated();
    KEY(EventStartToaster, "start_toaster").Resolved();
    KEY(EventEndToaster, "end_toaster").Resolved();
    KEY(HUDData, "hud_data").Resolved();
    KEY(Quests, "quests").Resolved();
    KEY(Boosted, "boosted");
    KEY(PassPointBoosted, "pass_point_boosted");
    KEY(BoostInfoPageCooldown, "boost_info_page_cooldown");
    KEY(IsRollingOffer, "rolling_offer");
    KEY(Duration, "duration");
    KEY(SeasonId, "season_id");
    KEY(Segment, "segment");
    KEY(EventType, "event_type").Resolved();
    KEY(Rooms, "rooms").Validated();
    KEY(PreplacedPowerups, "preplaced_powerups").Validated();
    KEY(PowerupMultipliers, "powerup_multipliers").Validated();
    KEY(Collectibles, "collectibles").Resolved();
    KEY(ProgressResource, "progress_resource").Resolved();
    KEY(SweepstakesResource, "sweepstakes_resource").Resolved();
    KEY(TieProgressToCollectionLevel, "tie_progress_to_collection_level");
    KEY(Progression, "progression").Validated();
    KEY(Popups, "active_pop_ups").Resolved();
    KEY(OnActivatedEffects, "on_activated_effects").Validated();
    KEY(OnDeactivatedEffects, "on_deactivated_effects").Validated();
    KEY(OnSkippedEffects, "on_skipped_effects").Validated();
    KEY(OnUnscheduledEffects, "on_unscheduled_effects").Validated();
    KEY(ActivationTriggers, "activation_triggers").Validated();
    KEY(DeactivationTriggers, "deactivation_triggers").Validated();
    KEY(IgnoreSchedule, "ignore_schedule");
    b.Property("HasCollectibles", &ProtoScheduledEvent::HasCollectibles);
    b.Property("IsBonusRoundEvent", &ProtoScheduledEvent::IsBonusRoundEvent);
    b.Property("IsZidorPassEvent", &ProtoScheduledEvent::IsZidorPassEvent);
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
    // Rooms know the event that brings players there.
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
