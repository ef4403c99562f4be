#pragma once
// The behaviour of a room's bots.
//
//     "bot_settings": {"lively": {"zidor_call_chance": 0.9, "amount_of_daubs": "Random.Range(20, 30)",
//         "amount_of_powerups": 2, "casino_multiplier": 1,
//         "rank_value": "ZidorWinnings + AmountOfDaubs * ChipsPerDaub",
//         "card_settings": [{"card_number": 4, "weight": 1, "required_percentage": 0.5, "max_percentage": 0.5},
//                           {"card_number": 1, "weight": 3, "max_percentage": 1}]}}
//
// The expressions are evaluated with a BotContext.
#include "content/ProtoObject.h"
#include "core/numbers/FixedPointNumber.h"
#include "expressions/CompiledExpression.h"
#include "game/zidor/Names.h"

namespace Vintrel::Sim::ZidorSim {
class BotContext;
}

namespace Brackwen::Sim::Proto {

using Vintrel::Sim::ZidorSim::BotContext;

// Determines how many bots play with this number of cards.
class CardSetting final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<CardSetting>& type);
    void Validate(IValidationServices& services) override;

    int32_t CardNumber = 0;
    int32_t Weight = 0;                  // relative probability among the settings below their MaxPercentage
    FixedPointNumber RequiredPercentage; // share of the bots that get this setting first, before any random picks
    FixedPointNumber MaxPercentage;
    Ref<Express::CompiledExpression<BotContext, bool>> IncludeIfExp;
};

class ProtoBotSettings final : public ProtoObject {
public:
    template<class T> using Formula = Ref<Express::CompiledExpression<BotContext, T>>;

    static void Describe(DescriptionOf<ProtoBotSettings>& type);

    int32_t TotalWeight() const;
    std::vector<Ref<CardSetting>> GetValidCardSettings(const Ref<BotContext>& context) const;

    // The probability that a bot calls a completed bingo. If the bot doesn't, it tries again after the next ball.
    Formula<FixedPointNumber> ZidorCallChance;
    // The bot's winnings besides its bingos, and the value by which it is ranked among the players. The formulas are
    // evaluated in this order.
    Formula<int32_t> AmountOfDaubs, AmountOfPowerups;
    Formula<FixedPointNumber> CasinoMultiplier;
    Formula<int32_t> RankValue;
    Array<Ref<CardSetting>> CardSettings;
};

} // namespace Brackwen::Sim::Proto
