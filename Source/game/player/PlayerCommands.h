#pragma once
// What the player decides about how others see him, and what he has seen.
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

// What became of the question whether he would review the game. What is left as it is here stays the same.
class SetAppReviewStateCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SetAppReviewStateCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    AppReviewState NewAppReviewState = AppReviewState::NotEligibleToShow;
    SimTime LastClosedTime; // is sent, and means nothing
    SimTime NextShowTime, NextTimeResetCardCount;
    int32_t CurrentCardCount = 0; // that he has played today
    bool IncrementCloseCount = false;
    int32_t CloseCount = 0;
    std::string ShowAppReviewReason;
};

// A new level that he has been shown.
class SeenPlayerLevelUpCmd final : public MetaCommand {
public:
    explicit SeenPlayerLevelUpCmd(int32_t seenLevelUpEvent = 0, int32_t previousLevel = 0)
        : SeenLevelUpEvent(seenLevelUpEvent), PreviousLevel(previousLevel) {}
    static void Describe(DescriptionOf<SeenPlayerLevelUpCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int32_t SeenLevelUpEvent, PreviousLevel;
};

// A button of the navigation bar that he has been shown to be open.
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

    int32_t LevelsToGain; // with their rewards; 0 takes him to the end of his level
};

} // namespace Brackwen::Sim::Meta::Commands
