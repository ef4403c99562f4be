#pragma once
// A burst of reward icons that fly from where the reward appeared to the element that counts it.
//
//     auto burst = New<LootVomitData>();
//     burst->Type = LootVomitType::ChipsSplashSmall, burst->SpriteId = "UI/Icons/Chips";
//     burst->Quantity = 5, burst->TargetId = "Resource.stamina";
//     burst->OnAllDoobersPulled.Add(WeakDelegate(this, &Hud::CountUp));
//     model->Set(burst);                                       // a LootVomitModel, to which a LootVomitSource is bound
//
// The effect that shows the burst reports its progress here.
#include "engine/render/Camera.h"
#include "screens/EngineNames.h"
#include "screens/binding/EventList.h"

namespace Brackwen::Client {

enum class LootVomitType : int32_t {
    Linear,
    Curve,
    CurveDownThenUp,
    PowerupEnergy,
    ResourceSingleItem,
    ResourceSplashSmall,
    ResourceSplashLarge,
    ResourceFountainSmall,
    ChipsSplashSmall,
    ChipsSplashLarge,
    ChipsFountainSmall,
    ChipsFountainMedium,
    ChipsFountainLarge,
    LootShowerChips,
    LootShowerDiamonds,
    LootShowerDaubHints,
    VoucherSplash,
    GoldTicketSplash,
    ResourceStickers,
    CasinoStarUp,
    ClubZidorUnshownBallMeteor,
    ClubZidorAssistedMember,
    MemorabiliaSingleItem,
    PowerupEnergy_Beam,
    PowerupEnergy_GongOrb,
    SingleRoomItemFlyToProgressBar,
    PowerupEnergy_SweetHeart,
    PowerupEnergy_RoyalCharm,
    PassPoint,
    BonusBankReward,
    PowerupEnergy_FastFire,
    PowerupEnergy_YetiChase,
    YetiChaseItemFlyToProgressBar
};
void Describe(DescriptionOf<LootVomitType>& type);

class LootVomitEffectBase;

// The object's position in pixels; z is its distance from the camera. 0 if it is on no canvas and there is no camera.
Vec3 ScreenPointOf(const SceneObject& object, const Camera* camera);

// The `position` with which the object appears at that point. Empty if its parent can't be seen.
std::optional<Vec2> PositionAt(const SceneObject& object, Vec3 screenPoint);

// The point of the world at which a child of `parent` has to be to appear at `screenPoint`.
std::optional<Vec3> WorldPointAt(const SceneObject& parent, Vec3 screenPoint);

class LootVomitData final : public Object {
public:
    LootVomitData() = default;
    // Copies the burst with its listeners for arrivals and the end, but without its progress.
    LootVomitData(const LootVomitData& other);
    ~LootVomitData() override;

    LootVomitType Type = LootVomitType::Linear;
    std::string SpriteId;     // path of the icon
    int32_t Quantity = 0;     // the amount that the burst stands for
    std::string TargetId;     // the LootVomitTarget that counts it
    std::string ClaimedSound; // played with each arrival; may be empty
    Vec2 ScaleMinMax;
    Vec3 OriginScreenPosition;
    Vec2 Size;                 // the size of the icon; 0, 0: the template's
    Vec3 TargetScreenPosition; // the target if TargetTransform is null
    Handle<SceneObject> TargetTransform;
    Handle<Camera> UICamera; // for objects that are on no canvas
    bool ShowStartVfxOnCard = true;

    EventList<> OnAllDoobersPulled; // when `Quantity` particles have begun to move to the target
    EventList<> OnReachDestination, OnFirstReachDestination;
    EventList<LootVomitEffectBase&> OnEffectFinished; // raised only once
    EventList<> OnStartFly;

    // Calls `call` once: at the first arrival, or when the burst is destroyed without one, because no target took it or
    // its screen was closed.
    void WhenArrived(std::function<void()> call) { _awaiting.push_back(std::move(call)); }

    bool Claimed() const { return TargetScreenPosition != Vec3() || TargetTransform; }
    Vec3 GetTargetScreenPosition() const;

    void ReachedDestination();
    void Pulled();
    void StartFly() { OnStartFly.Raise(); }
    void EffectFinished(LootVomitEffectBase& effect);

private:
    void TellAwaiting();

    std::vector<std::function<void()>> _awaiting;
    bool _firstReached = false, _finished = false;
    int32_t _pullCount = 0;
};

} // namespace Brackwen::Client
