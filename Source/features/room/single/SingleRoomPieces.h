#pragma once
// Components for a card with hidden pictures: the pictures, a counter for each kind of picture that is required for a
// bingo, and the effect that plays when the player has found all of them.
//
//     {"type": "SingleRoomImageItem", "DataKey": "."}              // in the card's singleRoomImageItemTemplate
//     {"type": "SingleRoomRequiredItem", "DataKey": ".", "_reachDirector": "Beat:TimelinePlayer"}
//     {"type": "SingleRoomZidorVfxController"}                     // its timelines call ZidorVfxStart, ZidorVfxEnd …
//
// When the last space over a picture is uncovered, the picture plays its reveal animation. The animation calls
// Signal_ActiveBoardItem_Ended at its end, and the picture flies to its counter. Then the counter's LootVomitTarget
// calls OnVomitReachTarget, and the displayed number increases.
#include "features/room/SingleItemModels.h"
#include "game/zidor/round/ZidorSim.h"
#include "screens/binding/SmartBinder.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/scene/Playables.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

struct SingleRoomCardProgressFlyAnimParam { // parameter of "play_singleroom_card_progress_fly_animation"
    Handle<SceneObject> OriginPos;          // object from which the picture flies
    int32_t CardIndex = 0;
    std::string ItemId, ItemSprite;
    Vec2 ItemSize;
};

class SingleRoomImageItem final : public SmartBinder<SingleImageModel> {
public:
    static void Describe(DescriptionOf<SingleRoomImageItem>& type);

    void Signal_ActiveBoardItem_Ended();

    void Start() override;

private:
    void OnRevealed(const ActionParams& params);
    void OnLoot(const ActionParams& params);
    bool IsThisImage(const ActionParams& params, size_t numberIndex) const;

    Ref<UIActionRegistry> _actionRegistry;
    Ref<IDataProvidingService> _dataProvidingService;
    Ref<ISimulationProvider<Sim::ZidorSim>> _zidorSimProvider;
    bool _hasLoot = false;
    int32_t _order = 0; // 1 for the first picture of its kind that is revealed, 2 for the second …
    ActionSubscriber _actions;
};

class SingleRoomRequiredItem final : public SmartBinder<SingleRequiredItemModel> {
public:
    static void Describe(DescriptionOf<SingleRoomRequiredItem>& type);

    // Plays the group track that is named after the item's ID, with the suffix "_tablet" on tablets.
    Handle<TimelinePlayer> _reachDirector;
    Handle<TimelinePlayer> _startFlyDirector;
    float _delayTimeUpdateTextAmount = 0; // seconds between a picture's arrival and the update of the number

    void OnVomitReachTarget();
    void OnUpdateAmountTextAnimEnd(); // called at the end of the number's animation
    void PlayRoyalCharmStartFlyAnimation();

private:
    SingleRoomCardProgressUpdateAmountParam CounterParam() const;
    Routine UpdateAmountSoon();

    Ref<UIActionRegistry> _actionRegistry;
    Ref<IDataProvidingService> _dataProvidingService;
};

class SingleRoomZidorVfxController final : public Component {
public:
    static void Describe(DescriptionOf<SingleRoomZidorVfxController>& type);

    int32_t CardIndex = 0;

    void ZidorVfxStart() { _actionRegistry->TriggerAction("single_room_zidor_vfx_start"); }
    void ZidorVfxEnd() { _actionRegistry->TriggerAction("single_room_zidor_vfx_end"); }
    void ZidorTextShow() { _actionRegistry->TriggerAction("single_room_zidor_text_show"); }
    void RoyalCharmDiamondStartFly() { _actionRegistry->TriggerAction("royal_charm_diamond_start_fly", CardIndex); }
    void RoyalCharmSpadeStartFly() { _actionRegistry->TriggerAction("royal_charm_spade_start_fly", CardIndex); }
    void RoyalCharmOvalStartFly() { _actionRegistry->TriggerAction("royal_charm_oval_start_fly", CardIndex); }

private:
    Ref<UIActionRegistry> _actionRegistry;
};

} // namespace Brackwen::Client
