#pragma once
// A burst of reward icons that fly from where the reward appeared to what counts it.
//
//     auto burst = New<LootVomitData>();
//     burst->Type = LootVomitType::ChipsSplashSmall, burst->SpriteId = "UI/Icons/Chips";
//     burst->Quantity = 5, burst->TargetId = "Resource.stamina";
//     burst->OnAllDoobersPulled.Add(WeakDelegate(this, &Hud::CountUp));
//     model->Set(burst);                                       // a LootVomitModel, to which a LootVomitSource is bound
//
// What shows it reports here how far it is.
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

// In pixels, and z: how far before the camera. What no camera sees, though it stands on no canvas, is at 0.
Vec3 ScreenPointOf(const SceneObject& object, const Camera* camera);

// The `position` with which an object is seen there. None if what it stands on can't be seen.
std::optional<Vec2> PositionAt(const SceneObject& object, Vec3 screenPoint);

// The point of the world that an object with that parent has when it is seen there.
std::optional<Vec3> WorldPointAt(const SceneObject& parent, Vec3 screenPoint);

class LootVomitData final : public Object {
public:
    LootVomitData() = default;
    // The burst anew: with its listeners to arrivals and the end, but without what has happened so far.
    LootVomitData(const LootVomitData& other);
    ~LootVomitData() override;

    LootVomitType Type = LootVomitType::Linear;
    std::string SpriteId;     // path of the icon
    int32_t Quantity = 0;     // what the burst stands for
    std::string TargetId;     // of who counts it
    std::string ClaimedSound; // with each arrival; empty: none
    Vec2 ScaleMinMax;
    Vec3 OriginScreenPosition;
    Vec2 Size;                 // of the icon; 0, 0: the template's
    Vec3 TargetScreenPosition; // where it goes, or
    Handle<SceneObject> TargetTransform;
    Handle<Camera> UICamera; // sees what stands on no canvas
    bool ShowStartVfxOnCard = true;

    EventList<> OnAllDoobersPulled; // as many as the quantity
    EventList<> OnReachDestination, OnFirstReachDestination;
    EventList<LootVomitEffectBase&> OnEffectFinished; // once
    EventList<> OnStartFly;

    // For those who count what flies. Calls it once: with the first arrival, or when the burst goes without one, as
    // nobody took it or its screen was closed.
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
