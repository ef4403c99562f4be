#include "game/player/Player.h"

#include "content/IProtoResolver.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubs/Guild.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "serialization/Markup.h"
#include "simulation/Simulation.h"

namespace Brackwen::Sim::Meta {

namespace IDs = HardCodedProtoIDs;

QZ_RECORD(PlayerLevelUpEvent, PreviousLevel)
QZ_RECORD(PlayerLevelUpEventGroup)
QZ_RECORD(PlayerNamedEvent, Name)
QZ_RECORD(PlayerTitleChangedEvent, PreTitleRef, PostTitleRef)
QZ_RECORD(PlayerPortraitChangedEvent)
QZ_RECORD(NavBarUnlockEvent, Unlocked)
QZ_RECORD(PublishSocialPlayerEvent)

QZ_ENUMERATION(AppReviewState, NotEligibleToShow, MeetsAppReviewRequirement, ShouldShowAppReview, ClosedAppReview,
               AcknowledgedAppReview)
QZ_SERIALIZED_RECORD(PlayerAppReview, State, CloseCount, LastClosed, NextShowTime, Reasons)
QZ_SERIALIZED_RECORD(PlayerPortrait, PortraitKey, BadgeKey, FrameKey, BadgeSet)

void Player::Describe(DescriptionOf<Player>& type) {
    using Self = Player;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _qzid, _name, _defaultName, _preTitleRef, _postTitleRef, _portrait,
            _facebookProfileImg, _cachedLevel, _xp, _levelProgressionVersion, _xpProgression, Language,
            NameReservationExpired, LastSeenLevelUpEvent, AppReview, PlayedCardNumberInDay, PlayedCardNumberResetTime)
    QZ_EACH(QZ_PROPERTY, QzID, IsOnWhiteList, Proto, Name, DefaultName, IsNameSet, Title, PreTitleRef, PostTitleRef,
            Portrait, Level, XP, MaxLevel, TotalStarLevel, TotalMaxStarLevel, FacebookProfileImg)
    type.Field("XpProgression", &Self::_xpProgression);
    type.Property("IsSocialPlayer", &Self::IsNameSet); // alias of IsNameSet
    // Content can also access the fields of AppReview and Portrait directly on the player.
    type.Property("AppReviewState", &Self::StateOfAppReview);
    QZ_EACH(QZ_PROPERTY, AppReviewCloseCount, AppReviewNextShowTime, ShowAppReviewReason, PortraitKey, BadgeKey,
            BadgeSet, FrameKey)
}

PlayerPortrait::PlayerPortrait()
    : PortraitKey(IDs::DefaultPortraitKey), BadgeKey(IDs::DefaultBadgeKey), FrameKey(IDs::DefaultFrameKey) {}

Ref<ProtoPlayer> Player::Proto() const {
    const Ref<Simulation> sim = Sim();
    return sim ? sim->ProtoResolver()->GetOrDefaultByID<ProtoPlayer>(IDs::Player) : nullptr;
}

void Player::OnSimChanged(const Ref<Simulation>&, const Ref<Simulation>&) {
    SetDefaultName();
    const Ref<ProtoPlayer> proto = Proto();
    if (proto && _xp == 0) _levelProgressionVersion = proto->LevelProgressionVersion; // no XP to convert
}

void Player::SetQzID(int64_t qzID) {
    _qzid = qzID;
    SetDefaultName();
}

bool Player::IsOnWhiteList() const {
    const Ref<Simulation> sim = Sim();
    const auto misc = sim ? sim->ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(IDs::Misc) : nullptr;
    return misc && std::ranges::find(misc->QzIDWhiteList, _qzid) != misc->QzIDWhiteList.end();
}

void Player::SetDefaultName() {
    if (const Ref<ProtoPlayer> proto = Proto()) _defaultName = Format(proto->DefaultName, _qzid);
}

void Player::SetName(std::string name) {
    _name = std::move(name);
    Publish(PlayerNamedEvent{_name});
}

Player::TitleRef Player::OrDefault(const TitleRef& title, int32_t defaultID) const {
    const Ref<Simulation> sim = Sim();
    return title || !sim ? title : sim->ProtoResolver()->CreateProtoRef<ProtoPlayerTitleOption>(defaultID);
}
Player::TitleRef Player::PreTitleRef() const { return OrDefault(_preTitleRef, IDs::DefaultPreTitleKey); }
Player::TitleRef Player::PostTitleRef() const { return OrDefault(_postTitleRef, IDs::DefaultPostTitleKey); }

std::string Player::GetTitleText(const TitleRef& before, const TitleRef& after) {
    return before && after ? TextOf(before->Title) + " " + TextOf(after->Title) : "";
}

void Player::SetTitle(const TitleRef& preTitle, const TitleRef& postTitle) {
    _preTitleRef = OrDefault(preTitle, IDs::DefaultPreTitleKey);
    _postTitleRef = OrDefault(postTitle, IDs::DefaultPostTitleKey);
    Publish(PlayerTitleChangedEvent{_preTitleRef, _postTitleRef});
    Publish(PublishSocialPlayerEvent());
}

