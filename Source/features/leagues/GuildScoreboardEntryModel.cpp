#include "features/leagues/GuildScoreboardEntryModel.h"

#include "game/clubs/ProtoGuild.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(GuildScoreboardEntryModel, NamedModelCollection, Rank, Score, GuildName, GuildLeaderName, LeagueName,
               LeagueIcon, ScoreIcon, IsMyGuild, TopContributorPlayerPortrait)

void GuildScoreboardEntryModel::Set(const GuildScoreboardEntry& entry, const std::string& scoreIcon, bool isMyGuild,
                                    const SocialPlayerProfile* topContributor) {
    ScoreboardEntry = entry;
    Rank->Set(entry.Rank);
    Score->Set(entry.Score);
    GuildName->Set(entry.GuildName);
    GuildLeaderName->Set(entry.LeaderName);
    const auto league = _rules->GetProtoLeague(entry.LeagueIndex);
    LeagueName->Set(league ? TextOf(league->Name) : "");
    LeagueIcon->Set(league ? league->Icon : "");
    ScoreIcon->Set(scoreIcon);
    IsMyGuild->Set(isMyGuild);
    if (topContributor && topContributor->PortraitKey != 0)
        TopContributorPlayerPortrait->Set(PlayerPortraitModel::PictureOf(*_content, topContributor->PortraitKey),
                                          PlayerPortraitModel::PictureOf(*_content, topContributor->BadgeKey),
                                          PlayerPortraitModel::PictureOf(*_content, topContributor->FrameKey), false);
    else
        TopContributorPlayerPortrait->Set("", "", "", false);
}

} // namespace Brackwen::Client
