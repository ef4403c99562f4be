#pragma once
// The context in which bot settings are evaluated: the room, the bet, and the winnings of the bot being ranked. All
// bots in a room share one context.
#include "game/zidor/content/BetContext.h"
#include "game/zidor/room/bots/ProtoBotSettings.h"
#include "runtime/collections/Dictionary.h"

#include <tuple>

namespace Vintrel::Sim::ZidorSim {

class ZidorRoomSim;

class BotContext final : public Object, public IBetContext, public ISimContext<ZidorRoomSim> {
public:
    BotContext(const Ref<ZidorRoomSim>& room, Ref<IRandomNumberGenerator> random);
    ~BotContext() override;
    static void Describe(DescriptionOf<BotContext>& type);

    Ref<ZidorRoomSim> Sim() const override;
    Ref<IRandomNumberGenerator> Random() const override { return _random; }
    Ref<ProtoZidorBetLevel> BetLevel() const override;
    const Ref<ProtoBotSettings>& Settings() const noexcept { return _settings; }

    // Returns the value by which the bot is ranked. The bot's daubs, powerups and multiplier are evaluated only on the
    // first call.
    int32_t GetRankValue(int64_t bot, int32_t winnings);

private:
    // A bot's AmountOfDaubs, AmountOfPowerups and CasinoMultiplier. They are cached, because their formulas may use
    // random numbers.
    using BotValues = std::tuple<int32_t, int32_t, FixedPointNumber>;

    WeakRef<ZidorRoomSim> _room;
    Ref<IRandomNumberGenerator> _random;
    Ref<ProtoBotSettings> _settings;
    Ref<ProtoZidorBetLevel> _betLevel; // the room's highest bet level

    // Values of the bot being ranked. While the bot's AmountOfDaubs, AmountOfPowerups and CasinoMultiplier are
    // evaluated, ZidorWinnings still belongs to the previous bot.
    int32_t ZidorWinnings = 0;
    int32_t AmountOfDaubs = 0, AmountOfPowerups = 0;
    FixedPointNumber CasinoMultiplier = FixedPointNumber::One;
    int32_t ChipsPerDaub = 0, ChipsPerPowerup = 0;
    Dictionary<int64_t, BotValues> _valuesByBot; // cached for bots that have been ranked
};

} // namespace Vintrel::Sim::ZidorSim
