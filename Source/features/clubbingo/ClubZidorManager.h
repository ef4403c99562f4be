#pragma once
// The player's side of the club's bingo game: the card, the balls, and the club's document as it was last fetched. The
// player's calls are applied here immediately, and sent to the club in batches. There is one manager for as long as the
// clubs' part of the lobby exists.
//
//     const auto bingo = New<ClubZidorManager>(services);
//     bingo->Init();
//     actions->TriggerAction("show_club_zidor");
//     actions->TriggerAction("club_zidor_shown");        // fetches, then triggers "club_zidor_initial_fetch_complete"
//     if (bingo->CanCallBall() && bingo->CallZidorBall()) CelebrateBlackout();
//     actions->TriggerAction("hide_club_zidor");         // sends what hasn't been sent yet
//     bingo->Clean();
//
// "club_zidor_data_updated" and "club_zidor_available_balls_updated" are triggered after changes.
#include "core/events/Subscriber.h"
#include "features/MetaServices.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/clubbingo/ProtoClubZidor.h"
#include "game/clubs/GuildEvents.h"
#include "game/clubs/SocialPlayerProfile.h"
#include "game/player/Player.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/SharedValueFetcher.h"
#include "session/SocialPlayerManager.h"

namespace Brackwen::Client {

// The step with which the dialog begins.
enum class ClubZidorMode : int32_t {
    ResolveClubmateBalls, // clubmates have called balls since the player was here
    CallBalls,
    EndWeekFlow, // the week of the player's last visit is over
};

// Published on the player's dispatcher when the player seems to have stopped calling: sends the called balls.
struct FlushClubZidorBallsEvent {};

class ClubZidorManager final : public Object {
public:
    static constexpr std::string_view LogChannel = "ClubZidorManager";
    static constexpr int32_t ClubmateCallHistoryCount = 6; // how many unseen calls are shown one by one

    // The age of the game that the player saw last.
    enum class ClubZidorGameAge : int32_t { None, Current, Previous, BeforePrevious };
    struct GuildMemberData {
        std::string PortraitID, MemberName;
        bool IsDataValid = false; // the member is still in the club
    };

    explicit ClubZidorManager(Container& services); // the player's simulation must be hosted already

    void Init();
    void Clean();

    void FlushAndFetch();
    // No balls can be called while the card is full or being replaced, so that each blackout is paid only once.
    bool CanCallBall() const;
    bool CallZidorBall();        // calls the next ball; true if the card is full now
    bool ResolveClubmateBalls(); // daubs what clubmates have called; true if the card is full now
    void ResolveEndWeekFlow();   // the player has seen how the last week went

    int64_t Qzid() const { return _services.Player->Player()->QzID(); }
    const Ref<Sim::Meta::Player>& Player() const { return _services.Player->Player(); }
    const Ref<ClubZidorSharedView>& SharedView() const noexcept { return _sharedView; } // null until it is fetched
    const Ref<ClubZidorCard>& Card() const noexcept { return _clubGameCard; }           // also null until it is fetched
    int32_t Blackouts() const noexcept { return _blackouts; }
    const Ref<ProtoClubZidor>& Proto() const noexcept { return _proto; }
    // The rewards for the next blackout; null without content.
    const ProtoClubZidor::RewardData* RewardData() const {
        return _proto ? &_proto->RewardsAfter(_blackouts) : nullptr;
    }
    std::vector<ClubZidorMember> DetermineTopContributors() const; // all members, the best first
    GuildMemberData GetGuildMemberData(int64_t playerId) const;

    std::vector<ClubZidorBall> CalledBalls;    // balls called by anybody, the latest last
    std::vector<ClubZidorBall> AvailableBalls; // the player's next balls, in their order
    int32_t BallCurrency = 0;                  // how many balls the player can still call
    // This week: the count last fetched, plus one for each cell covered since then.
    int32_t Contribution = 0;
    int32_t UnseenBallCalls = 0; // calls by clubmates
    ClubZidorGameAge AgeOfLastSessionsGame = ClubZidorGameAge::None;
    std::vector<ClubZidorMember> AssistedMembers; // members helped by the last ball
    Dictionary<int64_t, Ref<SocialPlayerProfile>> SocialPlayerProfiles;

private:
    using UpdateCmd = Sim::Meta::Commands::ClubZidorUpdateSharedDocCmd;

    struct CardReplacement; // counted in _cardReplacements while it exists

    void ForgetGame();
    void Listen();
    void OnJoined();
    void OnShowClubZidor();
    void OnDialogShown();
    void OnCloseClubZidor();
    void OnFetchedSharedDocument(const ClubZidorFetchedSharedDocumentEvent& fetched);
    void OnGeneratedCards(const ClubZidorGenerateZidorCardEvent& generated);
    void OnNewBallsAllocated(const NewClubZidorBallAllocatedEvent& allocated);
    void OnPortraitUpdated();

    void TakeOwnRecord(const ClubZidorMember& own);
    void CountUnseenCalls(const ClubZidorMember& own);
    void CoverCells(const ClubZidorBall& ball);
    void SyncBallCurrency();
    void BlackoutBoard(bool isCelebrated = true); // `isCelebrated`: whether the dialog celebrates it

    void Send(Ref<ISimCommand> command) const;
    Task<> Earn(Ref<ISimCommand> command, bool isCelebrated = true) const;
    Ref<UpdateCmd> UpdateWithPortrait() const;
    Task<> FlushBallCalls();
    Task<> UpdateSharedDataAsync();
    Task<> PayFullCard(bool isCelebrated);
    Task<> ReplaceCard();
    Task<> InitGuildMembership();
    Task<> UpdateGuildSocialProfiles();

    const MetaServices _services;
    const Ref<SharedValueFetcher> _sharedValueFetcher;
    const WeakRef<IDataProvidingService> _dataProvidingService; // has the providers that show the game
    const Ref<SocialPlayerManager> _socialPlayers;              // may be null
    Ref<ProtoClubZidor> _proto;                                 // may be null

    Ref<ClubZidorSharedView> _sharedView;
    Ref<ClubZidorCard> _clubGameCard;
    std::vector<ClubZidorBall> _ballCallsSinceLastFlush;
    Task<> _lastFlush, _lastRequest; // the commands that send calls and request balls; null at first
    int32_t _ballLimit = 25;
    // This week, including one that the club's document doesn't have yet.
    int32_t _blackouts = 0;
    // The number of unseen calls in the club's document, if it is too low: it is sent back in place of UnseenBallCalls.
    std::optional<int32_t> _unseenBallCallsRecoveryValue;
    DateTime _sessionStartTime;
    bool _hasLocalChanges = false; // the player's record has to be written
    bool _isOpen = false;          // whether the dialog is open
    bool _isFetchingForDialogShow = false;
    int32_t _cardReplacements = 0; // in progress

    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
