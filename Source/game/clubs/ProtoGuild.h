#pragma once
// Content settings for clubs: the limits for texts, the options that members can choose from, and the ladder of
// leagues.
//
//     "guild": {"min_name_length": 3, "max_name_length": 20, "max_members": 30, "time_to_live": "30d",
//               "privacy_options": ["Public", "Private"], "leagues": ["leagues.bronze", "leagues.silver"]}
//
//     club->Proto()->GetProtoLeague(club->Descriptor.LeagueIndex)             // null if the index is out of range
#include "content/Names.h"
#include "content/compiler/InterpolatedLocString.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Meta {
class Guild;
}

namespace Brackwen::Sim::Proto {

class ProtoPortraitOption;

class ProtoLeague final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoLeague>& type);

    Ref<LocalizedString> Name, SubTierName;
    std::string Icon;
    ProtoRef<ProtoPortraitOption> PortraitFrame; // for members of clubs in this league
};

// The content contains a single ProtoGuild, named "guild".
class ProtoGuild final : public ProtoObject {
public:
    using Text = Ref<InterpolatedLocStringOf<Guild>>;

    static void Describe(DescriptionOf<ProtoGuild>& type);

    Ref<ProtoLeague> GetProtoLeague(int32_t index) const;
    bool HasLeague(int32_t index) const { return index >= 0 && index < static_cast<int32_t>(Leagues.size()); }

    Text DefaultName, DefaultSearchCriteria;
    int32_t MinNameLength = 0, MaxNameLength = 0;
    int32_t MinDescriptionLength = 0, MaxDescriptionLength = 0;
    int32_t MinMotdLength = 0, MaxMotdLength = 0;
    int32_t MaxMembers = 0;
    int32_t UnlockLevel = 0;
    TimeSpan TimeToLive;                  // how long a club exists without visits by members
    TimeSpan SampleTimeToLive;            // how long players can find a club after it was published
    std::string CreationCost, RenameCost; // only displayed; the commands define the actual costs
    std::string DefaultInsigniaPattern, DefaultInsigniaEmblem, DefaultInsigniaColor;
    Array<std::string> PlayFrequencies, PrivacyOptions, LevelRequiredOptions, NationalityOptions;
    Array<ProtoRef<ProtoLeague>> Leagues; // from lowest to highest
    int32_t StartingLeagueIndex = 0;
};

} // namespace Brackwen::Sim::Proto
