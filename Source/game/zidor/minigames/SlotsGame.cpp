#include "game/zidor/minigames/SlotsGame.h"

#include "game/MetaSimulation.h"
#include "game/resources/ResourceInventory.h"

#include <algorithm>
#include <numeric>

namespace Brackwen::Sim::Meta {

void SlotsGame::Describe(DescriptionOf<SlotsGame>& type) {
    using Self = SlotsGame;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoRef, _reelsBySymbolIndex, _betLevel, _lastPlayTime)
}

int32_t SlotsGame::AmountOf(int32_t resourceID) const { return MetaSim()->Resources()->At(resourceID)->Current(); }

int32_t SlotsGame::BetAmountAt(int32_t payoutMultiplier) const {
    const Ref<ProtoSlotsGame> proto = Proto();
    return proto->BaseBetAmount * payoutMultiplier * proto->GlobalMultiplier;
}

// Throws if the bet level no longer exists, because an update or an economy modifier may have shortened the list of
// multipliers.
int32_t SlotsGame::GetPayoutMultiplier() const {
    if (!HasBetLevel(_betLevel))
        throw ArgumentOutOfRangeException(
            Format("Slot machine {0} has no bet level {1}", Proto()->GameId(), _betLevel));
    return PayoutMultipliers()[static_cast<size_t>(_betLevel)];
}

// Returns the player's last bet if it is recent, still available, and affordable. Otherwise, returns the highest bet
// that the player can afford five times. If there is none, returns the smallest bet.
int32_t SlotsGame::CalculateInitialBetAmount() const {
    static constexpr TimeSpan cBetLifetime = TimeSpan::FromHours(1);
    static constexpr int64_t cAffordableSpins = 5;
    const int64_t balance = GetCurrencyBalance();
    const bool isLastBetValid = HasBetLevel(_betLevel) && _lastPlayTime + cBetLifetime > Sim()->Now().ToDateTime();
    if (isLastBetValid && GetCostToPlay() <= balance) return GetCostToPlay();
    std::vector<int32_t> bets;
    for (const int32_t multiplier : PayoutMultipliers()) bets.push_back(BetAmountAt(multiplier));
    if (bets.empty()) return GetCostToPlay(); // throws, because there is no bet level
    const int32_t smallest = std::ranges::min(bets);
    std::erase_if(bets, [&](int32_t bet) { return bet * cAffordableSpins > balance; });
    return bets.empty() ? smallest : std::ranges::max(bets);
}

std::vector<int32_t> SlotsGame::GetJackpotValues() const {
    const Ref<ProtoSlotsGame> proto = Proto();
    std::vector<int32_t> values;
    for (const int32_t value : proto->JackpotValues) values.push_back(value * proto->GlobalMultiplier);
    return values;
}

int32_t SlotsGame::GetJackpotLevel(int32_t amount) const {
    const std::vector<int32_t> values = GetJackpotValues();
    const auto found = std::ranges::find(values, amount);
    if (found == values.end())
        throw InvalidOperationException(Format("Slot machine {0} has no jackpot of {1}", Proto()->GameId(), amount));
    return static_cast<int32_t>(found - values.begin()) + 1;
}

std::string SlotsGame::GetCelebrationLevel(int32_t totalWin) const {
    const Ref<ProtoSlotsGame> proto = Proto();
    if (totalWin == 0 || proto->CelebrationLevels.empty()) return {};
    const auto above = std::ranges::find_if(proto->CelebrationLevelThresholds, [&](int32_t threshold) {
        return totalWin < threshold * proto->GlobalMultiplier;
    });
    const auto level = static_cast<size_t>(above - proto->CelebrationLevelThresholds.begin());
    return proto->CelebrationLevels[std::min(level, proto->CelebrationLevels.size() - 1)];
}

std::vector<GeneratedLoot> SlotsGame::DoSpin() {
    _lastPlayTime = Sim()->Now().ToDateTime();
    return GameSpecificSpinLogic();
}

