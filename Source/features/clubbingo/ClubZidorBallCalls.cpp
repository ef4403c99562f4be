// The sequence for a ball that the player calls: the ball flies to its cell or misses, and helps clubmates.
#include "core/events/Publish.h"
#include "features/clubbingo/ClubZidorBoardHold.h"
#include "features/clubbingo/ClubZidorRows.h"
#include "game/zidor/content/ProtoZidorPattern.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

// Milliseconds.
static constexpr int32_t CALL_BALL_DELAY_TIME = 820;  // from the call to the ball's flight
static constexpr int32_t CALL_BALL_RESET_TIME = 250;  // from the start of the flight until the ball is reset
static constexpr int32_t SPLASH_BALL_PILE_TIME = 500; // the flight to the pile
static constexpr int32_t POST_BALL_CALL_FLUSH_IDLE_TIMER = 1500;

static constexpr int32_t ASSISTED_CLUBMATE_BUBBLE_POSITION_COUNT = 5;

void ClubZidorDataProvider::OnCallBall() {
    if (!CanCallBall()) return;
    PlaySound("Play_ui_club_zidor_new_number");
    _resumeAutoCallAfterBlackout = false;
    ForgetTask(CallZidorBall());
}

void ClubZidorDataProvider::OnAutoCall() {
    if (!CanCallBall()) return;
    PlaySound("Play_ui_button_autocall");
    _resumeAutoCallAfterBlackout = false;
    _isAutoCalling->Set(true);
    OnCallNextBall();
}

void ClubZidorDataProvider::OnCallNextBall() {
    if (!_isAutoCalling->Value() || !CanCallBall()) return;
    ForgetTask(CallZidorBall());
    if (_ballCurrency->Value() == 0) Trigger("club_zidor_end_autocall"); // otherwise, the next call follows
}

void ClubZidorDataProvider::OnEndAutoCall() {
    PlaySound("Play_ui_button_autocall");
    _isAutoCalling->Set(false);
}

void ClubZidorDataProvider::OnPauseAutoCall() {
    if (!_isAutoCalling->Value()) return;
    Trigger("club_zidor_end_autocall");
    _resumeAutoCallAfterBlackout = true;
}

Task<> ClubZidorDataProvider::CallZidorBall() {
    const int32_t call = ++_ballsCalled;
    {
        const Hold hold(*this);
        const int32_t number = _manager->AvailableBalls.front().Value;
        const auto column = _columns->ColumnOf(number);
        const std::string letter = column ? column->Label : "";
        PlaySound(_isAutoCalling->Value() ? "play_ui_club_zidor_new_number_autocall"
                                          : Format("Play_TEMP_vo_host_generic_{0}{1:D2}", letter, number));
        if (const std::string* sprite = _manager->Proto()->ZidorBallSpriteIds.Find(letter))
            _zidorBallColorSprite->Set(*sprite);
        _currentCalledBallValue->Set(number);
        _currentCalledValueLetter->Set(letter);
        if (_availableBalls->Count() > 0) _availableBalls->RemoveFromBeginning();
        _ballCurrency->Set(std::max(_ballCurrency->Value() - 1, 0));
        Trigger("club_zidor_call_ball_success");

        co_await Services().Sequencer->SequencePresentation(
            [self = RefTo(this), number] { return self->PresentCall(number); });
        co_await Delay(SPLASH_BALL_PILE_TIME);
        Trigger("club_zidor_splash_ball_pile");
        if (_dialogIsActive) ForgetTask(PopAndReplace(_manager->AssistedMembers));
    }
    if (_isAutoCalling->Value()) Trigger("club_zidor_call_next_ball");
    ForgetTask(FlushAfterIdleTime(call));
}

Task<> ClubZidorDataProvider::PresentCall(int32_t number) {
    const auto cell = _clubCardModel->FindNumber(number);
    if (cell && cell->State() == ZidorCardCellState::uncalled) {
        const Value index = cell->CellIndex->Value();
        co_await Delay(CALL_BALL_DELAY_TIME);
        Trigger("club_zidor_fire_ball_at_cell", index);
        co_await Delay(CALL_BALL_RESET_TIME);
        Trigger("club_zidor_fire_ball_at_cell_reset");
        Trigger("club_zidor_daubed_guildmates_board", index);
    } else {
        co_await Delay(SPLASH_BALL_PILE_TIME);
        Trigger("club_zidor_ball_missed");
        co_await Delay(CALL_BALL_DELAY_TIME - SPLASH_BALL_PILE_TIME);
        Trigger("club_zidor_daubed_guildmates_board");
    }
    if (OwningService()) DoPostCallUpdates(number); // if the lobby has been closed, the ball isn't used up
}

// If the player has left the page, the blackout isn't shown, and the new card is there when the player returns.
void ClubZidorDataProvider::DoPostCallUpdates(int32_t number) {
    _hasBlackoutRewards = false;
    const auto cell = _clubCardModel->FindNumber(number);
    _blackoutSequencePending = _manager->CallZidorBall() && _dialogIsActive;
    _ballCurrency->Set(_manager->BallCurrency);
    PopulateTopPlayers();
    PopulateLeaderboard();
    PopulateAvailableBalls();
    if (!_blackoutSequencePending) return _clubCardModel->UpdateCellData(*_manager, Services());
    if (cell) cell->Show(ZidorCardCellState::daubed); // the manager may already have the next card
    ForgetTask(Services().Sequencer->SequencePresentation([self = RefTo(this)] { return self->BeginBlackout(); }));
}

// Waits until the player stops calling, so that balls called in quick succession are sent to the club together.
Task<> ClubZidorDataProvider::FlushAfterIdleTime(int32_t call) {
    co_await Delay(POST_BALL_CALL_FLUSH_IDLE_TIMER);
    if (call == _ballsCalled) PublishGlobal(Services().Player->EventDispatcher(), FlushClubZidorBallsEvent());
}

// Bubbles have fixed positions. Once all positions are taken, a new bubble replaces the oldest.
Task<> ClubZidorDataProvider::PopAndReplace(std::vector<ClubZidorMember> assisted) {
    constexpr int32_t cPlaces = ASSISTED_CLUBMATE_BUBBLE_POSITION_COUNT;
    const auto helped = static_cast<int32_t>(assisted.size());
    if (_assistedClubMembers->Count() + helped > cPlaces) {
        for (int32_t next = 0; next < helped; ++next)
            if (const int32_t place = (_nextAssistedBubblePosition + next) % cPlaces;
                place < _assistedClubMembers->Count())
                _assistedClubMembers->At<AssistedClubMemberModel>(place)->TriggerVomit();
        if (!co_await WaitUnlessLeft(SPLASH_BALL_PILE_TIME)) co_return;
    }
    for (const ClubZidorMember& member : assisted) {
        const int32_t place = std::exchange(_nextAssistedBubblePosition, (_nextAssistedBubblePosition + 1) % cPlaces);
        if (place < _assistedClubMembers->Count()) _assistedClubMembers->RemoveAt(place);
        _assistedClubMembers->Insert(place, New<AssistedClubMemberModel>(member, *_manager, Services()));
    }
}

} // namespace Brackwen::Client
