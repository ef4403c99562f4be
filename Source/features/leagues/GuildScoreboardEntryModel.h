#pragma once
// A club's row on the scoreboard of a league event or season.
//
//     const auto row = New<GuildScoreboardEntryModel>(*systems.Resolver, *systems.Rules);       // empty
//     row->Set(entry, event->Proto()->ScoreIcon, entry.Id == ownClub);
#include "features/people/People.h"
#include "session/Scoreboards.h"

namespace Brackwen::Client {

class GuildScoreboardEntryModel final : public NamedModelCollection {
public:
    GuildScoreboardEntryModel(const Ref<IProtoResolver>& content, const Ref<Sim::Proto::ProtoGuild>& rules)
        : _content(content), _rules(rules) {}
    static void Describe(DescriptionOf<GuildScoreboardEntryModel>& type);

    // Shows the portrait of `topContributor`, the member with the highest contribution, or no portrait if it is null.
    void Set(const GuildScoreboardEntry& entry, const std::string& scoreIcon, bool isMyGuild,
             const SocialPlayerProfile* topContributor = nullptr);

    GuildScoreboardEntry ScoreboardEntry;
    Own<IntModel> Rank, Score;
    Own<StringModel> GuildName, GuildLeaderName, LeagueName;
    Own<SpriteModel> LeagueIcon, ScoreIcon;
    Own<BoolModel> IsMyGuild;
    Own<PlayerPortraitModel> TopContributorPlayerPortrait;

private:
    const Ref<IProtoResolver> _content;
    const Ref<Sim::Proto::ProtoGuild> _rules;
};

} // namespace Brackwen::Client
