#include "screens/ui/effects/LootVomitData.h"

#include "engine/ui/Canvas.h"
#include "runtime/tasks/UnseenFailures.h"

namespace Brackwen::Client {

QZ_ENUMERATION(LootVomitType, Linear, Curve, CurveDownThenUp, PowerupEnergy, ResourceSingleItem, ResourceSplashSmall,
               ResourceSplashLarge, ResourceFountainSmall, ChipsSplashSmall, ChipsSplashLarge, ChipsFountainSmall,
               ChipsFountainMedium, ChipsFountainLarge, LootShowerChips, LootShowerDiamonds, LootShowerDaubHints,
               VoucherSplash, GoldTicketSplash, ResourceStickers, CasinoStarUp, ClubZidorUnshownBallMeteor,
               ClubZidorAssistedMember, MemorabiliaSingleItem, PowerupEnergy_Beam, PowerupEnergy_GongOrb,
               SingleRoomItemFlyToProgressBar, PowerupEnergy_SweetHeart, PowerupEnergy_RoyalCharm, PassPoint,
               BonusBankReward, PowerupEnergy_FastFire, PowerupEnergy_YetiChase, YetiChaseItemFlyToProgressBar)

Vec3 ScreenPointOf(const SceneObject& object, const Camera* camera) {
    if (object.GetAbove<Canvas>()) {
        const Vec2 pixel = LocalToScreen(object);
        return {pixel.x, pixel.y, 0};
    }
    return camera ? camera->WorldToScreen(object.WorldPosition()) : Vec3();
}

std::optional<Vec3> WorldPointAt(const SceneObject& parent, Vec3 screenPoint) {
    const std::optional<Vec2> local = ScreenToLocal(parent, {screenPoint.x, screenPoint.y});
    return local ? std::optional(parent.ToWorld().Place(*local).Xyz()) : std::nullopt;
}

std::optional<Vec2> PositionAt(const SceneObject& object, Vec3 screenPoint) {
    const SceneObject* parent = object.Parent();
    const std::optional<Vec2> local = parent ? ScreenToLocal(*parent, {screenPoint.x, screenPoint.y}) : std::nullopt;
    return local ? std::optional(*local - object.Place.AnchorIn(parent->Area)) : std::nullopt;
}

LootVomitData::LootVomitData(const LootVomitData& other)
    : Type(other.Type), SpriteId(other.SpriteId), Quantity(other.Quantity), TargetId(other.TargetId),
      ClaimedSound(other.ClaimedSound), ScaleMinMax(other.ScaleMinMax),
      OriginScreenPosition(other.OriginScreenPosition), Size(other.Size),
      TargetScreenPosition(other.TargetScreenPosition), TargetTransform(other.TargetTransform),
      UICamera(other.UICamera), OnReachDestination(other.OnReachDestination), OnEffectFinished(other.OnEffectFinished) {
}

LootVomitData::~LootVomitData() {
    try {
        RunArrivalCallbacks();
    } catch (...) {
        ReportUnseenFailure(std::current_exception());
    }
}

void LootVomitData::RunArrivalCallbacks() {
    for (const auto& call : std::exchange(_arrivalCallbacks, {})) call();
}

Vec3 LootVomitData::GetTargetScreenPosition() const {
    return TargetTransform ? ScreenPointOf(*TargetTransform, UICamera.Get()) : TargetScreenPosition;
}

void LootVomitData::ReachedDestination() {
    RunArrivalCallbacks();
    if (!std::exchange(_firstReached, true)) OnFirstReachDestination.Raise();
    OnReachDestination.Raise();
}

void LootVomitData::Pulled() {
    if (++_pullCount == Quantity) OnAllDoobersPulled.Raise();
}

void LootVomitData::EffectFinished(LootVomitEffectBase& effect) {
    if (!std::exchange(_finished, true)) OnEffectFinished.Raise(effect);
}

} // namespace Brackwen::Client
