#pragma once
// Parameters of the named UI actions. The comment next to a record lists the actions that use it.
//
//     registry->TriggerAction("camera_shake", CameraShakeParam{.Duration = 1});
//
//     void Shaker::OnShake(const CameraShakeParam& shake);                 // handler for an ActionSubscriber
#include "core/stats/ClampedValue.h"
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"
#include "engine/render/Camera.h"
#include "game/zidor/round/PowerupDaubSource.h"
#include "runtime/types/Delegate.h"
#include "screens/binding/IIntent.h"
#include "screens/ui/effects/FlyoffData.h"
#include "simulation/SimInstanceID.h"
#include "simulation/commands/SpendableAndAmount.h"

namespace Brackwen::Sim::Adventures {
class AdventurePoint;
}
namespace Brackwen::Sim::Proto {
class ProtoPowerup;
class ProtoQuest;
class ProtoZidorBetLevel;
class ProtoZidorRoom;
} // namespace Brackwen::Sim::Proto
namespace Brackwen::Sim::Meta {
class ScheduledEvent;
class TacticalOffer;
} // namespace Brackwen::Sim::Meta

namespace Brackwen::Client {

class LootVomitData;
class ModelBase;

enum class PointerDirection : int32_t { Auto, Left, Right, Up, Down };
enum class eCamZoomState : int32_t { ZoomedOut, ZoomedInPartial, ZoomedInFull };

// Parameters with a single value.
struct BoolParam {
    bool Value = false;
};
struct IntParam {
    int32_t Value = 0;
};
struct IntParams {
    std::vector<int32_t> Values;
};
struct FloatParam {
    float Value = 0;
};
struct StringParam {
    std::string Value;
};
struct InputParam {
    std::string Value;
};
struct FixedPointNumberParam {
    FixedPointNumber Value;
};
struct FClampedParam {
    Ref<FClamped> Value;
};
struct SimIdParam {
    SimInstanceID Value;
};
struct AdventurePointParam {
    Ref<Sim::Adventures::AdventurePoint> Value;
};
struct ProtoQuestParam {
    Ref<ProtoQuest> Quest;
};

// The bingo game.
enum class LoadingMessages : int32_t { Loading, Waiting_For_Players, Wrapping_Up_Results }; // "show_ball_loading"

struct StartZidorGameParam { // "start_zidor_game"
    Ref<Sim::Adventures::AdventurePoint> AdventurePoint;
    Ref<Sim::Proto::ProtoZidorRoom> ZidorRoomProto;
    int32_t NumCards = 0;
    Ref<ProtoZidorBetLevel> BetLevel;
    std::optional<int32_t> PowerupBundleIndex;
    std::vector<SpendableAndAmount> CostToPlay;
};
struct ActivatePowerupParam { // "active_board_powerup"
    int32_t CardIndex = 0, Number = 0;
};
struct CardSpaceParam { // "show_powerup_energy_doobers"
    int32_t CardIndex = 0, Number = 0;
};
struct ZidorCallParam { // "play_jackpot_animation"
    int32_t CardIndex = 0, NumberOfBingos = 0;
};
struct FailDaubParam { // "play_misdaub_animation"
    int32_t CardIndex = 0, Number = 0;
    bool IsUserDaub = false;
    std::string Message;
};
struct SpawnPowerupParam { // "remove_board_powerup", "show_powerup_to_space_doobers"
    int32_t CardIndex = 0, Number = 0;
    Ref<ProtoPowerup> Powerup;
    int32_t OrderIndex = 0;

    std::string ToString() const;
};
struct PowerupDaubSourceParam { // "powerup_place_daubs", "powerup_place_next_daub"
    Vintrel::Sim::ZidorSim::PowerupDaubSource Source;
};
struct ClubZidorEmitBallDooberParam {
    int32_t BallIndex = 0;
    Ref<LootVomitData> VomitData;
};
struct MinigameResultsParam { // "minigame_play_animation"
    std::vector<FixedPointNumber> Results;
};
struct DungeonProgressParam {
    float CurrentDistance = 0, TotalDistance = 0;
    int32_t CurrentEncounter = 0, TotalEncounters = 0;

    float PercentDistance() const { return TotalDistance > 0 ? CurrentDistance / TotalDistance : 0; }
    // The current encounter counts as reached.
    float Percent() const {
        return TotalEncounters >= 1 ? static_cast<float>(CurrentEncounter + 1) / static_cast<float>(TotalEncounters)
                                    : 0;
    }
};

// Hints for new players.
struct ZidorFTUEPointerParam { // "zidor_ftue_show_pointer"
    std::optional<Vector2<float>> ScreenPosition;
    std::optional<Vector3<float>> WorldPosition;
    PointerDirection Direction = PointerDirection::Auto;
    Vector2<float> Offset;
    std::optional<float> Duration = 0.0f;
};
struct ZidorFTUETriggerParam { // "zidor_ftue_trigger_pointer_target"
    std::string TargetID;
    PointerDirection Direction = PointerDirection::Auto;
    std::optional<float> Duration = 2.5f;
};

// The camera of the city.
struct CameraMoveParam { // "drevask_strip_camera_move_to", "zoom_in_casino_instant", …
    eCamZoomState CamZoomState = eCamZoomState::ZoomedOut;
    Ref<Sim::Adventures::AdventurePoint> Casino;
    Ref<Sim::Proto::ProtoZidorRoom> ZidorRoom;
    float Time = 0;
    bool ForceZoomOut = false;
};
struct CameraParam {
    Engine::Handle<Engine::Camera> Camera;
};
struct CameraShakeParam { // "camera_shake"
    float Duration = 0.6f;
    bool FadeOut = true;
    float PositionShake = 0.05f;
    int32_t PositionVibrato = 10;
    float RotationShake = 0.5f;
    int32_t RotationVibrato = 10;
};
struct PanToPosParams {
    Vector3<float> position;
    float FOV = 0;
    float duration = 0.5f;
    Delegate<void()> postPanAction;
};
struct ZoomParams {
    float FOV = 0;
    float duration = 0.5f;
    Delegate<void()> postPanAction;
};

// Screens.
struct EventPopupParam { // "event_show_main_page", "event_show_main_popup"
    Ref<Sim::Meta::ScheduledEvent> ScheduledEvent;
    std::string EntryType;
    std::function<void()> WhenClosed; // called when the main page closes; may be empty
};
struct OfferPopupParam { // "offer_show_popup"
    Ref<Sim::Meta::TacticalOffer> Offer;
    std::string EntryType, EntryScreen;
};
struct NavigationWithIntentParam {
    std::string Value;
    Ref<IIntent> Intent;
};
struct ShowTapTipParam { // "show_tap_tip"
    std::string TapTipId;
    int32_t PanelId = 0;
};
struct TapTipParam {
    Ref<ModelBase> ModelData;
    std::string TapTipId;
};
struct TapTipTriggerParam {
    Engine::Handle<Engine::Component> Target; // a TapTipTarget
};
struct TriggerFlyoffParam { // "trigger_flyoff"
    std::string SourceId;
    FlyoffData Data;
};
struct IncrementHUDParam {
    float TweenTime = 0;
    std::optional<int32_t> AmountToAdd;
};

} // namespace Brackwen::Client
