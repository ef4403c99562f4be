// Shows the balls that clubmates called while the player was away. The latest balls are in a tray, and fly to the
// player's card or burst. The other balls are counted down, while meteors strike the cells that they hit.
#include "features/clubbingo/ClubZidorBoardHold.h"
#include "features/room/BallTemplateData.h"
#include "game/zidor/content/ProtoZidorPattern.h"
#include "runtime/text/Format.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/effects/LootVomitProvider.h"

#include <random>

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

// Milliseconds.
static constexpr int32_t POPULATE_CLUBMATE_BALL_DELAY = 100;
static constexpr int32_t DELAY_BETWEEN_POPULATE_AND_RESOLVE = 200;
static constexpr int32_t RESOLVE_CLUBMATE_BALL_DELAY_HIT = 300;
static constexpr int32_t RESOLVE_CLUBMATE_BALL_DELAY_MISS = 400;
static constexpr int32_t DELAY_BETWEEN_RESOLUTION_AND_TRANSITION = 500;

// Seconds, for few calls and for many calls.
static constexpr double RESOLVE_CLUBMATE_EXTRA_COUNTDOWN_MIN_DURATION = 1, cFewCalls = 20;
static constexpr double RESOLVE_CLUBMATE_EXTRA_COUNTDOWN_MAX_DURATION = 3.6, cManyCalls = 150;

static constexpr int32_t cMiss = -1;

void ClubZidorDataProvider::HandleClubZidorReady() {
    _dialogIsActive = true;
    if (_manager->UnseenBallCalls > 0) ForgetTask(HandleUnresolvedClubmateBalls());
}

ClubZidorDataProvider::CellsByNumber ClubZidorDataProvider::GetDaubableCells() const {
    CellsByNumber cells;
    if (!_manager->Card()) return cells;
    for (int32_t index = 0; const ClubZidorCell& cell : _manager->Card()->ClubZidorCells) {
        if (cell.CellState == ZidorCardCellState::called) cells[cell.CellValue] = index;
        ++index;
    }
    return cells;
}

// All calls are applied to the player's card immediately. Only the animation shows them one after the other.
Task<> ClubZidorDataProvider::HandleUnresolvedClubmateBalls() {
    const Hold hold(*this);
    const auto shown = std::min(_manager->UnseenBallCalls, ClubZidorManager::ClubmateCallHistoryCount);
    _additionalClubCallsToResolve->Set(_manager->UnseenBallCalls - shown);
    std::vector<int32_t> tray; // the latest first
    const std::vector<ClubZidorBall>& called = _manager->CalledBalls;
    for (auto ball = called.rbegin(); ball != called.rend() && std::ssize(tray) < shown; ++ball)
        if (ball->CellCallerID != _manager->Qzid()) tray.push_back(ball->Value);
    const CellsByNumber daubables = GetDaubableCells();
    _hasBlackoutRewards = false;
    _blackoutSequencePending = _manager->ResolveClubmateBalls();
    const Task<> resolved = Services().Sequencer->SequencePresentation(
        [self = RefTo(this), tray, daubables] { return self->ShowClubmateCalls(tray, daubables); });
    co_await resolved.End();
    Trigger("club_zidor_finished_resolving_clubmate_balls");
    resolved.ThrowUnlessSucceeded();
}

Task<> ClubZidorDataProvider::ShowClubmateCalls(std::vector<int32_t> tray, CellsByNumber daubables) {
    CellsByNumber others = daubables;
    for (const int32_t number : tray) others.Remove(number);
    if (!co_await ResolveTray(tray, daubables) || !co_await CountDown(others)) co_return;
    if (_blackoutSequencePending) ForgetTask(DoBlackoutSequence());
    co_await WaitUnlessLeft(DELAY_BETWEEN_RESOLUTION_AND_TRANSITION);
}

