#pragma once
// A service for jackpots that require a minimum bet. A machine has one or more jackpot levels, each with its own pool.
//
//     auto& jackpots = game.Service<ClassicProgressiveController>();
//     co_await jackpots.BuildProgressivePools();                // after the first reply
//     jackpots.GetJackpotLevel(5000)                            // the highest level that this bet can win, or 0
//     if (const auto won = jackpots.GetJackpotWonOnSpin()) …    // the last reply's win, until HandleProgressiveWin()
#include "slots/bonus/jackpots/IProgressivesMetaModel.h"
#include "slots/bonus/jackpots/ProgressiveDisplays.h"
#include "slots/model/CommonModel.h"
#include "slots/model/JackpotModels.h"
#include "slots/model/WagerController.h"

namespace ZodaDerira2 {

class ClassicProgressiveController : public Object {
public:
    static constexpr const char* cArtBundle = "_tolvanex/_feature/classicprogressives"; // shared by all machines

    explicit ClassicProgressiveController(SlotGame& game) : _game(game), _events(game.Events) {}

    Routine BuildProgressivePools();
    bool IsProgressiveActive() const noexcept { return _isActive; } // whether the machine has jackpots of this kind
    const std::vector<Ref<IProgressivePool>>& GetProgressivePools() const noexcept { return _pools; }
    Dictionary<int32_t, Ref<IProgressivePool>> GetProgressivePoolsToLevel() const;
    std::vector<std::string> GetEligibleProgressiveIds() const; // pools that the current bet can win

    int32_t GetJackpotLevel(int64_t fullWager) const;
    std::optional<LevelDisplay> GetTierDisplayForWager(int64_t fullWager) const;
    ProgressiveAssets GetProgressiveAssets() const { return _display ? _display->Assets : ProgressiveAssets(); }
    void PlaySound(const std::string& path) const; // plays a sound from cArtBundle
    bool IsSymbolOnAtIndex(int32_t reelIndex, int32_t symbolIndex) const;

    struct Won {
        int64_t amount = 0;
        LevelDisplay display;
    };
    std::optional<Won> GetJackpotWonOnSpin() const;
    void HandleProgressiveWin(); // afterwards, GetJackpotWonOnSpin() no longer returns the win

private:
    struct Level {
        int64_t minFullWager = 0, balance = 0;
        ProgressivePoolToLevel pool;
    };
    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);
    std::vector<Level> LevelsOf(const JackpotInfo& info, const std::string& id) const;
    std::optional<LevelDisplay> DisplayOf(int32_t level) const;
    const ModelStrategies::ProgressiveActive* ActiveModel(const Ref<ModelStrategies::ProgressiveModelStrategy>&) const;

    SlotGame& _game;
    EventsGroup _events;
    bool _isActive = false;
    std::optional<ProgressivesTypeDisplay> _display;
    std::vector<Level> _levels;
    std::vector<Ref<IProgressivePool>> _pools;
    std::optional<BetResponse> _currentBet;
    Ref<ModelStrategies::ProgressiveModelStrategy> _paidModel;
};

} // namespace ZodaDerira2
