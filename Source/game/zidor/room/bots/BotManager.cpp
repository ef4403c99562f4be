#include "game/zidor/room/bots/BotManager.h"

#include "game/zidor/cards/CardDealing.h"
#include "game/zidor/room/ZidorRoomSim.h"
#include "game/zidor/room/bots/FakeNameGenerator.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Vintrel::Sim::ZidorSim {

BotManager::BotManager(const Ref<ZidorRoomSim>& room, int64_t seed)
    : _room(room), _random(New<LCGRandomAdapter>(New<LCGRandom>(seed))), _context(New<BotContext>(room, _random)),
      _expectedBots(room->Proto()->MaxPlayers - 1), _totalWeight(_context->Settings()->TotalWeight()),
      _availableCardSettings(_context->Settings()->GetValidCardSettings(_context)) {
    for (const Ref<CardSetting>& setting : _availableCardSettings)
        if (setting->RequiredPercentage > 0) _requiredCardSettings.push_back(setting);
}

int64_t BotManager::CreateBot(SimTime joinTime) {
    const std::lock_guard lock(_mutex);
    constexpr int64_t cFirstBot = -100;
    const int64_t qzid = cFirstBot - _botCount++;
    const Bot bot{qzid, GetBotCardNumber(), joinTime};

    const auto join = New<RoomCommands::Join>();
    join->CardCount = bot.CardCount;
    Schedule(joinTime, qzid, join);
    if (joinTime <= _lastProcessedTime) RunBots(_lastProcessedTime);
    if (_areCallsPlanned)
        PlanCalls(bot);
    else
        _unplannedBots.push_back(bot);
    return qzid;
}

// Cards.

int32_t BotManager::GetBotCardNumber() {
    const Ref<CardSetting> setting = _requiredCardSettings.empty() ? PickCardSetting() : _requiredCardSettings.front();
    if (!setting) return 0;
    const int32_t count = ++_botsWithCardNumber[setting->CardNumber];
    const auto isReached = [&](FixedPointNumber share) { return count >= (share * _expectedBots).ToInt(); };
    if (!_requiredCardSettings.empty() && isReached(setting->RequiredPercentage)) _requiredCardSettings.pop_front();
    if (isReached(setting->MaxPercentage) && std::erase(_availableCardSettings, setting) > 0)
        _totalWeight -= setting->Weight;
    return setting->CardNumber;
}

Ref<CardSetting> BotManager::PickCardSetting() {
    if (_availableCardSettings.empty()) return {};
    const int32_t drawn = _random->Range(1, _totalWeight);
    int32_t sum = 0;
    for (const Ref<CardSetting>& setting : _availableCardSettings)
        if ((sum += setting->Weight) >= drawn) return setting;
    return {};
}

// Calls.

void BotManager::PlanCalls(const Bot& bot) {
    constexpr TimeSpan cMinCallTime = TimeSpan::FromMilliseconds(500);
    const Ref<ZidorRoomSim> room = _room.Lock();
    const Ref<ProtoZidorRoom> proto = room->Proto();
    const auto& chanceFormula = _context->Settings()->ZidorCallChance;
    const FixedPointNumber chance = chanceFormula ? chanceFormula->Evaluate(_context)
                                                  : _random->Range(FixedPointNumber::OneHalf, FixedPointNumber::One);
    std::vector<PlannedCall> calls;
    for (const Ref<ZidorCardData>& card : GenerateZidorCards(*_random, *proto, bot.CardCount))
        card->PopulateAutoPlay(calls, _random.Get(), *room, chance, cMinCallTime, proto->BallInterval);
    if (calls.empty()) return;

    // A bot can't call a bingo before it has joined, so all of its calls are delayed by the same amount of time.
    const SimTime start = std::max({bot.JoinTime, room->RoundStartTime(), _lastProcessedTime});
    const SimTime earliest = std::ranges::min(calls, {}, &PlannedCall::Time).Time;
    SimTimeSpan shift;
    if (earliest < start) shift = start - earliest + room->GetFrameTimeSpan(TimeSpan::FromSeconds(1));
    for (const PlannedCall& planned : calls) {
        const auto call = New<RoomCommands::CallZidor>();
        call->CardIndex = planned.CardIndex;
        call->Zidor = planned.Pattern;
        Schedule(planned.Time + shift, bot.QzID, call);
    }
}

void BotManager::Schedule(SimTime time, int64_t qzid, Ref<RoomCommands::Command> command) {
    command->QzID = qzid;
    command->CommandTime = time;
    _scheduledCommands.insert(std::ranges::upper_bound(_scheduledCommands, time, {}, &ScheduledCommand::Time),
                              {time, std::move(command)});
}

void BotManager::RunBots(SimTime now) {
    const std::lock_guard lock(_mutex);
    if (!_areCallsPlanned && _room.Lock()->HasRoundStart()) {
        _areCallsPlanned = true;
        for (const Bot& bot : std::exchange(_unplannedBots, {})) PlanCalls(bot);
    }
    while (!_scheduledCommands.empty() && _scheduledCommands.front().Time <= now) {
        const ScheduledCommand due = _scheduledCommands.front();
        _scheduledCommands.pop_front();
        Send(due);
    }
    _lastProcessedTime = now;
}

void BotManager::Send(const ScheduledCommand& scheduled) {
    if (const auto join = scheduled.Command.As<RoomCommands::Join>())
        join->PlayerName = FakeNameGenerator::Generate(*_random);
    _room.Lock()->HandleCommand(*scheduled.Command);
}

SimTime BotManager::GetNextUpdateTime() const {
    const std::lock_guard lock(_mutex);
    return _scheduledCommands.empty() ? SimTime::MaxValue : _scheduledCommands.front().Time;
}

} // namespace Vintrel::Sim::ZidorSim
