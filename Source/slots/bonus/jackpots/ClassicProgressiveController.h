#pragma once
// The service for a machine's jackpots that require a minimum bet. There are one or more levels, each with a pool.
//
//     auto& jackpots = game.Service<ClassicProgressiveController>();
//     co_await jackpots.BuildProgressivePools();                // once the first reply has come
//     jackpots.GetJackpotLevel(5000)                            // the highest that this bet may win; 0: none
//     if (const auto won = jackpots.GetJackpotWonOnSpin()) …    // by the last reply, until HandleProgressiveWin()
#include "slots/bonus/jackpots/IProgressivesMetaModel.h"
#include "slots/bonus/jackpots/ProgressiveDisplays.h"
#include "slots/model/CommonModel.h"
#include "slots/model/JackpotModels.h"
#include "slots/model/WagerController.h"

namespace ZodaDerira2 {

class ClassicProgressiveController : public Object {
public:
    static constexpr const char* cArtBundle = "_tolvanex/_feature/classicprogressives"; // shared by all such machines

    explicit ClassicProgressiveController(SlotGame& game) : _game(game), _events(game.Events) {}

    Routine BuildProgressivePools();
    bool IsProgressiveActive() const noexcept { return _isActive; } // the machine has such jackpots
    const std::vector<Ref<IProgressivePool>>& GetProgressivePools() const noexcept { return _pools; }
    Dictionary<int32_t, Ref<IProgressivePool>> GetProgressivePoolsToLevel() const;
    std::vector<std::string> GetEligibleProgressiveIds() const; // pools that the current bet may win

    int32_t GetJackpotLevel(int64_t fullWager) const;
    std::optional<LevelDisplay> GetTierDisplayForWager(int64_t fullWager) const;
    ProgressiveAssets GetProgressiveAssets() const { return _look ? _look->Assets : ProgressiveAssets(); }
    void PlaySound(const std::string& path) const; // a sound in cArtBundle
    bool IsSymbolOnAtIndex(int32_t reelIndex, int32_t symbolIndex) const;

    struct Won {
        int64_t amount = 0;
        LevelDisplay display;
    };
    std::optional<Won> GetJackpotWonOnSpin() const;
    void HandleProgressiveWin(); // GetJackpotWonOnSpin() won't return this win again, even if replies keep its model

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
    std::optional<ProgressivesTypeDisplay> _look;
    std::vector<Level> _levels;
    std::vector<Ref<IProgressivePool>> _pools;
    std::optional<BetResponse> _currentBet;
    Ref<ModelStrategies::ProgressiveModelStrategy> _paid;
};

} // namespace ZodaDerira2
