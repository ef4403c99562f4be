#pragma once
// Fills a room with bots. Bots don't daub during the round. Instead, their cards are played to the end as soon as the
// start of the round is known, and their calls are scheduled. After that, bots need almost no CPU time.
//
//     int64_t bot = bots->CreateBot(joinTime);
//     bots->RunBots(room->CommandTime());               // sends the bot commands that are due to the room
//
// Only the copy of the room with InitiateCommands runs bots. All other copies just receive the bots' commands, so bots
// may use any number of random numbers.
#include "game/zidor/cards/AutoPlay.h"
#include "game/zidor/room/RoomCommands.h"
#include "game/zidor/room/bots/BotContext.h"

#include <deque>
#include <mutex>

namespace Vintrel::Sim::ZidorSim {

class BotManager final : public Object {
public:
    BotManager(const Ref<ZidorRoomSim>& room, int64_t seed);

    const Ref<BotContext>& Context() const noexcept { return _context; }
    int64_t CreateBot(SimTime joinTime);
    void RunBots(SimTime now);
    SimTime GetNextUpdateTime() const;

private:
    struct Bot {
        int64_t QzID;
        int32_t CardCount;
        SimTime JoinTime;
    };
    struct ScheduledCommand {
        SimTime Time;
        Ref<RoomCommands::Command> Command;
    };

    int32_t GetBotCardNumber();
    Ref<CardSetting> PickCardSetting();
    void PlanCalls(const Bot& bot);
    void Schedule(SimTime time, int64_t qzid, Ref<RoomCommands::Command> command);
    void Send(const ScheduledCommand& scheduled);

    const WeakRef<ZidorRoomSim> _room;
    const Ref<IRandomNumberGenerator> _random;
    const Ref<BotContext> _context;

    // State for choosing the next bot's number of cards.
    const int32_t _expectedBots;
    int32_t _totalWeight; // of all settings below their MaxPercentage, even if excluded by `include_if`
    Dictionary<int32_t, int32_t> _botsWithCardNumber;
    std::vector<Ref<CardSetting>> _availableCardSettings;
    std::deque<Ref<CardSetting>> _requiredCardSettings;

    int32_t _botCount = 0;
    std::vector<Bot> _unplannedBots; // bots that joined before the start of the round was known
    bool _areCallsPlanned = false;
    std::deque<ScheduledCommand> _scheduledCommands; // sorted by time
    SimTime _lastProcessedTime = SimTime::FromFrame(0);
    mutable std::recursive_mutex _mutex; // locked before the room's mutex
};

} // namespace Vintrel::Sim::ZidorSim
