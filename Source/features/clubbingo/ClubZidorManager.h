#pragma once
// Manages the player's part in the club's bingo game: the card, the balls, and a local copy of the club's document. The
// player's calls are applied here immediately, and sent to the club in batches. There is a single manager, and it
// exists as long as the clubs' part of the lobby.
//
//     const auto bingo = New<ClubZidorManager>(services);
//     bingo->Init();
//     actions->TriggerAction("show_club_zidor");
//     actions->TriggerAction("club_zidor_shown");        // fetches, then triggers "club_zidor_initial_fetch_complete"
//     if (bingo->CanCallBall() && bingo->CallZidorBall()) CelebrateBlackout();
//     actions->TriggerAction("hide_club_zidor");         // sends all pending changes
//     bingo->Clean();
//
// "club_zidor_data_updated" and "club_zidor_available_balls_updated" are triggered after changes.
#include "core/events/Subscriber.h"
#include "features/MetaServices.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/clubbingo/ProtoClubZidor.h"
#include "game/clubs/Guild.h"
#include "game/clubs/SocialPlayerProfile.h"
#include "game/player/Player.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/SharedValueFetcher.h"
#include "session/SocialPlayerManager.h"

namespace Brackwen::Client {

// The step at which the dialog starts.
enum class ClubZidorMode : int32_t {
    ResolveClubmateBalls, // clubmates have called balls since the player's last visit
    CallBalls,
    EndWeekFlow, // the week of the player's last visit is over
};

// Published on the player's dispatcher when the player seems to have stopped calling. ClubZidorManager then sends the
// called balls.
struct FlushClubZidorBallsEvent {};

class ClubZidorManager final : public Object {
public:
    static constexpr std::string_view LogChannel = "ClubZidorManager";
    static constexpr int32_t ClubmateCallHistoryCount = 6; // how many unseen calls are shown one by one

    // The age of the game that the player last saw.
    enum class ClubZidorGameAge : int32_t { None, Current, Previous, BeforePrevious };
    struct GuildMemberData {
        std::string PortraitID, MemberName;
        bool IsDataValid = false; // whether the member is still in the club
    };

    explicit ClubZidorManager(Container& services); // the player's simulation must already be hosted

    void Init();
    void Clean();

    void FlushAndFetch();
    bool IsReplacingCard() const noexcept { return _cardReplacements > 0; } // includes the payment for a full card
    // No balls can be called while the card is full or being replaced, so that each blackout is paid only once.
    bool CanCallBall() const;
    bool CallZidorBall();        // calls the next ball; returns whether the card is now full
    bool ResolveClubmateBalls(); // daubs the cells called by clubmates; returns whether the card is now full
    void ResolveEndWeekFlow();   // saves that the player has seen the last week's summary

    int64_t Qzid() const { return _services.Player->Player()->QzID(); }
    const Ref<Sim::Meta::Player>& Player() const { return _services.Player->Player(); }
    const Ref<ClubZidorSharedView>& SharedView() const noexcept { return _sharedView; } // null until fetched
    const Ref<ClubZidorCard>& Card() const noexcept { return _clubGameCard; }           // null until fetched
    int32_t Blackouts() const noexcept { return _blackouts; }
    const Ref<ProtoClubZidor>& Proto() const noexcept { return _proto; }
    // Returns the rewards for the next blackout, or null if the content doesn't define club bingo.
    const ProtoClubZidor::RewardData* RewardData() const {
        return _proto ? &_proto->RewardsAfter(_blackouts) : nullptr;
    }
    std::vector<ClubZidorMember> DetermineTopContributors() const; // all members, highest contribution first
    GuildMemberData GetGuildMemberData(int64_t playerId) const;

    std::vector<ClubZidorBall> CalledBalls;    // balls called by all members, oldest first
    std::vector<ClubZidorBall> AvailableBalls; // the player's next balls, in the order of their calls
    int32_t BallCurrency = 0;                  // how many balls the player can still call
    // The player's contribution this week: the last fetched count, plus one for each cell covered since then.
    int32_t Contribution = 0;
    int32_t UnseenBallCalls = 0; // number of clubmates' calls that the player hasn't seen
    ClubZidorGameAge AgeOfLastSessionsGame = ClubZidorGameAge::None;
    std::vector<ClubZidorMember> AssistedMembers; // members helped by the player's last ball
    Dictionary<int64_t, Ref<SocialPlayerProfile>> SocialPlayerProfiles;

private:
    using UpdateCmd = Sim::Meta::Commands::ClubZidorUpdateSharedDocCmd;

    struct CardReplacement; // counted in _cardReplacements while it exists

    void Listen();
    void FetchGameOfNewClub();
    void OnShowClubZidor();
    void OnDialogShown();
    void OnCloseClubZidor();
    void OnFetchedSharedDocument(const ClubZidorFetchedSharedDocumentEvent& fetched);
    void OnGeneratedCards(const ClubZidorGenerateZidorCardEvent& generated);
    void OnNewBallsAllocated(const NewClubZidorBallAllocatedEvent& allocated);
    void OnPortraitUpdated();

    void ApplyOwnRecord(const ClubZidorMember& own);
    void CountUnseenCalls(const ClubZidorMember& own);
    void CoverCells(const ClubZidorBall& ball);
    void SyncBallCurrency();
    void BlackoutBoard(bool isCelebrated = true); // `isCelebrated`: whether the dialog celebrates the blackout

    void Send(Ref<ISimCommand> command) const;
    Task<> DispatchForRewards(Ref<ISimCommand> command, bool isCelebrated = true) const;
    Ref<UpdateCmd> CreatePortraitUpdate() const;
    Task<> FlushBallCalls();
    Task<> UpdateSharedDataAsync();
    Task<> PayFullCard(bool isCelebrated);
    Task<> ReplaceCard();
    Task<> InitGuildMembership();
    Task<> UpdateGuildSocialProfiles();

    const MetaServices _services;
    const Ref<SharedValueFetcher> _sharedValueFetcher;
    const WeakRef<IDataProvidingService> _dataProvidingService; // contains the providers that display the game
    const Ref<SocialPlayerManager> _socialPlayers;              // may be null
    Ref<ProtoClubZidor> _proto;                                 // may be null

    std::string _groupId; // the club whose game this is; empty if the player isn't a member of a club
    Ref<ClubZidorSharedView> _sharedView;
    Ref<ClubZidorCard> _clubGameCard;
    std::vector<ClubZidorBall> _ballCallsSinceLastFlush;
    Task<> _lastFlush, _lastRequest; // the last commands that sent calls and requested balls; initially null
    int32_t _ballLimit = 25;
    // The number of full cards this week, including one that may not be in the club's document yet.
    int32_t _blackouts = 0;
    // The document's number of unseen calls, if it was too low. It is sent back instead of UnseenBallCalls.
    std::optional<int32_t> _unseenBallCallsRecoveryValue;
    std::optional<DateTime> _sessionStartTime; // when the dialog was last opened; empty before the first time
    bool _hasLocalChanges = false;             // whether the player's record must be written
    bool _isOpen = false;                      // whether the dialog is open
    int32_t _endedVisits = 0;                  // how often the dialog has been closed
    bool _isFetchingForDialogShow = false;
    int32_t _cardReplacements = 0; // number of replacements in progress

    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
