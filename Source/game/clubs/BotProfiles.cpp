#include "game/clubs/BotProfiles.h"

#include "content/IProtoResolver.h"
#include "content/compiler/ProtoIDGen.h"
#include "core/random/LCGRandom.h"
#include "game/HardCodedProtoIDs.h"
#include "game/player/ProtoPlayer.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/zidor/room/bots/FakeNameGenerator.h"
#include "simulation/random/LCGRandomAdapter.h"
#include "simulation/random/RandomPicks.h"

namespace Brackwen::Sim::Meta {

namespace IDs = HardCodedProtoIDs;
// Names in the content category "portrait_options".
static constexpr std::string_view cPortraits[] = {"female_1", "female_2", "female_3", "female_4",
                                                  "female_5", "female_6", "male_1",   "male_2",
                                                  "male_3",   "male_4",   "male_5",   "male_6"};
static constexpr std::string_view cBadges[] = {"badge_1", "badge_2", "badge_3", "badge_4",  "badge_5", "badge_6",
                                               "badge_7", "badge_8", "badge_9", "badge_10", "badge_11"};
static constexpr std::string_view cFrames[] = {"frame_default", "frame_1", "frame_league_bronze"};

template<class List> static auto Pick(const List& list, IRandomNumberGenerator& random) {
    return list[static_cast<size_t>(random.Range(0, static_cast<int32_t>(std::size(list)) - 1))];
}
static int32_t PickOption(std::span<const std::string_view> names, IRandomNumberGenerator& random) {
    return Proto::ProtoIDGen::FromPath("portrait_options." + std::string(Pick(names, random)));
}
static Ref<ProtoPlayerTitleOption> PickTitle(const std::vector<Ref<ProtoPlayerTitleOption>>& titles,
                                             IRandomNumberGenerator& random) {
    return titles.empty() ? nullptr : Pick(titles, random);
}

BotProfileGenerator::BotProfileGenerator(Ref<IProtoResolver> content, int64_t pictureSeed)
    : _content(std::move(content)) {
    const auto titles = _content->GetOrDefaultByID<ProtoCollection<ProtoPlayerTitleOption>>(IDs::PlayerTitleOptions);
    if (titles)
        for (const Ref<ProtoPlayerTitleOption>& title : *titles)
            (title->TitleType == ProtoPlayerTitleOption::ePlayerTitleOptionType::Pre ? _preTitles : _postTitles)
                .push_back(title);
    const auto& settings = *_content->GetByID<ProtoMiscellaneous>(IDs::Misc)->BotProfileConfig;
    for (int32_t index = 0; index < settings.BotPicIndexMax; ++index)
        _pictures.push_back(settings.BotPicIndexMin + index);
    LCGRandomAdapter order(New<LCGRandom>(pictureSeed));
    Shuffle(order, _pictures);
}

Ref<SocialPlayerProfile> BotProfileGenerator::CreateFakeProfile(int64_t qzid, IRandomNumberGenerator& random,
                                                                DateTime now) {
    auto profile = New<SocialPlayerProfile>(qzid);
    profile->Name = Vintrel::Sim::ZidorSim::FakeNameGenerator::Generate(random);
    profile->LastLogin = now - TimeSpan::FromMinutes(random.Range(15, 720));
    profile->PreTitle = PickTitle(_preTitles, random);
    profile->PostTitle = PickTitle(_postTitles, random);
    profile->Level = random.Range(1, 10);
    profile->BadgeKey = PickOption(cBadges, random);
    profile->FrameKey = PickOption(cFrames, random);
    AddRandomFakePortrait(*profile, random);
    return profile;
}

void BotProfileGenerator::AddRandomFakePortrait(SocialPlayerProfile& profile, IRandomNumberGenerator& random) {
    const Look* look = _looks.Find(profile.Name);
    if (!look) look = &_looks.Add(profile.Name, DrawLook(random));
    profile.PortraitKey = look->portraitKey;
    profile.FacebookPortraitUrl = look->picture;
}

BotProfileGenerator::Look BotProfileGenerator::DrawLook(IRandomNumberGenerator& random) {
    const auto& settings = *_content->GetByID<ProtoMiscellaneous>(IDs::Misc)->BotProfileConfig;
    const FixedPointNumber chance = random.RangeCanonical(FixedPointNumber(0), FixedPointNumber(1));
    if (chance >= settings.BotPicRatio || _pictures.empty()) return {PickOption(cPortraits, random), {}};
    const int32_t picture = _pictures.front();
    _pictures.pop_front();
    return {IDs::DefaultPortraitKey, Format(settings.BotPicUrlTemplate, picture)};
}

} // namespace Brackwen::Sim::Meta
