#pragma once
// The player's identity, public profile and level.
//
//     sim->Player()->QzID()                     // id on the server, or -1 if there is none
//     sim->Player()->SetXP(sim->Player()->XP() + 50);              // may publish PlayerLevelUpEvent
//     TextOf(sim->Player()->Title())                               // "Lucky Dauber"
//
// PublishSocialPlayerEvent indicates that the player's public profile has changed and must be published again.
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

// Tracks whether and when the player is asked to review the app.
struct PlayerAppReview {
    AppReviewState State = AppReviewState::NotEligibleToShow;
    int32_t CloseCount = 0;
    SimTime LastClosed, NextShowTime;
    std::vector<std::string> Reasons; // reasons for asking the player, without duplicates

    static void Describe(DescriptionOf<PlayerAppReview>& type);
};

struct PlayerPortrait {
    int32_t PortraitKey, BadgeKey, FrameKey; // ids of ProtoPortraitOptions
    bool BadgeSet = false;                   // whether the badge is shown

    PlayerPortrait();
    static void Describe(DescriptionOf<PlayerPortrait>& type);
};

class Player final : public SimObject {
public:
    using TitleRef = ProtoRef<ProtoPlayerTitleOption>;
    static constexpr std::string_view LogChannel = "Player";
    static constexpr int32_t cMaxLevelWithoutContent = 500;
    // When LevelProgressionVersion increases, players keep their level, and their progress to the next level is set to
    // this percentage.
    static constexpr int32_t XP_BOOST_PERCENT = 99;

    explicit Player(int64_t qzID = -1) : _qzid(qzID) {}
    static void Describe(DescriptionOf<Player>& type);

    int64_t QzID() const noexcept { return _qzid; }
    void SetQzID(int64_t qzID);
    bool IsOnWhiteList() const;     // whether "misc" in the content lists the player
    Ref<ProtoPlayer> Proto() const; // null if there is no content

    std::string Name() const { return IsNameSet() ? _name : _defaultName; }
    const std::string& DefaultName() const noexcept { return _defaultName; }
    bool IsNameSet() const noexcept { return !_name.empty(); }
    void SetName(std::string name);

    TitleRef PreTitleRef() const;
    TitleRef PostTitleRef() const;
    static std::string GetTitleText(const TitleRef& before, const TitleRef& after); // empty if either title is unknown
    std::string Title() const { return GetTitleText(PreTitleRef(), PostTitleRef()); }
    void SetTitle(const TitleRef& preTitle, const TitleRef& postTitle); // replaces unknown titles with the defaults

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
    // Computes the level from the XP. If the level table has changed, adjusts the XP instead, so that the player keeps
    // the level. Table changes without a new LevelProgressionVersion are only detected if `updateOnStart` is true.
    void UpdatePlayerLevel(bool updateOnStart);
    void RemapXP(int32_t level, float progress); // converts data from older versions, which counted levels differently
    void DEBUG_SetToAlmostNextLevel();

    ScoreboardHashMods GetScoreboardEntryHashMods() const; // the player's data on scoreboards

    std::string Language;
    bool NameReservationExpired = false;
    int32_t LastSeenLevelUpEvent = 1;
    PlayerAppReview AppReview;
    int32_t PlayedCardNumberInDay = 0;
    SimTime PlayedCardNumberResetTime;

protected:
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    // For expressions in the content.
    int32_t TotalStarLevel() const; // total stars in all adventures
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
    std::optional<FixedPointNumber> _xpProgression; // progress to the next level: 0 to 1
};

} // namespace Brackwen::Sim::Meta
