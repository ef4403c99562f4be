#pragma once
// The context in which the settings of bots are evaluated: the room, the bet, and what the bot that is being ranked has
// won. All bots of a room share one.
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

    // Returns the value by which the bot is ranked with these winnings. Its daubs, powerups and multiplier stay the
    // same after the first call.
    int32_t Rank(int64_t bot, int32_t winnings);

private:
    using Round = std::tuple<int32_t, int32_t, FixedPointNumber>; // daubs, powerups and multiplier, which may be drawn

    WeakRef<ZidorRoomSim> _room;
    Ref<IRandomNumberGenerator> _random;
    Ref<ProtoBotSettings> _settings;
    Ref<ProtoZidorBetLevel> _betLevel; // the highest of the room

    // While AmountOfDaubs, AmountOfPowerups and CasinoMultiplier are evaluated, ZidorWinnings is still that of the
    // previous bot.
    int32_t ZidorWinnings = 0;
    int32_t AmountOfDaubs = 0, AmountOfPowerups = 0;
    FixedPointNumber CasinoMultiplier = FixedPointNumber::One;
    int32_t ChipsPerDaub = 0, ChipsPerPowerup = 0;
    Dictionary<int64_t, Round> _rounds; // for the bots that have been ranked
};

} // namespace Vintrel::Sim::ZidorSim
