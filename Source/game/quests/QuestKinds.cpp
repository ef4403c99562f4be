#include "game/quests/QuestKinds.h"

#include "game/MetaSimulation.h"
#include "game/clubs/ClubsQuest.h"
#include "game/loot/LootEvents.h"
#include "game/powerups/PowerupBundles.h"
#include "game/quests/GenericQuestUpdate.h"
#include "game/quests/QuestEventBased.h"
#include "game/quests/QuestEvents.h"
#include "game/quests/StickerBook.h"
#include "game/store/StoreItemPurchasedEvent.h"
#include "game/zidor/meta/StartGame.h"
#include "game/zidor/minigames/SlotsCommands.h"
#include "game/zidor/round/RoundEvents.h"

#include <algorithm>

namespace Brackwen::Sim::Quests {

template<class TEvent> static QuestKind KindOf(std::string_view category, std::string_view name) {
    return {category, name, EventKind<QuestEventContext>::Of<TEvent>()};
}

// Returns the quest kind for an event from bingo rounds.
template<class TEvent> static QuestKind RoundKindOf(std::string_view category, std::string_view name) {
    QuestKind kind = KindOf<TEvent>(category, name);
    kind.GetRoomEvent = [](const QuestEventContext& context) -> const QuestKind::RoomEvent& {
        return static_cast<const EventContext<TEvent, QuestEventContext>&>(context).Event;
    };
    return kind;
}

std::span<const QuestKind> QuestKind::All() {
    using namespace Vintrel::Sim::ZidorSim;
    static const QuestKind sKinds[] = {
        KindOf<ParticipateZidorEvent>("quests_participate_zidor", "ProtoQuestParticipateZidor"),
        KindOf<ResourceGrantedEvent>("quests_resource_granted", "ProtoQuestResourceGranted"),
        KindOf<StoreItemPurchasedEvent>("quests_store_purchase", "ProtoQuestStorePurchase"),
        KindOf<QuestUpdateProgressEvent>("quest_dependent_quests", "ProtoQuestDependentQuests"),
        KindOf<GenericQuestUpdate>("quests_generic_event", "ProtoQuestGenericEvent"),
        KindOf<PlaySlotsQuest>("quests_play_slots", "ProtoQuestPlaySlots"),
        KindOf<CollectionQuest>("quests_collections", "ProtoCollectionQuest"),
        KindOf<StarsIncreasedQuest>("quests_stars_increased", "ProtoStarsIncreasedQuest"),
        KindOf<PowerupDrawQuest>("quests_powerup_draw", "ProtoPowerupDrawQuest"),
        KindOf<ClubsQuest>("clubs_quest", "ProtoClubsQuest"),
        RoundKindOf<LocalPlayerCalledZidorEvent>("quests_call_zidor", "ProtoQuestCallZidor"),
        RoundKindOf<LocalPlayerCalledJackpotEvent>("quests_call_jackpot", "ProtoQuestCallJackpot"),
        RoundKindOf<PowerupActivatedEvent>("quests_powerup_activate", "ProtoPowerupActivateQuest"),
        RoundKindOf<PlayedZidorGameEvent>("quests_zidor_game", "ProtoQuestPlayedZidorGame"),
        RoundKindOf<DaubedSpaceEvent>("quests_daub", "ProtoQuestDaub"),
    };
    return sKinds;
}

const QuestKind& QuestKind::Of(std::string_view protoPath) {
    const std::string_view category = protoPath.substr(0, protoPath.find('.'));
    const auto kind = std::ranges::find(All(), category, &QuestKind::Category);
    if (kind == All().end()) throw KeyNotFoundException(Format("No quests are called '{0}'", protoPath));
    return *kind;
}

} // namespace Brackwen::Sim::Quests
