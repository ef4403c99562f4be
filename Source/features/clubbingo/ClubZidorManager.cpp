#include "features/clubbingo/ClubZidorManager.h"

#include "core/logging/QzLogger.h"
#include "features/lobby/MetaGameDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/commands/SimCommandHandlerBackedByProto.h"
#include "game/liveevents/ScheduledEventEffects.h"
#include "game/player/PortraitItems.h"
#include "game/shared/MetaSharedKeys.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using State = ZidorCardCellState;
namespace IDs = HardCodedProtoIDs;

static constexpr const char* cVoiceBank = "caller"; // sound bank with the voice that calls the balls
static constexpr int32_t cMostUnsentCalls = 10;

static bool IsInProgress(const Task<>& task) { return task && !task.HasEnded(); }

struct ClubZidorManager::CardReplacement {
    explicit CardReplacement(Ref<ClubZidorManager> manager) : _manager(std::move(manager)) {
        ++_manager->_cardReplacements;
    }
    CardReplacement(const CardReplacement&) = delete;
    ~CardReplacement() { // updates the page, because balls can be called again
        --_manager->_cardReplacements;
        _manager->_services.Actions->TryTriggerAction("club_zidor_data_updated");
    }

private:
    const Ref<ClubZidorManager> _manager;
};

ClubZidorManager::ClubZidorManager(Container& services)
    : _services(services), _sharedValueFetcher(services.Resolve<SharedValueFetcher>()),
      _dataProvidingService(services.Resolve<IDataProvidingService>()),
      _socialPlayers(services.TryResolve<SocialPlayerManager>()) {}

void ClubZidorManager::Init() {
    _proto = _services.Resolver->GetOrDefaultByID<ProtoClubZidor>(IDs::ClubZidor);
    if (_proto)
        _ballLimit = _proto->MaxPreAllocatedBalls;
    else
        QzLogger::LogError(LogChannel, "Failed to get associated Club Zidor Proto Data");
    Listen();
    FetchGameOfNewClub();
}

void ClubZidorManager::Listen() {
    using Self = ClubZidorManager;
    _actions.On(_services.Actions, "show_club_zidor", this, &Self::OnShowClubZidor);
    _actions.On(_services.Actions, "club_zidor_shown", this, &Self::OnDialogShown);
    _actions.On(_services.Actions, "hide_club_zidor", this, &Self::OnCloseClubZidor);

    const auto dispatcher = _services.Player->EventDispatcher();
    _subscriber.SubscribeGlobal(dispatcher, {this, &Self::OnFetchedSharedDocument});
    _subscriber.SubscribeGlobal(dispatcher, {this, &Self::OnGeneratedCards});
    _subscriber.SubscribeGlobal(dispatcher, {this, &Self::OnNewBallsAllocated});
    _subscriber.SubscribeGlobal(
        dispatcher, {this, [](Self& self, const FlushClubZidorBallsEvent&) { ForgetTask(self.FlushBallCalls()); }});
    _subscriber.Subscribe(Player(),
                          {this, [](Self& self, const PlayerPortraitChangedEvent&) { self.OnPortraitUpdated(); }});
    _subscriber.SubscribeGlobal(dispatcher,
                                {this, [](Self& self, const SimCommandCompleteEvent&) { self.FetchGameOfNewClub(); }});
    // A new week has begun, so the rewards for the next full card have changed.
    _subscriber.SubscribeGlobal(dispatcher,
                                {this, [](Self& self, const ClubZidorResetGameEvent&) { self.FlushAndFetch(); }});
}

void ClubZidorManager::Clean() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
}

// Called after each command, because players who join or found a club only become members when the club is fetched.
// Fetching its game gives new members a card.
void ClubZidorManager::FetchGameOfNewClub() {
    const Guild& club = *_services.Player->Guild();
    const std::string groupId = club.PlayerIsMember() ? club.Descriptor.GroupId : "";
    if (std::exchange(_groupId, groupId) == groupId) return;
    _sharedView = nullptr;
    _clubGameCard = nullptr;
    AvailableBalls.clear();
    _ballCallsSinceLastFlush.clear();
    _blackouts = 0;
    _hasLocalChanges = false;
    Send(New<ClubZidorFetchSharedDataCmd>());
}

// Does nothing for players without a club, because they have no game.
void ClubZidorManager::Send(Ref<ISimCommand> command) const {
    if (_services.Player->Guild()->PlayerIsMember()) _services.Commands->Dispatch(std::move(command));
}

