#include "game/zidor/room/bots/ProtoBotSettings.h"

#include "content/ProtoDescription.h"
#include "game/zidor/room/bots/BotContext.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

void CardSetting::Describe(DescriptionOf<CardSetting>& type) {
    ProtoDescription b(type);
    b.Inside<ProtoBotSettings>();
    QZ_KEY(CardNumber, "card_number");
    QZ_KEY(Weight, "weight");
    QZ_KEY(RequiredPercentage, "required_percentage");
    QZ_KEY(MaxPercentage, "max_percentage");
    QZ_KEY(IncludeIfExp, "include_if");
}

void CardSetting::Validate(IValidationServices& services) {
    ProtoComponent::Validate(services);
    const auto require = [&](bool isMet, std::string_view error, const auto&... values) {
        if (!isMet) services.RecordError(Format(error, *this, values...));
    };
    require(CardNumber >= 0, "{0}'s card number ({1}) must be greater than or equal to 0.", CardNumber);
    require(Weight >= 0, "{0}'s weight ({1}) must be greater than or equal to 0.", Weight);
    require(RequiredPercentage >= 0 && RequiredPercentage <= 1,
            "{0}'s required percentage ({1}) must be greater than or equal to 0 and less than or equal to 1.",
            RequiredPercentage);
    require(MaxPercentage > 0 && MaxPercentage <= 1,
            "{0}'s max percentage ({1}) must be greater than 0 and less than or equal to 1.", MaxPercentage);
    require(MaxPercentage >= RequiredPercentage,
            "{0}'s max percentage ({1}) must be greater than or equal to its required percentage ({2}).", MaxPercentage,
            RequiredPercentage);
}

QZ_CONTENT(
    ProtoBotSettings, Category("bot_settings"), QZ_KEY(ZidorCallChance, "zidor_call_chance"),
    QZ_KEY(AmountOfDaubs, "amount_of_daubs").Required("'bot_settings' must define an 'amount_of_daubs' expression."),
    QZ_KEY(AmountOfPowerups, "amount_of_powerups")
        .Required("'bot_settings' must define an 'amount_of_powerups' expression."),
    QZ_KEY(RankValue, "rank_value").Required("'bot_settings' must define a 'rank_value' expression."),
    QZ_KEY(CasinoMultiplier, "casino_multiplier")
        .Required("'bot_settings' must define a 'casino multiplier' expression."),
    QZ_KEY(CardSettings, "card_settings")
        .Required("'bot_settings' must define at least one entry within 'card_settings'.")
        .Validated())

int32_t ProtoBotSettings::TotalWeight() const {
    int32_t total = 0;
    for (const Ref<CardSetting>& setting : CardSettings) total += setting->Weight;
    return total;
}

std::vector<Ref<CardSetting>> ProtoBotSettings::GetValidCardSettings(const Ref<BotContext>& context) const {
    std::vector<Ref<CardSetting>> valid;
    for (const Ref<CardSetting>& setting : CardSettings)
        if (!setting->IncludeIfExp || setting->IncludeIfExp->Evaluate(context)) valid.push_back(setting);
    return valid;
}

} // namespace Brackwen::Sim::Proto
