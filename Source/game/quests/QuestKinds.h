#pragma once
// The kinds of event-based quests. Each kind counts one type of event and has its own content category.
//
//     const QuestKind& kind = proto->Kind();
//     if (kind.HappensInRounds()) …                              // the client reports the events: QuestPresentations.h
//     subscriber.SubscribeGlobal(dispatcher, kind.Event.Handler(act));
#include "game/quests/ProtoQuestEventBased.h"
#include "game/triggers/EventKind.h"

namespace Brackwen::Sim::Quests {

struct QuestKind {
    using RoomEvent = Vintrel::Sim::ZidorSim::IZidorRoomEvent;

    static std::span<const QuestKind> All();
    static const QuestKind& Of(std::string_view protoPath); // throws KeyNotFoundException for other content

    // Returns whether the events happen in a bingo round rather than in the player's simulation.
    bool HappensInRounds() const noexcept { return GetRoomEvent != nullptr; }

    std::string_view Category, NameInStatistics;
    EventKind<QuestEventContext> Event;
    // Returns the event with its room and casino. Null if the events happen outside rounds.
    const RoomEvent& (*GetRoomEvent)(const QuestEventContext& context) = nullptr;
};

} // namespace Brackwen::Sim::Quests
