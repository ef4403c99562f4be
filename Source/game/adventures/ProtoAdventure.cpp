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

QZ_CONTENT_PART(DecayResetItem, QZ_KEY(Resource, "resource"), QZ_KEY(Amount, "amount"))
QZ_CONTENT_PART(
    RankData,
    QZ_KEY(RankUpCollection, "rank_up_collection").Required("Each rank_data must have a rank_up_collection defined."),
    QZ_KEY(DecayTime, "decay_time"), QZ_KEY(DecayResetItems, "decay_reset_items"))

void ProtoAdventurePoint::Describe(DescriptionOf<ProtoAdventurePoint>& type) {
    ProtoDescription b(type);
    b.Category("adventure_points");
    QZ_KEY(ProtoRooms, "rooms");
    QZ_KEY(FriendlyName, "friendly_name").Translated();
    QZ_KEY(Background, "background");
    QZ_KEY(Required, "required");
    QZ_KEY(Hidden, "hidden");
    QZ_KEY(MaxCompletions, "max_completions");
    QZ_KEY(UnlockRequirements, "unlock_requirements").Validated();
    QZ_KEY(HighlightRequirements, "highlight_requirements").Validated();
    QZ_KEY(LockedTemplate, "locked_template").Required("ProtoAdventurePoint must have a locked_template defined.");
    QZ_KEY(LevelTemplates, "level_templates")
        .Required("ProtoAdventurePoint must have at least one entry in level_templates.");
    QZ_KEY(Rewards, "rewards").Validated();
    QZ_KEY(PerRankData, "rank_data")
        .Required("ProtoAdventurePoint must have at least one entry in rank_data.")
        .Validated();
    QZ_KEY(DefaultBetLevel, "default_bet_level");
    b.Property("CanBeCompleted", &ProtoAdventurePoint::CanBeCompleted);
    b.Property("Name", &ProtoAdventurePoint::Name);
    b.Property("MaxStars", &ProtoAdventurePoint::MaxStars);
    b.Method("GetRankData", &ProtoAdventurePoint::GetRankData, {"stars"});
}

void ProtoAdventurePoint::Validate(IValidationServices& services) {
    if (MaxCompletions < 0)
        services.RecordError("ProtoAdventurePoint cannot have MaxCompletions set to a negative value.");
    if (Required && MaxCompletions == 0)
        services.RecordError("ProtoAdventurePoint cannot be required if MaxCompletions is 0.");
    ProtoObject::Validate(services);
}

void ProtoAdventure::Describe(DescriptionOf<ProtoAdventure>& type) {
    ProtoDescription b(type);
    b.Category("adventures");
    QZ_KEY(FriendlyName, "friendly_name");
    QZ_KEY(Description, "description");
    QZ_KEY(Icon, "icon");
    QZ_KEY(Type, "type");
    QZ_KEY(ActivateOnStart, "activate_on_start");
    QZ_KEY(ToasterOnStart, "toaster_on_start");
    QZ_KEY(OnStartToasterMessage, "on_start_toaster_message");
    QZ_KEY(Priority, "priority");
    QZ_KEY(UnlockRequirements, "unlock_requirements").Validated();
    QZ_KEY(CompleteRequirements, "complete_requirements").Validated();
    QZ_KEY(Rewards, "rewards").Validated();
    QZ_KEY(Points, "points").Required("ProtoAdventure must define at least one ProtoAdventurePoint.");
    QZ_KEY(FTUEOnActivate, "ftue_on_activate").Resolved();
    QZ_KEY(CameraMoveTimePerCasino, "camera_move_time_per_casino");
    QZ_KEY(DefaultCasinoIndex, "default_casino_index");
}

void ProtoAdventure::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (!Points.empty() && std::ranges::none_of(Points, [](const auto& point) { return point && point->Required; }))
        services.RecordError("ProtoAdventure must define at least one <b>required</b> ProtoAdventurePoint.");
}

QZ_CONTENT(ProtoStateDefinitions, Category("state_definitions"), QZ_KEY(LootTable, "loot_table").Validated(),
           QZ_KEY(ActiveAdventures, "unlocked_adventures").Resolved(),
           QZ_KEY(CompletedAdventures, "completed_adventures").Resolved(),
           QZ_KEY(CompletedAdventurePoints, "completed_adventure_points").Resolved())

} // namespace Brackwen::Sim::Proto
