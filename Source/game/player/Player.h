#pragma once
// Who the player is, and how far they have come.
//
//     sim->Player()->QzID()                     // the id on the server; -1 if there is none
//     sim->Player()->SetXP(sim->Player()->XP() + 50);              // publishes PlayerLevelUpEvent if that is enough
//     TextOf(sim->Player()->Title())                               // "Lucky Dauber"
//
// A PublishSocialPlayerEvent means that the profile which others see has to be published again.
#include "game/player/PlayerEvents.h"
#include "game/player/ProtoPlayer.h"
#include "game/shared/BackendRequests.h"
#include "simulation/SimObject.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim::Meta {

enum class AppReviewState : int32_t {
    NotEligibleToShow,
    MeetsAppReviewRequirement,
    ShouldShowAppReview,
    ClosedAppReview,
    AcknowledgedAppReview,
};
void Describe(DescriptionOf<AppReviewState>& type);

// Whether, and when, the player is asked to review the game.
struct PlayerAppReview {
    AppReviewState State = AppReviewState::NotEligibleToShow;
    int32_t CloseCount = 0;
    SimTime LastClosed, NextShowTime;
    std::vector<std::string> Reasons; // why the player may be asked; each once

    static void Describe(DescriptionOf<PlayerAppReview>& type);
};

struct PlayerPortrait {
    int32_t PortraitKey, BadgeKey, FrameKey; // ids of portrait options
    bool BadgeSet = false;                   // whether the badge is shown

    PlayerPortrait();
    static void Describe(DescriptionOf<PlayerPortrait>& type);
};

class Player final : public SimObject {
public:
    using TitleRef = ProtoRef<ProtoPlayerTitleOption>;
    static constexpr std::string_view LogChannel = "Player";
    static constexpr int32_t cMaxLevelWithoutContent = 500;
    // When the level table changes, players keep their level, and are put this many percent of the way to the next one.
    static constexpr int32_t XP_BOOST_PERCENT = 99;

    explicit Player(int64_t qzID = -1) : _qzid(qzID) {}
    static void Describe(DescriptionOf<Player>& type);

    int64_t QzID() const noexcept { return _qzid; }
    void SetQzID(int64_t qzID);
    bool IsOnWhiteList() const;     // whether the content "misc" lists the player
    Ref<ProtoPlayer> Proto() const; // null without content

    std::string Name() const { return IsNameSet() ? _name : _defaultName; }
    const std::string& DefaultName() const noexcept { return _defaultName; }
    bool IsNameSet() const noexcept { return !_name.empty(); }
    void SetName(std::string name);

    TitleRef PreTitleRef() const;
    TitleRef PostTitleRef() const;
    static std::string GetTitleText(const TitleRef& before, const TitleRef& after); // empty unless both are known
    std::string Title() const { return GetTitleText(PreTitleRef(), PostTitleRef()); }
    void SetTitle(const TitleRef& preTitle, const TitleRef& postTitle); // replaces unknown titles with the default ones

    const PlayerPortrait& Portrait() const noexcept { return _portrait; }
    void SetPortraitOptions(PlayerPortrait portrait);
    const std::string& FacebookProfileImg() const noexcept { return _facebookProfileImg; }
    void SetFacebookProfileImg(std::string image);

    int32_t Level() const noexcept { return _cachedLevel; }
    int32_t XP() const noexcept { return _xp; }
    int32_t MaxLevel() const;
    FixedPointNumber XPProgression() const { return _xpProgression.value_or(FixedPointNumber()); }
    int32_t SetXP(int32_t value); // clamped to the XP of the last level; returns the new level
    void SetLevel(int32_t value);
    // Computes the level from the XP. If the level table has changed, adapts the XP instead, so that the player keeps
    // the level. Changes without a new LevelProgressionVersion are only noticed if `updateOnStart` is true.
    void UpdatePlayerLevel(bool updateOnStart);
    void RemapXP(int32_t level, float progress); // for data of older versions, which counted levels differently
    void DEBUG_SetToAlmostNextLevel();

    ScoreboardHashMods GetScoreboardEntryHashMods() const; // how scoreboards show the player

    std::string Language;
    bool NameReservationExpired = false;
    int32_t LastSeenLevelUpEvent = 1;
    PlayerAppReview AppReview;
    int32_t PlayedCardNumberInDay = 0;
    SimTime PlayedCardNumberResetTime;

protected:
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    // For content.
    int32_t TotalStarLevel() const; // the player's stars in all adventures, and the maximum that can be won there
    int32_t TotalMaxStarLevel() const;
    AppReviewState StateOfAppReview() const { return AppReview.State; }
    int32_t AppReviewCloseCount() const { return AppReview.CloseCount; }
    SimTime AppReviewNextShowTime() const { return AppReview.NextShowTime; }
    const std::vector<std::string>& ShowAppReviewReason() const { return AppReview.Reasons; }
    int32_t PortraitKey() const { return _portrait.PortraitKey; }
    int32_t BadgeKey() const { return _portrait.BadgeKey; }
    bool BadgeSet() const { return _portrait.BadgeSet; }
    int32_t FrameKey() const;

    void SetDefaultName();
    TitleRef OrDefault(const TitleRef& title, int32_t defaultID) const;

    int64_t _qzid;
    std::string _name, _defaultName;
    TitleRef _preTitleRef, _postTitleRef;
    PlayerPortrait _portrait;
    std::string _facebookProfileImg;
    int32_t _cachedLevel = 1;
    int32_t _xp = 0;
    int32_t _levelProgressionVersion = 0;
    std::optional<FixedPointNumber> _xpProgression; // the part of the way to the next level
};

} // namespace Brackwen::Sim::Meta