void Player::SetPortraitOptions(PlayerPortrait portrait) {
    _portrait = portrait;
    if (_portrait.FrameKey == 0) _portrait.FrameKey = IDs::DefaultFrameKey;
    Publish(PlayerPortraitChangedEvent());
    Publish(PublishSocialPlayerEvent());
}

void Player::SetFacebookProfileImg(std::string image) {
    _facebookProfileImg = std::move(image);
    Publish(PublishSocialPlayerEvent());
}

int32_t Player::FrameKey() const { return _portrait.FrameKey == 0 ? IDs::DefaultFrameKey : _portrait.FrameKey; }

static Adventures::AdventureManager::StarLevels StarLevelsOf(const Player& player) {
    const auto sim = player.Sim().As<MetaSimulation>();
    return sim ? sim->AdventureManager()->GetStarLevelsAcrossAllAdventures()
               : Adventures::AdventureManager::StarLevels();
}
int32_t Player::TotalStarLevel() const { return StarLevelsOf(*this).Total; }
int32_t Player::TotalMaxStarLevel() const { return StarLevelsOf(*this).Max; }

int32_t Player::MaxLevel() const {
    const Ref<ProtoPlayer> proto = Proto();
    return proto ? proto->MaxLevel() : cMaxLevelWithoutContent;
}

int32_t Player::SetXP(int32_t value) {
    const Ref<ProtoPlayer> proto = Proto();
    value = std::min(std::max(value, 0), proto ? proto->MaxXP() : 0);
    if (value == _xp) return _cachedLevel;
    const int32_t previousLevel = _cachedLevel;
    _xp = value;
    UpdatePlayerLevel(false);
    const int32_t level = _cachedLevel; // event handlers may raise _cachedLevel further
    if (level > previousLevel) {
        const auto group = PublishGroup(PlayerLevelUpEventGroup());
        Publish(PlayerLevelUpEvent{previousLevel});
        Publish(PublishSocialPlayerEvent());
    } else if (level < previousLevel) {
        QzLogger::LogError(LogChannel, "Player down-leveled from {0} to {1}", previousLevel, level);
    }
    return level;
}

void Player::SetLevel(int32_t value) {
    const Ref<ProtoPlayer> proto = Proto();
    if (value < 1 || !proto) throw ArgumentOutOfRangeException("value");
    SetXP(proto->GetXPFor(value, {}));
    Publish(PublishSocialPlayerEvent());
}

void Player::DEBUG_SetToAlmostNextLevel() {
    if (_cachedLevel >= MaxLevel()) throw InvalidOperationException("There is no next level.");
    SetXP(Proto()->GetXPFor(_cachedLevel + 1, {}) - 1);
    Publish(PublishSocialPlayerEvent());
}

void Player::RemapXP(int32_t level, float progress) {
    const Ref<ProtoPlayer> proto = Proto();
    if (!proto) return;
    _xp = proto->GetXPFor(level, {});
    const int32_t next = proto->GetXPFor(level + 1, {});
    _xp += static_cast<int32_t>(std::min(progress, 1.0F) * static_cast<float>(next - _xp));
}

void Player::UpdatePlayerLevel(bool updateOnStart) {
    const Ref<ProtoPlayer> proto = Proto();
    if (!proto) return;
    const FixedPointNumber boost = FixedPointNumber(XP_BOOST_PERCENT) / 100;
    if (_levelProgressionVersion < proto->LevelProgressionVersion) {
        _xp = proto->GetXPFor(_cachedLevel, _xp < 1 ? FixedPointNumber::Zero : boost);
        _levelProgressionVersion = proto->LevelProgressionVersion;
    } else {
        if (updateOnStart && (_xpProgression || proto->GetLevelFromXP(_xp) != _cachedLevel))
            _xp = proto->GetXPFor(_cachedLevel, _xpProgression.value_or(boost));
        _cachedLevel = proto->GetLevelFromXP(_xp);
    }
    _xpProgression = proto->GetProgress(_cachedLevel, _xp);
}

ScoreboardHashMods Player::GetScoreboardEntryHashMods() const {
    ScoreboardHashMods mods;
    const auto set = [&](const char* key, std::string value) { mods.Add(key, {.SetValue = std::move(value)}); };
    set("qzid", std::to_string(_qzid));
    set("portrait_key", std::to_string(_portrait.PortraitKey));
    set("badge_key", _portrait.BadgeSet ? std::to_string(_portrait.BadgeKey) : "0");
    set("frame_key", std::to_string(_portrait.FrameKey));
    if (IsNameSet()) set("name", _name);
    const auto sim = Sim().As<MetaSimulation>();
    if (sim && sim->Guild() && sim->Guild()->IsValid()) set("group_name", sim->Guild()->Descriptor.Name);
    return mods;
}

} // namespace Brackwen::Sim::Meta
