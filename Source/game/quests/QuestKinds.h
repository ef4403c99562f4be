#pragma once
// The kinds of events that quests can count. The quests of each kind have a content category of their own.
//
//     const QuestKind& kind = proto->Kind();
//     if (kind.IsOfRound()) …                               // the client reports it: QuestPresentations.h
//     subscriber.SubscribeGlobal(dispatcher, kind.Event.Handler(act));
#include "game/quests/ProtoQuestEventBased.h"
#include "game/triggers/EventKind.h"

namespace Brackwen::Sim::Quests {

struct QuestKind {
    using RoomEvent = Vintrel::Sim::ZidorSim::IZidorRoomEvent;

    static std::span<const QuestKind> All();
    static const QuestKind& Of(std::string_view protoPath); // throws KeyNotFoundException for other content

    // Whether it happens in a round of bingo, and not in the player's simulation.
    bool IsOfRound() const noexcept { return RoomOf != nullptr; }

    std::string_view Category, NameInStatistics;
    EventKind<QuestEventContext> Event;
    const RoomEvent& (*RoomOf)(const QuestEventContext& context) = nullptr; // where it happened
};

} // namespace Brackwen::Sim::Quests
