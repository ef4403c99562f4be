#pragma once
// The public profile of a player. Other players see it in member lists, on scoreboards, in rooms and in the chat. The
// server publishes profiles, and clients fetch them.
//
//     const auto profile = SocialPlayerProfile::CreateFromDictionary(json, resolver);
//     const auto own = SocialPlayerProfile::FromPlayer(*sim->Player(), sim->Stats()->Stats(), badges);
//
// BotProfiles.h creates profiles for bots.
#include "game/player/PortraitItems.h"
#include "game/stats/StatTracker.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

#include <optional>

namespace Brackwen::Sim::Proto {

class ProtoPlayerTitleOption;

// "social_player": {"expire_time": "5m"}
class ProtoSocialPlayer final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSocialPlayer>& type);

    TimeSpan CacheExpireyTime; // how long clients cache a player's profile
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class Player;

class SocialPlayerBase : public Object {
public:
    enum class eDetailLevel : int32_t { Light, Profile, Invalid };

    explicit SocialPlayerBase(std::optional<int64_t> qzid = {}) : _qzid(qzid) {}
    static void Describe(DescriptionOf<SocialPlayerBase>& type);
    static Ref<SocialPlayerBase> CreateFromDictionary(const JsonObject& data);

    int64_t Qzid() const noexcept { return _qzid.value_or(0); }
    bool IsFake() const noexcept { return !_qzid; } // true if the data had no id
    int32_t CompareTo(const SocialPlayerBase* other) const;

protected:
    void LoadID(const JsonObject& data);

private:
    std::optional<int64_t> _qzid;
};
void Describe(DescriptionOf<SocialPlayerBase::eDetailLevel>& type);

class SocialPlayerProfile final : public SocialPlayerBase {
public:
    using TitleRef = ProtoRef<ProtoPlayerTitleOption>;
    using StatItems = Dictionary<std::string, StatTracker::StatItem>;

    using SocialPlayerBase::SocialPlayerBase;
    static void Describe(DescriptionOf<SocialPlayerProfile>& type);

    // Throws if a value can't be converted, for instance a string to a number. Unknown titles and stats are ignored.
    static Ref<SocialPlayerProfile> CreateFromDictionary(const JsonObject& data, IProtoResolver& resolver);
    static Ref<SocialPlayerProfile> FromPlayer(const Player& player, StatItems stats,
                                               const PortraitItemInventory::PortraitItems& badges);

    DateTime LastLogin;
    std::string Name, CatchPhrase, GroupId, GroupName, Language; // the group is the player's club
    int32_t Level = 1;
    int32_t PortraitKey = 0;         // the id of a portrait option, like BadgeKey and FrameKey
    std::string FacebookPortraitUrl; // displayed instead of the portrait
    int32_t BadgeKey = 0, FrameKey = 0;
    bool BadgeSet = false, FrameSet = false;
    std::string Rank;
    TitleRef PreTitle, PostTitle;
    StatItems Stats;
    std::vector<std::string> Badges; // the content paths of the player's badges
};

} // namespace Brackwen::Sim::Meta
