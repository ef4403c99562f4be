#include "game/adventures/ProtoAdventure.h"

#include "game/MetaSimulation.h"
#include "game/adventures/Adventure.h"
#include "game/quests/StickerCollections.h"
#include "game/resources/ProtoResource.h"
#include "game/tutorial/ProtoFTUE.h"
#include "game/zidor/content/ProtoZidorRoom.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(AdventureType, Campaign)

COMPONENT(DecayResetItem, KEY(Resource, "resource"), KEY(Amount, "amount"))
COMPONENT(
    RankData,
    KEY(RankUpCollection, "rank_up_collection").Required("Each rank_data must have a rank_up_collection defined."),
    KEY(DecayTime, "decay_time"), KEY(DecayResetItems, "decay_reset_items"))

void ProtoAdventurePoint::Describe(DescriptionOf<ProtoAdventurePoint>& type) {
    ProtoDescription b(type);
    b.Category("adventure_points");
    KEY(ProtoRooms, "rooms");
    KEY(FriendlyName, "friendly_name");
    KEY(Background, "background");
    KEY(Required, "required");
    KEY(Hidden, "hidden");
    KEY(MaxCompletions, "max_completions");
    KEY(UnlockRequirements, "unlock_requirements").Validated();
    KEY(HighlightRequirements, "highlight_requirements").Validated();
    KEY(LevelTemplates, "level_templates")
        .Required("ProtoAdventurePoint must have at least one entry in level_templates.");
    KEY(LockedTemplate, "locked_template").Required("ProtoAdventurePoint must have a locked_template defined.");
    KEY(Rewards, "rewards").Validated();
    KEY(PerRankData, "rank_data")
        .Required("ProtoAdventurePoint must have at least one entry in rank_data.")
        .Validated();
    KEY(DefaultBetLevel, "default_bet_level");
    b.Property("CanBeCompleted", &ProtoAdventurePoint::CanBeCompleted);
    b.Property("Name", &ProtoAdventurePoint::Name);
    b.Property("MaxStars", &ProtoAdventurePoint::MaxStars);
    b.Method("GetRankData", &ProtoAdventurePoint::GetRankData, {"stars"});
}

void ProtoAdventurePoint::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (MaxCompletions < 0)
        services.RecordError("ProtoAdventurePoint cannot have MaxCompletions set to a negative value.");
    if (Required && MaxCompletions == 0)
        services.RecordError("ProtoAdventurePoint cannot be required if MaxCompletions is 0.");
}

void ProtoAdventure::Describe(DescriptionOf<ProtoAdventure>& type) {
    ProtoDescription b(type);
    b.Category("adventures");
    KEY(FriendlyName, "friendly_name");
    KEY(Description, "description");
    KEY(Icon, "icon");
    KEY(Type, "type");
    KEY(ActivateOnStart, "activate_on_start");
    KEY(ToasterOnStart, "toaster_on_start");
    KEY(OnStartToasterMessage, "on_start_toaster_message");
    KEY(Priority, "priority");
    KEY(UnlockRequirements, "unlock_requirements").Validated();
    KEY(CompleteRequirements, "complete_requirements").Validated();
    KEY(Rewards, "rewards").Validated();
    KEY(Points, "points").Required("ProtoAdventure must define at least one ProtoAdventurePoint.");
    KEY(FTUEOnActivate, "ftue_on_activate").Resolved();
    KEY(CameraMoveTimePerCasino, "camera_move_time_per_casino");
    KEY(DefaultCasinoIndex, "default_casino_index");
}

void ProtoAdventure::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (!Points.empty() && std::ranges::none_of(Points, [](const auto& point) { return point && point->Required; }))
        services.RecordError("ProtoAdventure must define at least one <b>required</b> ProtoAdventurePoint.");
}

CONTENT(ProtoStateDefinitions, Category("state_definitions"), KEY(LootTable, "loot_table").Validated(),
        KEY(ActiveAdventures, "unlocked_adventures").Resolved(),
        KEY(CompletedAdventures, "completed_adventures").Resolved(),
        KEY(CompletedAdventurePoints, "completed_adventure_points").Resolved())

} // namespace Brackwen::Sim::Proto
