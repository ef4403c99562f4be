#include "game/clubs/ProtoGuild.h"

#include "game/clubs/Guild.h"
#include "game/player/PortraitItems.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoLeague, Category("leagues"), KEY(Name, "name"), KEY(SubTierName, "sub_tier_name"), KEY(Icon, "icon"),
        KEY(PortraitFrame, "portrait_frame"))

void ProtoGuild::Describe(DescriptionOf<ProtoGuild>& type) {
    ProtoDescription b(type);
    b.Instance("guild");
    KEY(DefaultName, "default_name");
    KEY(DefaultSearchCriteria, "default_search_criteria");
    KEY(MaxMembers, "max_members");
    KEY(MinNameLength, "min_name_length");
    KEY(MaxNameLength, "max_name_length");
    KEY(MinDescriptionLength, "min_description_length");
    KEY(MaxDescriptionLength, "max_description_length");
    KEY(MinMotdLength, "min_motd_length");
    KEY(MaxMotdLength, "max_motd_length");
    KEY(UnlockLevel, "unlock_level");
    KEY(CreationCost, "creation_cost");
    KEY(RenameCost, "rename_cost");
    KEY(TimeToLive, "time_to_live");
    KEY(SampleTimeToLive, "sample_time_to_live");
    KEY(DefaultInsigniaPattern, "default_insignia_pattern");
    KEY(DefaultInsigniaEmblem, "default_insignia_emblem");
    KEY(DefaultInsigniaColor, "default_insignia_color");
    KEY(PlayFrequencies, "play_frequencies");
    KEY(PrivacyOptions, "privacy_options");
    KEY(NationalityOptions, "nationality_options");
    KEY(LevelRequiredOptions, "level_required_options");
    KEY(Leagues, "leagues");
    KEY(StartingLeagueIndex, "starting_league_index");
}

Ref<ProtoLeague> ProtoGuild::GetProtoLeague(int32_t index) const {
    return HasLeague(index) ? Leagues[static_cast<size_t>(index)].Proto() : nullptr;
}

} // namespace Brackwen::Sim::Proto