// The command's rewards fly from the dialog to the HUD. If the dialog doesn't celebrate the rewards, or was closed
// before they arrived, the HUD is updated immediately.
Task<> ClubZidorManager::DispatchForRewards(Ref<ISimCommand> command, bool isCelebrated) const {
    const bool wasOpen = isCelebrated && _isOpen;
    const int32_t endedVisits = _endedVisits;
    co_await _services.Commands->CheckAndDispatchAsync(std::move(command));
    if (!wasOpen || endedVisits != _endedVisits) _services.Actions->TryTriggerAction("update_hud_resources_instant");
}

Ref<ClubZidorUpdateSharedDocCmd> ClubZidorManager::CreatePortraitUpdate() const {
    const auto image = [&](int32_t option) {
        const auto proto = _services.Resolver->GetOrDefaultByID<ProtoPortraitOption>(option);
        return proto ? proto->Image : std::string();
    };
    const Sim::Meta::PlayerPortrait& portrait = Player()->Portrait();
    auto update = New<ClubZidorUpdateSharedDocCmd>();
    update->PortraitId = image(portrait.PortraitKey);
    update->BadgeID = image(portrait.BadgeKey);
    update->FrameID = image(portrait.FrameKey);
    return update;
}

// The dialog.

void ClubZidorManager::OnShowClubZidor() {
    if (!std::exchange(_isOpen, true)) _services.Audio->LoadBankAsync(cVoiceBank);
    _services.Audio->PostEvent("Play_ambience_crowd_chatter");
    _services.Audio->SetSwitch("ambience_crowd_chatter", "excitement_01");
    BallCurrency = _services.AmountOf(IDs::Resources::ClubZidorBall);
    _sessionStartTime = _services.Player->Now().ToDateTime();
}

// Fetches the club's document only now, because the dialog can't react to it before it is shown.
void ClubZidorManager::OnDialogShown() {
    _isFetchingForDialogShow = true;
    Send(New<ClubZidorFetchSharedDataCmd>());
}

void ClubZidorManager::OnCloseClubZidor() {
    if (!std::exchange(_isOpen, false)) return;
    ++_endedVisits;
    _services.Audio->UnloadBank(cVoiceBank);
    _services.Audio->PostEvent("Play_ambience_street_loop_distant");
    _services.Audio->PostEvent("Stop_ambience_crowd_chatter");
    if (_services.Player->Guild()->PlayerIsMember()) ForgetTask(UpdateSharedDataAsync());
}

// Doesn't wait for the next update. Otherwise, players who close the game on this page would see the summary again.
void ClubZidorManager::ResolveEndWeekFlow() {
    const auto update = New<UpdateCmd>();
    update->SessionTime = _sessionStartTime;
    Send(update);
}

// The club's document.

void ClubZidorManager::OnFetchedSharedDocument(const ClubZidorFetchedSharedDocumentEvent& fetched) {
    // The document doesn't contain the player's last calls yet, and would restore the balls that were called.
    if (!_ballCallsSinceLastFlush.empty() || IsInProgress(_lastFlush)) return FlushAndFetch();
    _sharedView = fetched.Document;
    if (!_sharedView)
        return QzLogger::LogError(LogChannel, "Failed to fetch Club Zidor Shared Data Document for associated Club");
    CalledBalls = _sharedView->BallCalls;
    const ClubZidorMember* own = _sharedView->ClubMemberData.Find(Qzid());
    if (own) ApplyOwnRecord(*own);
    if (!_clubGameCard) { // the player has just joined the club
        if (_cardReplacements == 0) ForgetTask(InitGuildMembership());
        return;
    }
    BallCurrency = _services.AmountOf(IDs::Resources::ClubZidorBall);
    SyncBallCurrency();
    // The last session may have ended before the rewards for a full card were paid. They are paid now, because no balls
    // can be called while the card is full.
    if (UnseenBallCalls < 1 && _clubGameCard->HasBlackedOut() && _cardReplacements == 0) BlackoutBoard(false);
    if (std::exchange(_isFetchingForDialogShow, false)) {
        const bool isWeekOver = AgeOfLastSessionsGame == ClubZidorGameAge::Previous ||
                                AgeOfLastSessionsGame == ClubZidorGameAge::BeforePrevious;
        _services.Actions->TryTriggerAction("club_zidor_initial_fetch_complete",
                                            isWeekOver            ? ClubZidorMode::EndWeekFlow
                                            : UnseenBallCalls < 1 ? ClubZidorMode::CallBalls
                                                                  : ClubZidorMode::ResolveClubmateBalls);
    }
    _services.Actions->TryTriggerAction("club_zidor_data_updated");
    ForgetTask(UpdateGuildSocialProfiles());
}

