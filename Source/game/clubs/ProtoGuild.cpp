#include "game/clubs/ProtoGuild.h"

#include "game/clubs/Guild.h"
#include "game/player/PortraitItems.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoLeague, Category("leagues"), QZ_KEY(Name, "name"), QZ_KEY(SubTierName, "sub_tier_name"),
           QZ_KEY(Icon, "icon"), QZ_KEY(PortraitFrame, "portrait_frame"))

void ProtoGuild::Describe(DescriptionOf<ProtoGuild>& type) {
    using Self = ProtoGuild;
    ProtoDescription b(type);
    b.Instance("guild");
    QZ_KEY(DefaultName, "default_name");
    QZ_KEY(DefaultSearchCriteria, "default_search_criteria");
    QZ_KEY(MaxMembers, "max_members").Positive();
    QZ_KEY(MinNameLength, "min_name_length").UpTo("max_name_length");
    QZ_KEY(MaxNameLength, "max_name_length");
    QZ_KEY(MinDescriptionLength, "min_description_length").UpTo("max_description_length");
    QZ_KEY(MaxDescriptionLength, "max_description_length");
    QZ_KEY(MinMotdLength, "min_motd_length").UpTo("max_motd_length");
    QZ_KEY(MaxMotdLength, "max_motd_length");
    QZ_KEY(UnlockLevel, "unlock_level");
    QZ_KEY(CreationCost, "creation_cost").Translated();
    QZ_KEY(RenameCost, "rename_cost").Translated();
    QZ_KEY(TimeToLive, "time_to_live").Positive(); // with a lifetime of 0, the backend would delete all clubs
    QZ_KEY(SampleTimeToLive, "sample_time_to_live").Positive();
    QZ_KEY(DefaultInsigniaPattern, "default_insignia_pattern");
    QZ_KEY(DefaultInsigniaEmblem, "default_insignia_emblem");
    QZ_KEY(DefaultInsigniaColor, "default_insignia_color");
    QZ_KEY(PlayFrequencies, "play_frequencies").Translated();
    QZ_KEY(PrivacyOptions, "privacy_options").Translated();
    QZ_KEY(NationalityOptions, "nationality_options").Translated();
    QZ_KEY(LevelRequiredOptions, "level_required_options");
    QZ_KEY(Leagues, "leagues");
    QZ_KEY(StartingLeagueIndex, "starting_league_index");
    QZ_EACH(QZ_METHOD, GetProtoLeague)
}

Ref<ProtoLeague> ProtoGuild::GetProtoLeague(int32_t index) const {
    return HasLeague(index) ? Leagues[static_cast<size_t>(index)].Proto() : nullptr;
}

} // namespace Brackwen::Sim::Proto
