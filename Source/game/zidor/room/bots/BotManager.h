#pragma once
// Fills the seats of a room that no player has taken. Bots don't daub: as soon as the beginning of the round is known,
// their cards are played to the end, and what they will call is written down. So letting them play costs next to
// nothing.
//
//     int64_t bot = bots->CreateBot(joinTime);
//     bots->RunBots(room->CommandTime());               // sends the room what is due
//
// Only the room that decides has bots. All other copies only receive the bots' commands, so bots may draw as they like.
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

    // How many cards the next bots get.
    const int32_t _expectedBots;
    int32_t _totalWeight; // adds up all settings that aren't used up, even those that don't count in this room
    Dictionary<int32_t, int32_t> _botsWithCardNumber;
    std::vector<Ref<CardSetting>> _availableCardSettings;
    std::deque<Ref<CardSetting>> _requiredCardSettings;

    int32_t _botCount = 0;
    std::vector<Bot> _unplannedBots; // until the beginning of the round is known
    bool _areCallsPlanned = false;
    std::deque<Event> _events; // by their time
    SimTime _lastProcessedTime = SimTime::FromFrame(0);
    mutable std::recursive_mutex _mutex; // taken before the room's
};

} // namespace Vintrel::Sim::ZidorSim
