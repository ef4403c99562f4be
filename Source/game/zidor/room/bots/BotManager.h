#pragma once
// Fills the free seats of a room with bots. They don't daub: as soon as the start of the round is known, their cards
// are played to the end, and their calls are scheduled. After that, bots cost next to nothing.
//
//     int64_t bot = bots->CreateBot(joinTime);
//     bots->RunBots(room->CommandTime());               // sends the room what is due
//
// Only the room with InitiateCommands has bots. All other copies just receive the bots' commands, so it doesn't matter
// how many random numbers bots draw.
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
    struct Event {
        SimTime Time;
        Ref<RoomCommands::Command> Command;
    };

    int32_t GetBotCardNumber();
    Ref<CardSetting> PickCardSetting();
    void PlanCalls(const Bot& bot);
    void Schedule(SimTime time, int64_t qzid, Ref<RoomCommands::Command> command);
    void Send(const Event& event);

    const WeakRef<ZidorRoomSim> _room;
    const Ref<IRandomNumberGenerator> _random;
    const Ref<BotContext> _context;

    // These decide how many cards the next bot gets.
    const int32_t _expectedBots;
    int32_t _totalWeight; // of all settings below their maximum, even of those that `include_if` excludes
    Dictionary<int32_t, int32_t> _botsWithCardNumber;
    std::vector<Ref<CardSetting>> _availableCardSettings;
    std::deque<Ref<CardSetting>> _requiredCardSettings;

    int32_t _botCount = 0;
    std::vector<Bot> _unplannedBots; // until the beginning of the round is known
    bool _areCallsPlanned = false;
    std::deque<Event> _events; // sorted by time
    SimTime _lastProcessedTime = SimTime::FromFrame(0);
    mutable std::recursive_mutex _mutex; // locked before the room's mutex
};

} // namespace Vintrel::Sim::ZidorSim
