#pragma once
// How a room's bots play.
//
//     "bot_settings": {"lively": {"zidor_call_chance": 0.9, "amount_of_daubs": "Random.Range(20, 30)",
//         "amount_of_powerups": 2, "casino_multiplier": 1,
//         "rank_value": "ZidorWinnings + AmountOfDaubs * ChipsPerDaub",
//         "card_settings": [{"card_number": 4, "weight": 1, "required_percentage": 0.5, "max_percentage": 0.5},
//                           {"card_number": 1, "weight": 3, "max_percentage": 1}]}}
//
// Its expressions see the BotContext.
#include "content/ProtoObject.h"
#include "core/numbers/FixedPointNumber.h"
#include "expressions/CompiledExpression.h"
#include "game/zidor/Names.h"

namespace Vintrel::Sim::ZidorSim {
class BotContext;
}

namespace Brackwen::Sim::Proto {

using Vintrel::Sim::ZidorSim::BotContext;

// How many of the bots play with this number of cards.
class CardSetting final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<CardSetting>& type);
    void Validate(IValidationServices& services) override;

    int32_t CardNumber = 0;
    int32_t Weight = 0;                  // in draws among the settings below their MaxPercentage
    FixedPointNumber RequiredPercentage; // this share of the bots gets the setting first, without a draw
    FixedPointNumber MaxPercentage;
    Ref<Express::CompiledExpression<BotContext, bool>> IncludeIfExp;
};

class ProtoBotSettings final : public ProtoObject {
public:
    template<class T> using Formula = Ref<Express::CompiledExpression<BotContext, T>>;

    static void Describe(DescriptionOf<ProtoBotSettings>& type);

    int32_t TotalWeight() const;
    std::vector<Ref<CardSetting>> GetValidCardSettings(const Ref<BotContext>& context) const;

    Formula<FixedPointNumber> ZidorCallChance; // that a bot calls a complete bingo; drawn again after each ball
    // What a bot would have won besides its bingos, and the value that ranks it among the players. They are evaluated
    // in this order.
    Formula<int32_t> AmountOfDaubs, AmountOfPowerups;
    Formula<FixedPointNumber> CasinoMultiplier;
    Formula<int32_t> RankValue;
    Array<Ref<CardSetting>> CardSettings;
};

} // namespace Brackwen::Sim::Proto
