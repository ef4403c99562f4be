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

template<class TEvent> static QuestKind KindOf(std::string_view category) {
    return {category, EventKind<QuestEventContext>::Of<TEvent>()};
}

// These happen in a round.
template<class TEvent> static QuestKind RoundKindOf(std::string_view category) {
    QuestKind kind = KindOf<TEvent>(category);
    kind.RoomOf = [](const QuestEventContext& context) -> const QuestKind::RoomEvent& {
        return static_cast<const EventContext<TEvent, QuestEventContext>&>(context).Event;
    };
    return kind;
}

std::span<const QuestKind> QuestKind::All() {
    using namespace Vintrel::Sim::ZidorSim;
    static const QuestKind sKinds[] = {
        KindOf<ParticipateZidorEvent>("quests_participate_zidor"),
        KindOf<ResourceGrantedEvent>("quests_resource_granted"),
        KindOf<StoreItemPurchasedEvent>("quests_store_purchase"),
        KindOf<QuestUpdateProgressEvent>("quest_dependent_quests"),
        KindOf<GenericQuestUpdate>("quests_generic_event"),
        KindOf<PlaySlotsQuest>("quests_play_slots"),
        KindOf<CollectionQuest>("quests_collections"),
        KindOf<StarsIncreasedQuest>("quests_stars_increased"),
        KindOf<PowerupDrawQuest>("quests_powerup_draw"),
        KindOf<ClubsQuest>("clubs_quest"),
        RoundKindOf<LocalPlayerCalledZidorEvent>("quests_call_zidor"),
        RoundKindOf<LocalPlayerCalledJackpotEvent>("quests_call_jackpot"),
        RoundKindOf<PowerupActivatedEvent>("quests_powerup_activate"),
        RoundKindOf<PlayedZidorGameEvent>("quests_zidor_game"),
        RoundKindOf<DaubedSpaceEvent>("quests_daub"),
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