// Null if the stored card is damaged: the player then gets a new one.
static Ref<ClubZidorCard> IntactCardOf(const ClubZidorMember& member) {
    constexpr size_t cells = ClubZidorCard::CLUBCARD_WIDTH * ClubZidorCard::CLUBCARD_HEIGHT;
    return member.ZidorCard && member.ZidorCard->ClubZidorCells.size() == cells ? member.ZidorCard : nullptr;
}

void ClubZidorManager::ApplyOwnRecord(const ClubZidorMember& own) {
    _clubGameCard = IntactCardOf(own);
    // The document may not contain the last blackout yet.
    _blackouts = _cardReplacements == 0 ? own.Blackouts : std::max(own.Blackouts, _blackouts);
    Contribution = own.Contribution;
    AvailableBalls = own.AvailableBalls;
    if (!_clubGameCard) return;

    if (own.LastSessionTime == DateTime()) {
        AgeOfLastSessionsGame = ClubZidorGameAge::None;
        _hasLocalChanges = true;
    } else if (own.LastSessionTime < _sharedView->LastReset) {
        AgeOfLastSessionsGame = own.LastSessionTime <= _sharedView->PreviousGame_LastReset
                                    ? ClubZidorGameAge::BeforePrevious
                                    : ClubZidorGameAge::Previous;
        if (const auto lobby = _dataProvidingService.Lock()->GetDataProvider<MetaGameDataProvider>())
            lobby->MetaGameData->_pipClub->Set(true);
    } else {
        AgeOfLastSessionsGame = ClubZidorGameAge::Current;
    }
    CountUnseenCalls(own);
}

// There are at least as many unseen calls as cells covered by clubmates. If the document's count is lower, it is wrong,
// and all calls listed in the document are added as unseen, too.
void ClubZidorManager::CountUnseenCalls(const ClubZidorMember& own) {
    UnseenBallCalls = _sharedView->BallsCalledSinceLastReset - own.LastSeenBallsCalledTotal;
    const auto covered = static_cast<int32_t>(
        std::ranges::count(_clubGameCard->ClubZidorCells, State::called, &ClubZidorCell::CellState));
    _unseenBallCallsRecoveryValue.reset();
    if (UnseenBallCalls >= covered) return;
    QzLogger::LogWarning("Clubs",
                         "[CLUB ZIDOR] UnseenBallCalls ended up in invalid state: {0} (should be at least {1})",
                         UnseenBallCalls, covered);
    _unseenBallCallsRecoveryValue = UnseenBallCalls;
    UnseenBallCalls = covered + static_cast<int32_t>(CalledBalls.size());
}

Task<> ClubZidorManager::UpdateGuildSocialProfiles() {
    if (!_socialPlayers) co_return;
    std::vector<int64_t> ids;
    for (const auto& [id, member] : _sharedView->ClubMemberData) ids.push_back(id);
    const auto profiles = co_await _socialPlayers->FindProfiles(std::move(ids));
    if (profiles.empty()) co_return; // keeps the known profiles
    SocialPlayerProfiles.Clear();
    for (const auto& profile : profiles) SocialPlayerProfiles[profile->Qzid()] = profile;
    _services.Actions->TryTriggerAction("club_zidor_data_updated");
}

std::vector<ClubZidorMember> ClubZidorManager::DetermineTopContributors() const {
    std::vector<ClubZidorMember> members;
    if (_sharedView)
        for (const auto& [id, member] : _sharedView->ClubMemberData) members.push_back(member);
    std::ranges::stable_sort(members, std::ranges::greater(), &ClubZidorMember::Contribution);
    return members;
}

ClubZidorManager::GuildMemberData ClubZidorManager::GetGuildMemberData(int64_t playerId) const {
    const ClubZidorMember* bingoMember = _sharedView ? _sharedView->ClubMemberData.Find(playerId) : nullptr;
    const Guild::Member* member = _services.Player->Guild()->Members().Find(playerId);
    if (!bingoMember || !member) return {};
    return {.PortraitID = bingoMember->PortraitID, .MemberName = member->Name, .IsDataValid = true};
}

