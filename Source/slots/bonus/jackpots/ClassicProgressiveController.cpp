#include "slots/bonus/jackpots/ClassicProgressiveController.h"

#include "runtime/text/Strings.h"
#include "slots/config/ConfigDocuments.h"
#include "slots/sound/SoundManager.h"

namespace ZodaDerira2 {

using namespace ModelStrategies;

static constexpr const char* cBundle = "_common/zodaderira2/Config";

Routine ClassicProgressiveController::BuildProgressivePools() {
    const auto isThisMachine = [this](const std::string& id) { return EqualsIgnoringCase(id, _game.Name); };
    std::optional<ClassicProgressivesDisplay> all;
    co_await LoadRecord(_game, cBundle, "ClassicProgressivesDisplay", all);
    if (!all) co_return;
    const auto game =
        std::ranges::find_if(all->ProgressiveGames, isThisMachine, &ClassicProgressiveGameDisplay::ServerGameId);
    if (game == all->ProgressiveGames.end()) co_return;
    co_await LoadRecord(_game, cBundle, game->ProgressiveType + "ProgressivesType", _display);

    const std::string id = game->ProgressiveId.empty() ? game->ServerGameId : game->ProgressiveId;
    const auto model = _game.Models.Get<CommonModelStrategy>();
    if (!model || !model->Common || !model->Common->Jackpots3) co_return;
    const JackpotInfo& info = *model->Common->Jackpots3;
    const auto isOfThisMachine = [&](const GameJackpot& jackpot) { return EqualsIgnoringCase(jackpot.GameId, id); };
    if (std::ranges::none_of(info.GameJackpots, isOfThisMachine)) co_return;

    _levels = LevelsOf(info, id);
    ProgressivesStateData state;
    for (const Level& level : _levels) state[level.pool.PoolId] = {.Jackpot = Decimal(level.balance)};
    _pools =
        _levels.empty() ? std::vector<Ref<IProgressivePool>>() : OpenPools(_game.Host->ProgressivesMetaModel(), state);
    _isActive = true;
    _events.RegisterEvent(CoreEvents::CHANGE_WAGER_COMPLETE,
                          HandlerOf(this, &ClassicProgressiveController::Handle_CHANGE_WAGER_COMPLETE));
}

// If `info` contains several entries for the machine, the last entry that has levels is used.
std::vector<ClassicProgressiveController::Level> ClassicProgressiveController::LevelsOf(const JackpotInfo& info,
                                                                                        const std::string& id) const {
    std::vector<Level> levels;
    const auto add = [&](int32_t jackpotId, int64_t minFullWager, int32_t level) {
        if (const GameJackpotIndex* index = info.JackpotIDToWinEvents.Find(jackpotId))
            levels.push_back({minFullWager, index->Balance, {level, id + "_" + std::to_string(level)}});
    };
    for (const GameJackpot& jackpot : info.GameJackpots) {
        if (!EqualsIgnoringCase(jackpot.GameId, id)) continue;
        if (!jackpot.CatsIfMLP.empty()) {
            levels.clear();
            for (const MultiLevelJackpot& level : jackpot.CatsIfMLP[0])
                add(level.JackpotID, level.MinFullWager, level.Level);
        } else if (!jackpot.CatIfSingle.empty()) {
            levels.clear();
            add(jackpot.CatIfSingle[0].JackpotID, jackpot.CatIfSingle[0].MinFullWager, 1);
        }
    }
    return levels;
}

void ClassicProgressiveController::Handle_CHANGE_WAGER_COMPLETE(const Value& data) {
    if (data.Is<BetResponse>()) _currentBet = data.As<BetResponse>();
}

Dictionary<int32_t, Ref<IProgressivePool>> ClassicProgressiveController::GetProgressivePoolsToLevel() const {
    Dictionary<int32_t, Ref<IProgressivePool>> byLevel;
    for (const auto& pool : _pools)
        for (const Level& level : _levels)
            if (EqualsIgnoringCase(level.pool.PoolId, pool->ProgressivePoolId())) {
                byLevel[level.pool.Level] = pool;
                break;
            }
    return byLevel;
}

std::vector<std::string> ClassicProgressiveController::GetEligibleProgressiveIds() const {
    const int64_t bet = _currentBet ? _currentBet->_totalBet : _game.Service<WagerController>().GetTotalWager();
    std::vector<std::string> ids;
    for (const Level& level : _levels)
        if (level.minFullWager <= bet) ids.push_back(level.pool.PoolId);
    return ids;
}

int32_t ClassicProgressiveController::GetJackpotLevel(int64_t fullWager) const {
    const Level* best = nullptr;
    for (const Level& level : _levels)
        if (level.minFullWager <= fullWager && (!best || level.minFullWager > best->minFullWager)) best = &level;
    return best ? best->pool.Level : 0;
}

std::optional<LevelDisplay> ClassicProgressiveController::DisplayOf(int32_t level) const {
    if (!_display) return {};
    const auto found = std::ranges::find(_display->LevelsToDisplay, level, &LevelDisplay::Level);
    return found == _display->LevelsToDisplay.end() ? std::nullopt : std::optional(*found);
}

std::optional<LevelDisplay> ClassicProgressiveController::GetTierDisplayForWager(int64_t fullWager) const {
    return DisplayOf(GetJackpotLevel(fullWager));
}

void ClassicProgressiveController::PlaySound(const std::string& path) const {
    _game.Service<SoundManager>().PlaySoundEffect(cArtBundle, path, {});
}

const ProgressiveActive* ClassicProgressiveController::ActiveModel(const Ref<ProgressiveModelStrategy>& model) const {
    const bool hasActive = model && !model->Progressive.empty() && !model->Progressive[0].Active.empty();
    return hasActive ? &model->Progressive[0].Active[0] : nullptr;
}

std::optional<ClassicProgressiveController::Won> ClassicProgressiveController::GetJackpotWonOnSpin() const {
    const auto model = _game.Models.Get<ProgressiveModelStrategy>();
    const ProgressiveActive* active = ActiveModel(model);
    if (!active || model == _paidModel || active->OnWin2.empty() || active->OnWin2[0].Conventional.empty()) return {};
    const ProgressiveWon& won = active->OnWin2[0].Conventional[0];
    const auto display = DisplayOf(won.PossibleWinLevel.empty() ? 1 : won.PossibleWinLevel[0]);
    if (!display) return {};
    if (!won.JackpotWinAmount) throw Exception("The reply reports a jackpot win without its amount.");
    return Won{*won.JackpotWinAmount, *display};
}

void ClassicProgressiveController::HandleProgressiveWin() { _paidModel = _game.Models.Get<ProgressiveModelStrategy>(); }

bool ClassicProgressiveController::IsSymbolOnAtIndex(int32_t reelIndex, int32_t symbolIndex) const {
    const ProgressiveActive* active = ActiveModel(_game.Models.Get<ProgressiveModelStrategy>());
    if (!active || reelIndex < 0 || reelIndex >= std::ssize(active->PerReelRowNumbersContainingSymbols)) return false;
    const auto& rows = active->PerReelRowNumbersContainingSymbols[static_cast<size_t>(reelIndex)];
    return !rows.empty() && rows[0] == symbolIndex;
}

} // namespace ZodaDerira2
