#include "game/clubs/SocialPlayerProfile.h"

#include "content/IProtoResolver.h"
#include "content/ProtoDescription.h"
#include "content/compiler/ProtoIDGen.h"
#include "core/config/Json.h"
#include "core/helpers/UntypedData.h"
#include "game/player/Player.h"
#include "runtime/time/SystemClock.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoSocialPlayer, Instance("social_player"), QZ_KEY(CacheExpireyTime, "expire_time"))

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

void Describe(DescriptionOf<SocialPlayerBase::eDetailLevel>& type) {
    using Self = SocialPlayerBase::eDetailLevel;
    type.Inside<SocialPlayerBase>();
    QZ_ENUMERATORS(Light, Profile, Invalid)
}

void SocialPlayerBase::Describe(DescriptionOf<SocialPlayerBase>& type) {
    using Self = SocialPlayerBase;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _qzid)
    type.Property("Qzid", &Self::Qzid);
    type.Property("IsFake", &Self::IsFake);
}

void SocialPlayerProfile::Describe(DescriptionOf<SocialPlayerProfile>& type) {
    using Self = SocialPlayerProfile;
    type.Base<SocialPlayerBase>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, LastLogin, Name, CatchPhrase, GroupId, GroupName, Language, Level, PortraitKey,
            FacebookPortraitUrl, BadgeKey, FrameKey, BadgeSet, FrameSet, Rank, PreTitle, PostTitle, Stats, Badges)
}

void SocialPlayerBase::LoadID(const JsonObject& data) {
    if (data.Contains("id")) _qzid = GetAndConvert<int64_t>(data, "id");
}

Ref<SocialPlayerBase> SocialPlayerBase::CreateFromDictionary(const JsonObject& data) {
    auto player = New<SocialPlayerBase>();
    player->LoadID(data);
    return player;
}

int32_t SocialPlayerBase::CompareTo(const SocialPlayerBase* other) const {
    if (!other) return 1;
    return Qzid() < other->Qzid() ? -1 : Qzid() > other->Qzid();
}

static SocialPlayerProfile::StatItems ReadStats(const JsonValue& json, IProtoResolver& resolver) {
    SocialPlayerProfile::StatItems stats;
    const auto* entries = json.TryAs<JsonObject>();
    if (!entries) return stats;
    for (const auto& [key, entry] : *entries) {
        if (!entry.Is<JsonObject>()) continue;
        const auto path = Json::GetValue<std::string>(entry, "proto_path");
        const auto stat = resolver.GetOrDefaultByID<ProtoStat>(Proto::ProtoIDGen::FromPath(path));
        if (stat) stats.Add(key, {stat, Json::GetValue<int32_t>(entry, "value")});
    }
    return stats;
}

Ref<SocialPlayerProfile> SocialPlayerProfile::CreateFromDictionary(const JsonObject& data, IProtoResolver& resolver) {
    auto profile = New<SocialPlayerProfile>();
    const auto read = [&]<class T>(std::string_view key, T& field) {
        if (data.Contains(key)) field = GetAndConvert<T>(data, key);
    };
    const auto readTitle = [&](std::string_view key, TitleRef& field) {
        // A patch may have removed a title that a player still has.
        if (data.Contains(key))
            field = resolver.GetOrDefaultByID<ProtoPlayerTitleOption>(GetAndConvert<int32_t>(data, key));
    };
    profile->LoadID(data);
    profile->LastLogin = data.Contains("timestamp")
                             ? DateTime::FromUnixMilliseconds(GetAndConvert<int64_t>(data, "timestamp"))
                             : SystemClock::Now();
    read("name", profile->Name);
    readTitle("pre_title", profile->PreTitle);
    readTitle("post_title", profile->PostTitle);
    read("rank", profile->Rank);
    read("group_id", profile->GroupId);
    read("group_name", profile->GroupName);
    read("language", profile->Language);
    read("portrait_key", profile->PortraitKey);
    read("facebook_portrait_url", profile->FacebookPortraitUrl);
    read("badge_key", profile->BadgeKey);
    read("frame_key", profile->FrameKey);
    read("badge_set", profile->BadgeSet);
    read("level", profile->Level);
    profile->Stats = ReadStats(data["stats"], resolver);
    if (auto badges = Json::GetValueAsList<std::string>(data, "badges")) profile->Badges = std::move(*badges);
    return profile;
}

Ref<SocialPlayerProfile> SocialPlayerProfile::FromPlayer(const Player& player, StatItems stats,
                                                         const PortraitItemInventory::PortraitItems& badges) {
    auto profile = New<SocialPlayerProfile>(player.QzID());
    const PlayerPortrait& portrait = player.Portrait();
    profile->LastLogin = SystemClock::Now();
    profile->Name = player.Name();
    profile->PreTitle = player.PreTitleRef();
    profile->PostTitle = player.PostTitleRef();
    profile->Language = player.Language;
    profile->PortraitKey = portrait.PortraitKey;
    profile->FacebookPortraitUrl = player.FacebookProfileImg();
    profile->BadgeKey = portrait.BadgeKey;
    profile->FrameKey = portrait.FrameKey;
    profile->BadgeSet = portrait.BadgeSet;
    profile->Level = player.Level();
    for (const auto& [name, stat] : stats)
        if (stat.Proto) profile->Stats.Add(name, stat); // skips stats that a patch has removed
    for (const Ref<PortraitItem>& badge : badges) profile->Badges.emplace_back(badge->ProtoRef->ProtoPath());
    return profile;
}

} // namespace Brackwen::Sim::Meta
