#pragma once
// Commands that change the player's public profile, and commands that record what the player has seen.
#include "game/commands/SimCommand.h"
#include "game/player/Player.h"
#include "game/player/PortraitItems.h"
#include "game/player/ProtoPlayer.h"

namespace Brackwen::Sim::Meta::Commands {

class SetPlayerNameCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SetPlayerNameCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    std::string Name;
};

class SetPlayerPortraitCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SetPlayerPortraitCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    int32_t PortraitProtoID = 0, BadgeProtoID = 0, FrameProtoID = 0;
    bool HasBadgeSet = false;
};

class SetPlayerTitleCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SetPlayerTitleCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoPlayerTitleOption> PreTitleRef, PostTitleRef;
};

class SeenPortraitOptionUnlockCmd final : public MetaCommand {
public:
    explicit SeenPortraitOptionUnlockCmd(int32_t protoID = 0) : ProtoID(protoID) {}
    static void Describe(DescriptionOf<SeenPortraitOptionUnlockCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int32_t ProtoID;
};

class SeenAllPortraitOptionsUnlockCmd final : public MetaCommand {
public:
    explicit SeenAllPortraitOptionsUnlockCmd(ePortraitOptionType type = {}) : Type(type) {}
    static void Describe(DescriptionOf<SeenAllPortraitOptionsUnlockCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ePortraitOptionType Type;
};

// Records the player's response to the request for an app review. Times and counts of 0 are ignored.
class SetAppReviewStateCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SetAppReviewStateCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    AppReviewState NewAppReviewState = AppReviewState::NotEligibleToShow;
    SimTime LastClosedTime; // part of the command's format, but ignored
    SimTime NextShowTime, NextTimeResetCardCount;
    int32_t CurrentCardCount = 0; // cards played today
    bool IncrementCloseCount = false;
    int32_t CloseCount = 0;
    std::string ShowAppReviewReason;
};

// Records that the player has seen the announcement of a new level.
class SeenPlayerLevelUpCmd final : public MetaCommand {
public:
    explicit SeenPlayerLevelUpCmd(int32_t seenLevelUpEvent = 0, int32_t previousLevel = 0)
        : SeenLevelUpEvent(seenLevelUpEvent), PreviousLevel(previousLevel) {}
    static void Describe(DescriptionOf<SeenPlayerLevelUpCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int32_t SeenLevelUpEvent, PreviousLevel;
};

// Records that the player has seen the announcement of an unlocked button in the navigation bar.
class NavBarUnlockCmd final : public MetaCommand {
public:
    explicit NavBarUnlockCmd(NavBarIds navBarUnlocking = {}) : NavBarUnlocking(navBarUnlocking) {}
    static void Describe(DescriptionOf<NavBarUnlockCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    NavBarIds NavBarUnlocking;
};

class DEBUG_GainPlayerLevelCmd final : public MetaCommand {
public:
    explicit DEBUG_GainPlayerLevelCmd(int32_t levelsToGain = 0) : LevelsToGain(levelsToGain) {}
    static void Describe(DescriptionOf<DEBUG_GainPlayerLevelCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int32_t LevelsToGain; // also grants the levels' rewards; 0 sets the XP to 1 below the next level
};

} // namespace Brackwen::Sim::Meta::Commands
