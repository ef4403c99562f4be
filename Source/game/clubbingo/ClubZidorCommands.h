#pragma once
// Commands for the club's bingo game. Balls are a resource that players earn elsewhere in the game. The backend stores
// the club's game, and the commands request changes from it (ClubZidorOperation.h).
#include "game/clubbingo/ClubZidorSharedView.h"
#include "game/commands/SimCommand.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim::Proto {
class ProtoClubZidor;
}

namespace Brackwen::Sim::Meta::Commands {

struct NewClubZidorBallAllocatedEvent {
    Array<ClubZidorBall> Balls;
    static void Describe(DescriptionOf<NewClubZidorBallAllocatedEvent>& type);
};
struct ClubZidorFetchedSharedDocumentEvent {
    Ref<ClubZidorSharedView> Document;
};
struct ClubZidorGenerateZidorCardEvent {
    std::vector<Ref<ClubZidorCard>> Cards;
    static void Describe(DescriptionOf<ClubZidorGenerateZidorCardEvent>& type);
};
struct ClubZidorNotifyBlackOutEvent {
    std::vector<GeneratedLoot> Loot;
    static void Describe(DescriptionOf<ClubZidorNotifyBlackOutEvent>& type);
};

class ClubZidorAwardNewBallCmd final : public MetaCommand {
public:
    explicit ClubZidorAwardNewBallCmd(int32_t balls = 0, bool generateResources = false)
        : NumBallsToAllocate(balls), GenerateResources(generateResources) {}
    static void Describe(DescriptionOf<ClubZidorAwardNewBallCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int32_t NumBallsToAllocate;
    bool GenerateResources; // if false, the player already owns the balls, and they are only assigned numbers
};

class ClubZidorCallBallContext final : public MetaCommandContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<ClubZidorCallBallContext>& type);

    Array<ClubZidorBall> BallsCalled;
    int32_t AmountOfBallsToCall = 0;
};
class ClubZidorCallBallCmd final : public ContextualMetaCommand<ClubZidorCallBallContext> {
public:
    explicit ClubZidorCallBallCmd(Array<ClubZidorBall> balls = {}) : BallsCalled(std::move(balls)) {}
    static void Describe(DescriptionOf<ClubZidorCallBallCmd>& type);
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    void Apply(Context& context) const override;

    Array<ClubZidorBall> BallsCalled; // the player's oldest balls, from oldest to newest
};

class ClubZidorGenerateNewCardCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<ClubZidorGenerateNewCardCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class ClubZidorUpdateSharedDocCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<ClubZidorUpdateSharedDocCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    std::string PortraitId, BadgeID, FrameID;
    int32_t Blackouts = 0; // sent by older clients, but ignored; ClubZidorGrantWeeklyRewardsCmd counts blackouts
    int32_t ClubmateBallsResolved = 0;
    int64_t QzidToDelete = 0; // set to the player's own id to leave the game
    bool DaubLocalBallCalls = false, IsReset = false;
    std::optional<DateTime> SessionTime;
};

// The context of commands that fetch the current state of the club's game.
class ClubZidorContext final : public MetaCommandContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<ClubZidorContext>& type);

    ClubZidorMember* FindMember(int64_t qzid) const; // null if there is no such member or no game

    Ref<ClubZidorSharedView> ClubZidorSharedView;
};
class ClubZidorGameCommand : public ContextualMetaCommand<ClubZidorContext> {
public:
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
};

class ClubZidorFetchSharedDataCmd final : public ClubZidorGameCommand {
public:
    static void Describe(DescriptionOf<ClubZidorFetchSharedDataCmd>& type);
    void Apply(Context& context) const override;
};

// Rewards the player for a ball that marks spaces on other members' cards.
class ClubZidorGrantResourceLootCmd final : public ClubZidorGameCommand {
public:
    explicit ClubZidorGrantResourceLootCmd(int64_t affectedPlayerId = 0, int32_t ballsCalledSinceLastFlush = 0)
        : AffectedPlayerId(affectedPlayerId), BallsCalledSinceLastFlush(ballsCalledSinceLastFlush) {}
    static void Describe(DescriptionOf<ClubZidorGrantResourceLootCmd>& type);
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void PreExecute(Context& context) const override;
    void Apply(Context& context) const override;

    int64_t AffectedPlayerId; // the member whom the ball helps; 0 for all members whom it helps
    // The index of the ball in AvailableBalls. The list still contains the balls that were called since the last flush.
    int32_t BallsCalledSinceLastFlush;

private:
    std::string ReasonToRefuse(const Context& context) const; // empty if the command is allowed
};

// Returns the rewards for the member's completed card. Returns an empty list if the card isn't complete, or if `member`
// is null.
std::vector<GeneratedLoot> FullCardPrize(const Ref<MetaSimulation>& sim, const ClubZidorMember* member);

// Grants the rewards for a completed card, and then clears the card, so that it can't be rewarded again.
class ClubZidorGrantWeeklyRewardsCmd final : public ClubZidorGameCommand {
public:
    static void Describe(DescriptionOf<ClubZidorGrantWeeklyRewardsCmd>& type);
    void PreExecute(Context& context) const override;
    void Apply(Context& context) const override;
};

// Commands for the debug menu. The first three give balls to the player. The last one makes another member call all
// uncalled numbers on the player's card.
class DEBUG_GiveClubZidorBallCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_GiveClubZidorBallCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};
class DEBUG_GiveTenClubZidorBallsCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_GiveTenClubZidorBallsCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};
class DEBUG_GiveClubZidorBallsForBlackoutCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_GiveClubZidorBallsForBlackoutCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    Ref<ClubZidorCard> Card;
};
class DEBUG_ClubZidorClubmateCallBallsCmd final : public ClubZidorGameCommand {
public:
    static void Describe(DescriptionOf<DEBUG_ClubZidorClubmateCallBallsCmd>& type);
    void Apply(Context& context) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
