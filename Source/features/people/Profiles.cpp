#include "features/people/Profiles.h"

#include "content/compiler/ProtoIDGen.h"
#include "game/adventures/AdventureManager.h"
#include "game/player/Player.h"

namespace Brackwen::Client {

using Sim::Meta::ePortraitOptionType;
using StatItems = SocialPlayerProfile::StatItems;

QZ_SCREEN_DATA(StatModel, NamedModelCollection, Title, Description, Value)
QZ_SCREEN_DATA(ProfileModel, NamedModelCollection, Player, Stats, Badges, BiggestCasinoWinValue, BiggestCasinoWinCasino)
QZ_SCREEN_DATA(SocialProfileModel, NamedModelCollection, Name, Username, Title, CatchPhrase, BadgesEarned, Level,
               Portrait, InGuild, Club, Stats, Badges, RecentBadges, GroupId, Language, BiggestWinIcon,
               BiggestWinAmount, BiggestWinLocation)

static std::string NumberText(int32_t number) { return LocalizedString::FormatNumber(number, false); }

StatModel::StatModel(const Sim::Meta::StatTracker::StatItem& item) : Value(NumberText(item.Value)) {
    const auto proto = item.Proto.Proto();
    if (!proto) return;
    Title->Set(TextOf(proto->FriendlyName));
    Description->Set(TextOf(proto->FriendlyDescription));
}

namespace {

// The biggest win in a single round, across all casinos in the city.
struct CasinoWin {
    int32_t chips = 0;
    std::string casino;
};
CasinoWin BestWinIn(const StatItems& stats, const MetaSimulation& city) {
    CasinoWin best;
    for (const auto& adventure : city.AdventureManager()->GetAdventures())
        for (const auto& point : adventure->GetPoints()) {
            const auto casino = point->Proto();
            const auto* won = casino ? stats.Find("casino_largest_win_" + casino->Name()) : nullptr;
            if (won && won->Value > best.chips) best = {won->Value, Translated(casino->FriendlyName)};
        }
    return best;
}

} // namespace

static Ref<PortraitOptionModel> OptionOf(const Ref<ProtoPortraitOption>& proto, const MetaSimulation& player) {
    auto option = New<PortraitOptionModel>();
    option->Set(proto, player, false);
    return option;
}

ProfileModel::ProfileModel(const Ref<MetaSimulation>& player, int32_t minimumBadgeSlots)
    : Player(New<PlayerModel>(*player)) {
    const StatItems& stats = player->Stats()->Stats();
    const auto context = New<Sim::Meta::MetaSimContext>(player);
    for (const auto& [name, item] : stats) {
        const auto proto = item.Proto.Proto();
        if (proto && proto->ShowInPlayerProfile &&
            (!proto->Requirements || proto->Requirements->CheckRequirements(context)))
            Stats->Add(New<StatModel>(item));
    }
    for (const auto& badge : player->PortraitItems()->RecentAcquired(cRecentBadges, ePortraitOptionType::Badge))
        if (const auto proto = badge->ProtoRef.Proto()) Badges->Add(OptionOf(proto, *player));
    while (Badges->Count() < minimumBadgeSlots) Badges->Add(New<PortraitOptionModel>());
    const CasinoWin best = BestWinIn(stats, *player);
    if (best.chips == 0) return;
    BiggestCasinoWinValue->Set(NumberText(best.chips));
    BiggestCasinoWinCasino->Set(best.casino);
}

Ref<PortraitOptionModel> SocialProfileModel::BadgeAt(const std::string& path) const {
    const auto proto =
        _services.Resolver->GetOrDefaultByID<ProtoPortraitOption>(Sim::Proto::ProtoIDGen::FromPath(path));
    return proto ? OptionOf(proto, *_services.Player) : nullptr;
}

void SocialProfileModel::Init(const SocialPlayerProfile& profile) {
    Name->Set(profile.Name);
    Username->Set(profile.Name);
    const auto before = profile.PreTitle.Proto(), after = profile.PostTitle.Proto();
    Title->Set(before && after ? TextOf(before->Title) + " " + TextOf(after->Title) : "");
    CatchPhrase->Set(profile.CatchPhrase);
    Level->Set(profile.Level);
    Language->Set(profile.Language);
    Portrait->Set(profile, *_services.Resolver);
    GroupId->Set(profile.GroupId);
    InGuild->Set(!profile.GroupId.empty());
    Club->Name->Set(profile.GroupName);
    Club->Id->Set(profile.GroupId);

    Stats->Clear();
    // Statistics that are meant for profiles come first, because a screen may not have space for all of them.
    for (const bool isForProfiles : {true, false})
        for (const auto& [name, item] : profile.Stats)
            if (const auto proto = item.Proto.Proto(); (proto && proto->ShowInPlayerProfile) == isForProfiles)
                Stats->Add(New<StatModel>(item));
    const CasinoWin best = BestWinIn(profile.Stats, *_services.Player);
    BiggestWinAmount->Set(NumberText(best.chips));
    BiggestWinLocation->Set(best.casino);

    Badges->Clear();
    RecentBadges->Clear();
    for (const std::string& path : profile.Badges)
        if (const auto badge = BadgeAt(path)) Badges->Add(badge);
    for (size_t i = profile.Badges.size(); i > 0 && RecentBadges->Count() < ProfileModel::cRecentBadges; --i)
        if (const auto badge = BadgeAt(profile.Badges[i - 1])) RecentBadges->Add(badge);
}

} // namespace Brackwen::Client
