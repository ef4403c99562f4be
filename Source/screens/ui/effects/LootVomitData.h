#pragma once
// A burst of icons that fly from a reward to the UI element that counts it.
//
//     auto burst = New<LootVomitData>();
//     burst->Type = LootVomitType::ChipsSplashSmall, burst->SpriteId = "UI/Icons/Chips";
//     burst->Quantity = 5, burst->TargetId = "Resource.stamina";
//     burst->OnReachDestination.Add(WeakDelegate(this, &Hud::CountUp));
//     model->Set(burst);                                       // a LootVomitModel that a LootVomitSource is bound to
//
// The effect that plays the burst reports its progress to the LootVomitData.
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

// Returns the object's position on the screen in pixels. If the object isn't on a canvas, z is its distance from the
// camera. If there is no camera either, the result is zero.
Vec3 ScreenPointOf(const SceneObject& object, const Camera* camera);

// Returns the `Place.position` at which the object appears at `screenPoint`, or empty if its parent can't be seen.
std::optional<Vec2> PositionAt(const SceneObject& object, Vec3 screenPoint);

// Returns the world position at which a child of `parent` appears at `screenPoint`, or empty if `parent` can't be seen.
std::optional<Vec3> WorldPointAt(const SceneObject& parent, Vec3 screenPoint);

class LootVomitData final : public Object {
public:
    LootVomitData() = default;
    // Copies the burst and its OnReachDestination and OnEffectFinished handlers, but not its progress.
    LootVomitData(const LootVomitData& other);
    ~LootVomitData() override;

    LootVomitType Type = LootVomitType::Linear;
    std::string SpriteId;     // path of the icon
    int32_t Quantity = 0;     // amount of the reward
    std::string TargetId;     // id of the LootVomitTarget that receives the burst
    std::string ClaimedSound; // played with each arrival; may be empty
    Vec2 ScaleMinMax;
    Vec3 OriginScreenPosition;
    Vec2 Size;                 // size of the icon; (0, 0): the template's size
    Vec3 TargetScreenPosition; // used if TargetTransform is null
    Handle<SceneObject> TargetTransform;
    Handle<Camera> UICamera; // needed if TargetTransform isn't on a canvas
    bool ShowStartVfxOnCard = true;

    // Raised once `Quantity` particles are being pulled to the target. Never raised if the effect has fewer particles.
    EventList<> OnAllDoobersPulled;
    EventList<> OnReachDestination, OnFirstReachDestination;
    EventList<LootVomitEffectBase&> OnEffectFinished; // raised only once
    EventList<> OnStartFly;

    // Calls `call` once: at the first arrival, or when the burst is destroyed without one, for example because no
    // target took it or because its screen was closed.
    void WhenArrived(std::function<void()> call) { _arrivalCallbacks.push_back(std::move(call)); }

    bool Claimed() const { return TargetScreenPosition != Vec3() || TargetTransform; }
    Vec3 GetTargetScreenPosition() const;

    void ReachedDestination();
    void Pulled();
    void StartFly() { OnStartFly.Raise(); }
    void EffectFinished(LootVomitEffectBase& effect);

private:
    void RunArrivalCallbacks();

    std::vector<std::function<void()>> _arrivalCallbacks;
    bool _firstReached = false, _finished = false;
    int32_t _pullCount = 0;
};

} // namespace Brackwen::Client