// ResolveTray and CountDown return false if the player has left the page.
Task<bool> ClubZidorDataProvider::ResolveTray(std::vector<int32_t> tray, CellsByNumber daubables) {
    const auto count = static_cast<int32_t>(tray.size());
    for (int32_t index = count - 1; index >= 0; --index) {
        const int32_t number = tray[static_cast<size_t>(index)];
        BallTemplateData ball{.NumberValue = number, .GameType = ZidorGameType::ClubZidor, .BallIndex = index};
        if (const auto column = _columns->ColumnOf(number)) {
            ball.BallIcon = column->Icon;
            ball.ColumnLetter = column->Label;
        }
        Trigger("zidor_add_ball_start", ball);
        if (!co_await WaitUnlessLeft(10)) co_return false;
    }
    for (int32_t index = 0; index < count; ++index) {
        Trigger("club_zidor_grow_in_clubmate_ball", index);
        PlaySound("Play_ui_club_zidor_ball_appear");
        if (!co_await WaitUnlessLeft(POPULATE_CLUBMATE_BALL_DELAY)) co_return false;
    }
    if (!co_await WaitUnlessLeft(DELAY_BETWEEN_POPULATE_AND_RESOLVE)) co_return false;
    for (int32_t index = 0; index < count; ++index) {
        const int32_t number = tray[static_cast<size_t>(index)];
        const bool hits = daubables.Contains(number);
        if (hits) {
            Trigger("club_zidor_emit_clubmate_called_ball_doober",
                    ClubZidorEmitBallDooberParam{index, FlyToCell(daubables.At(number), LootVomitType::Curve)});
            daubables.Remove(number); // another clubmate may have called the same number
        } else {
            PlaySound("Play_ui_club_zidor_ball_explode");
            Trigger("club_zidor_explode_unused_clubmate_ball", index);
        }
        if (!co_await WaitUnlessLeft(hits ? RESOLVE_CLUBMATE_BALL_DELAY_HIT : RESOLVE_CLUBMATE_BALL_DELAY_MISS))
            co_return false;
    }
    co_return true;
}

// The order in which these calls hit the cells is no longer known, so the meteors strike in random order.
Task<bool> ClubZidorDataProvider::CountDown(CellsByNumber daubables) {
    const int32_t calls = _additionalClubCallsToResolve->Value();
    std::vector<int32_t> outcomes;
    for (const auto& [number, cell] : daubables) outcomes.push_back(cell);
    outcomes.resize(std::max(outcomes.size(), static_cast<size_t>(calls)), cMiss);
    std::ranges::shuffle(outcomes, std::minstd_rand(std::random_device()()));

    const double share = std::clamp((calls - cFewCalls) / (cManyCalls - cFewCalls), 0.0, 1.0);
    const auto duration = TimeSpan::FromSeconds(
        std::lerp(RESOLVE_CLUBMATE_EXTRA_COUNTDOWN_MIN_DURATION, RESOLVE_CLUBMATE_EXTRA_COUNTDOWN_MAX_DURATION, share));
    const TimeSpan start = Services().Clock->Elapsed();
    std::deque<int32_t> strikes;
    const auto strike = [&] {
        _meteorLootVomitModel->Set(FlyToCell(strikes.front(), LootVomitType::ClubZidorUnshownBallMeteor));
        strikes.pop_front();
    };
    for (bool isOver = false; !isOver || !strikes.empty();) {
        if (!co_await WaitUnlessLeft(1)) co_return false;
        const TimeSpan played = Services().Clock->Elapsed() - start;
        isOver = played >= duration;
        const double remaining = isOver ? 0 : calls * (1 - played.TotalSeconds() / duration.TotalSeconds());
        _additionalClubCallsToResolve->Set(static_cast<int32_t>(remaining));
        for (; remaining < static_cast<double>(outcomes.size()); outcomes.pop_back())
            if (outcomes.back() != cMiss) strikes.push_back(outcomes.back());
        if (!strikes.empty()) strike();
    }
    co_return true;
}

Ref<LootVomitData> ClubZidorDataProvider::FlyToCell(int32_t cell, LootVomitType type) {
    const auto flight =
        LootVomitProvider::GenerateGenericLootVomitData(Format("ClubZidorCell{0}", cell), "", 1, type, 1, 1);
    flight->OnFirstReachDestination.Add([board = WeakTo(this), cell, isClubmatesBall = type == LootVomitType::Curve] {
        const auto self = board.Lock();
        if (!self) return;
        self->Trigger("club_zidor_board_shake", isClubmatesBall);
        self->_clubCardModel->DaubSingleCell(cell);
        self->PlaySound("Play_ui_daub_number");
    });
    return flight;
}

} // namespace Brackwen::Client