// Balls.

bool ClubZidorManager::CanCallBall() const {
    return _sharedView && _clubGameCard && !_clubGameCard->HasBlackedOut() && _cardReplacements == 0 &&
           !AvailableBalls.empty() && BallCurrency > 0;
}

bool ClubZidorManager::CallZidorBall() {
    if (!CanCallBall()) return false;
    const ClubZidorBall ball = AvailableBalls.front();
    AvailableBalls.erase(AvailableBalls.begin());
    CoverCells(ball);
    _ballCallsSinceLastFlush.push_back(ball);
    // Applies the server's change to the local copy of the club's document, too.
    if (ClubZidorMember* own = _sharedView->ClubMemberData.Find(Qzid())) ++own->Contribution;
    --BallCurrency;
    const auto remaining = static_cast<int32_t>(AvailableBalls.size());
    if (BallCurrency > remaining && _proto && remaining < _proto->RefreshBallAtCount) SyncBallCurrency();
    if (_clubGameCard->HasBlackedOut()) {
        BlackoutBoard();
        return true;
    }
    // Automatic calls can go on for minutes. They are sent in batches, because the player may close the game before
    // they end.
    if (BallCurrency == 0 || std::ssize(_ballCallsSinceLastFlush) == cMostUnsentCalls) ForgetTask(FlushBallCalls());
    return false;
}

void ClubZidorManager::CoverCells(const ClubZidorBall& ball) {
    AssistedMembers.clear();
    for (auto& [id, member] : _sharedView->ClubMemberData) {
        if (!member.ZidorCard || !_services.Player->Guild()->HasMember(id)) continue;
        for (ClubZidorCell& cell : member.ZidorCard->ClubZidorCells) {
            if (cell.CellValue != ball.Value || cell.CellState != State::uncalled) continue;
            ++Contribution;
            if (id == Qzid()) {
                _services.Audio->PostEvent("Play_ui_daub_number");
                cell.RaiseStateTo(State::daubed);
            } else {
                cell.RaiseStateTo(State::called);
                AssistedMembers.push_back(member);
            }
        }
    }
    // A single command rewards the player for all of them, because later commands wait for the server's response.
    if (!AssistedMembers.empty())
        ForgetTask(DispatchForRewards(
            New<ClubZidorGrantResourceLootCmd>(0, static_cast<int32_t>(_ballCallsSinceLastFlush.size()))));
}

bool ClubZidorManager::ResolveClubmateBalls() {
    if (!_clubGameCard) return false;
    for (ClubZidorCell& cell : _clubGameCard->ClubZidorCells)
        if (cell.CellState == State::called) cell.RaiseStateTo(State::daubed);
    const auto update = New<ClubZidorUpdateSharedDocCmd>();
    update->DaubLocalBallCalls = true;
    update->ClubmateBallsResolved = _unseenBallCallsRecoveryValue.value_or(UnseenBallCalls);
    Send(update);
    if (!_clubGameCard->HasBlackedOut() || _cardReplacements != 0) return false;
    BlackoutBoard();
    return true;
}

// Requests balls until there are as many as the player can call, up to `_ballLimit`. Only one request is sent at a
// time, because two requests would return too many balls. Balls beyond the limit are dropped here, but the service
// would keep them, and call them instead of the balls that the player sees. A request may take a while, because it
// waits for the rewards for all clubmates whom the player has helped.
void ClubZidorManager::SyncBallCurrency() {
    const auto available = static_cast<int32_t>(AvailableBalls.size());
    if (available >= BallCurrency)
        AvailableBalls.resize(static_cast<size_t>(std::max(BallCurrency, 0)));
    else if (available < _ballLimit && !IsInProgress(_lastRequest) && _services.Player->Guild()->PlayerIsMember())
        ForgetTask(_lastRequest = _services.Commands->CheckAndDispatchAsync(
                       New<ClubZidorAwardNewBallCmd>(std::min(_ballLimit, BallCurrency) - available, false)));
}

void ClubZidorManager::OnNewBallsAllocated(const NewClubZidorBallAllocatedEvent& allocated) {
    for (const ClubZidorBall& ball : allocated.Balls)
        if (std::ssize(AvailableBalls) < _ballLimit) AvailableBalls.push_back(ball);
    _services.Actions->TryTriggerAction("club_zidor_available_balls_updated");
}

