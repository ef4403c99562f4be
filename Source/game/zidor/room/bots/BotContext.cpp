#include "game/zidor/room/bots/BotContext.h"

#include "game/zidor/room/ZidorRoomSim.h"

namespace Vintrel::Sim::ZidorSim {

BotContext::BotContext(const Ref<ZidorRoomSim>& room, Ref<IRandomNumberGenerator> random)
    : _room(room), _random(std::move(random)), _settings(room->Proto()->BotSettings.Proto()),
      _betLevel(room->Proto()->GetValidBetContexts().at(0)->BetLevel()), ChipsPerDaub(_betLevel->ChipsPerDaub),
      ChipsPerPowerup(_betLevel->ChipsPerPowerup) {}
BotContext::~BotContext() = default;

void BotContext::Describe(DescriptionOf<BotContext>& type) {
    using Self = BotContext;
    type.Implements<IBetContext>().Implements<ISimContext<ZidorRoomSim>>();
    type.Property("ProtoBotSettings", &Self::Settings);
    QZ_EACH(QZ_RECORD_FIELD, ZidorWinnings, AmountOfDaubs, AmountOfPowerups, CasinoMultiplier, ChipsPerDaub,
            ChipsPerPowerup)
}

Ref<ZidorRoomSim> BotContext::Sim() const { return _room.Lock(); }
Ref<ProtoZidorBetLevel> BotContext::BetLevel() const { return _betLevel; }

int32_t BotContext::GetRankValue(int64_t bot, int32_t winnings) {
    if (const BotValues* known = _valuesByBot.Find(bot)) {
        std::tie(AmountOfDaubs, AmountOfPowerups, CasinoMultiplier) = *known;
    } else {
        AmountOfDaubs = _settings->AmountOfDaubs->Evaluate(this);
        AmountOfPowerups = _settings->AmountOfPowerups->Evaluate(this);
        CasinoMultiplier = _settings->CasinoMultiplier->Evaluate(this);
        _valuesByBot.Add(bot, {AmountOfDaubs, AmountOfPowerups, CasinoMultiplier});
    }
    ZidorWinnings = winnings;
    return _settings->RankValue->Evaluate(this);
}

} // namespace Vintrel::Sim::ZidorSim
