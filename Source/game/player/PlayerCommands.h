#pragma once
// The commands with which players choose how others see them, and those that note what a player has seen.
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

// How the player has reacted to the request to review the game. Times and counts of 0 change nothing.
class SetAppReviewStateCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SetAppReviewStateCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    AppReviewState NewAppReviewState = AppReviewState::NotEligibleToShow;
    SimTime LastClosedTime; // sent, but ignored
    SimTime NextShowTime, NextTimeResetCardCount;
    int32_t CurrentCardCount = 0; // cards played today
    bool IncrementCloseCount = false;
    int32_t CloseCount = 0;
    std::string ShowAppReviewReason;
};

// The player has been shown a new level.
class SeenPlayerLevelUpCmd final : public MetaCommand {
public:
    explicit SeenPlayerLevelUpCmd(int32_t seenLevelUpEvent = 0, int32_t previousLevel = 0)
        : SeenLevelUpEvent(seenLevelUpEvent), PreviousLevel(previousLevel) {}
    static void Describe(DescriptionOf<SeenPlayerLevelUpCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int32_t SeenLevelUpEvent, PreviousLevel;
};

// The player has been shown that a button of the navigation bar is open.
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

    int32_t LevelsToGain; // with their rewards; 0 leads to the end of the current level
};

} // namespace Brackwen::Sim::Meta::Commands