Task<> ClubZidorManager::FlushBallCalls() {
    if (_ballCallsSinceLastFlush.empty()) co_return;
    const auto calls = std::exchange(_ballCallsSinceLastFlush, {});
    _lastFlush = _services.Commands->CheckAndDispatchAsync(
        New<ClubZidorCallBallCmd>(Array<ClubZidorBall>(calls.begin(), calls.end())));
    co_await _lastFlush;
}

void ClubZidorManager::FlushAndFetch() {
    ForgetTask(FlushBallCalls());
    Send(New<ClubZidorFetchSharedDataCmd>());
}

// Cards.

void ClubZidorManager::BlackoutBoard(bool isCelebrated) {
    if (_services.Player->CanAccessAppReview()) {
        _services.Actions->TryTriggerAction("club_zidor_end_autocall");
        if (_services.Reviews) _services.Reviews->SetAppReviewReadyState("Club blackout board");
    } else {
        _services.Actions->TryTriggerAction("club_zidor_pause_autocall");
    }
    ForgetTask(FlushBallCalls());
    ++_blackouts;
    _hasLocalChanges = true;
    ForgetTask(PayFullCard(isCelebrated));
}

// The full card is the only proof that the player is owed a prize, so the card is kept until the prize is paid. If the
// server refuses, the payment is retried the next time the club's document is fetched.
Task<> ClubZidorManager::PayFullCard(bool isCelebrated) {
    const CardReplacement replacement(RefTo(this));
    co_await DispatchForRewards(New<ClubZidorGrantWeeklyRewardsCmd>(), isCelebrated);
    co_await ReplaceCard();
}

// Generates a new card, stores it in the club's document, and fetches the document again. No balls can be called in the
// meantime.
Task<> ClubZidorManager::ReplaceCard() {
    const CardReplacement replacement(RefTo(this));
    co_await _services.Commands->CheckAndDispatchAsync(New<ClubZidorGenerateNewCardCmd>());
    co_await UpdateSharedDataAsync();
    co_await _services.Commands->CheckAndDispatchAsync(New<ClubZidorFetchSharedDataCmd>());
}

void ClubZidorManager::OnGeneratedCards(const ClubZidorGenerateZidorCardEvent& generated) {
    if (!generated.Cards.empty()) _clubGameCard = generated.Cards.front();
}

// If the server doesn't respond, the player's record is written by the next update.
Task<> ClubZidorManager::UpdateSharedDataAsync() {
    co_await FlushBallCalls();
    const auto answer = _sharedValueFetcher->FetchViewAsync<ClubZidorSharedView>(
        New<SharedKeyFetchRequest>(MetaSharedKeys::ClubZidor), FetchOption::RetrieveValuesOnly);
    co_await answer.End();
    if (answer.HasFailed())
        co_return QzLogger::LogNormal(LogChannel, "Failed to fetch the club's bingo game: {0}",
                                      MessageOf(answer.Failure()));
    const Ref<ClubZidorSharedView> latest = answer.Result();
    CalledBalls = latest->BallCalls;
    const ClubZidorMember* own = latest->ClubMemberData.Find(Qzid());
    const Ref<ClubZidorCard> stored = own ? IntactCardOf(*own) : nullptr;
    if (stored && _clubGameCard && own->Blackouts == _blackouts) // it is still the same card
        for (size_t i = 0; i < _clubGameCard->ClubZidorCells.size(); ++i)
            _clubGameCard->ClubZidorCells[i].RaiseStateTo(stored->ClubZidorCells[i].CellState);
    // Changes made after this point are written by the next update.
    if (std::exchange(_hasLocalChanges, false)) {
        const auto update = CreatePortraitUpdate();
        update->DaubLocalBallCalls = true;
        update->SessionTime = _sessionStartTime;
        co_await _services.Commands->CheckAndDispatchAsync(update);
    }
    _services.Actions->TryTriggerAction("club_zidor_data_updated");
}

void ClubZidorManager::OnPortraitUpdated() {
    Send(CreatePortraitUpdate());
    _services.Actions->TryTriggerAction("club_zidor_data_updated");
}

// The first update creates the player's record.
Task<> ClubZidorManager::InitGuildMembership() {
    const CardReplacement replacement(RefTo(this)); // the game may be fetched again before the card is there
    co_await _services.Commands->CheckAndDispatchAsync(CreatePortraitUpdate());
    co_await ReplaceCard();
}

} // namespace Brackwen::Client