template<class List> static JsonArray ArrayOf(const List& values) {
    return JsonArray(std::vector<JsonValue>(values.begin(), values.end()));
}

JsonArray SlotsGame::GroupByReel(const Reels& values) {
    JsonArray reels;
    for (auto reel = values.begin(); reel != values.end(); reel += cRows)
        reels.Add(JsonArray(std::vector<JsonValue>(reel, reel + cRows)));
    return reels;
}

JsonArray SlotsGame::WinThresholds(int32_t totalWin) const {
    return totalWin > 0 ? JsonArray{GetCelebrationLevel(totalWin)} : JsonArray();
}

JsonObject SlotsGame::Common(JsonArray deltas) const {
    return {{"Balances", JsonObject{{"Credits", GetCurrencyBalance()},
                                    {"Premium", AmountOf(PremiumResourceProtoID())},
                                    {"Deltas", std::move(deltas)}}}};
}

JsonObject SlotsGame::Delta(int32_t amount, std::string_view currencyType) {
    return {{"Amount", amount}, {"CurrencyType", currencyType}, {"Reason", "ReelSpin"}};
}

JsonObject SlotsGame::BuildStateResponse() const {
    static constexpr int32_t cNoLimit = 9999999;
    const Ref<ProtoSlotsGame> proto = Proto();
    JsonArray levels;
    for (size_t i = 0; i < proto->CelebrationLevels.size(); ++i) {
        const bool hasLimit = i < proto->CelebrationLevelThresholds.size();
        levels.Add(JsonObject{
            {"Max", hasLimit ? proto->CelebrationLevelThresholds[i] * proto->GlobalMultiplier - 1 : cNoLimit},
            {"Level", proto->CelebrationLevels[i]}});
    }
    return {{"CostDescription", JsonObject{{"CostToPlay", BetAmountAt(1)},
                                           {"PaylineCount", proto->PaylineCount},
                                           {"CostPerPayline", 1},
                                           {"SideWager", 1}}},
            {"SymbolsAtIndexPosition", ArrayOf(proto->SymbolNames)},
            {"ValidPaylineWagers", ArrayOf(PayoutMultipliers())},
            {"ReelsBySymbolIndex", GroupByReel(_reelsBySymbolIndex)},
            {"WinCelebrationThresholds", JsonObject{{"Entries", std::move(levels)}}},
            {"PossibleBrisvaneJackpotState", ArrayOf(GetJackpotValues())},
            {"Common", Common({})}};
}

int32_t ChooseIndexByWeight(IRandomNumberGenerator& random, std::span<const FixedPointNumber> weights) {
    std::vector<FixedPointNumber> sums(weights.size());
    std::partial_sum(weights.begin(), weights.end(), sums.begin());
    if (sums.empty() || sums.back() <= 0) throw InvalidOperationException("Nothing to choose from has a weight");
    // Subtracts the smallest fraction, because RangeCanonical may return the upper bound.
    const FixedPointNumber drawn =
        random.RangeCanonical(FixedPointNumber::Zero, FixedPointNumber::CreateRaw(sums.back().Raw() - 1));
    return static_cast<int32_t>(std::ranges::upper_bound(sums, drawn) - sums.begin());
}

void ShuffleByKeys(IRandomNumberGenerator& random, std::vector<int32_t>& values) {
    std::vector<std::pair<FixedPointNumber, int32_t>> keyed;
    for (const int32_t value : values) {
        const FixedPointNumber key = random.GenerateCanonical();
        keyed.emplace_back(key, value);
    }
    std::ranges::stable_sort(keyed, {}, &std::pair<FixedPointNumber, int32_t>::first);
    std::ranges::transform(keyed, values.begin(), &std::pair<FixedPointNumber, int32_t>::second);
}

} // namespace Brackwen::Sim::Meta
