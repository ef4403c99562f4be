#pragma once
// A place of a bundle of powerups, and how its card moves: it is dealt, turned over, taken along into the round, or
// swapped for that of another bundle. Meanwhile both faces are seen. It may hold no powerup.
#include "features/room/RoomModels.h"
#include "game/zidor/ZidorRoom.h"
#include "screens/ui/taptips/TapTips.h"

namespace Brackwen::Client {

class RolledPowerupModel final : public PowerupCardModel, public IExplained {
public:
    // Without a registry it explains nothing.
    RolledPowerupModel(int32_t place, const Ref<ProtoPowerup>& powerup, bool isLocked, bool showImmediate,
                       const Ref<UIActionRegistry>& actionRegistry = {});
    static void Describe(DescriptionOf<RolledPowerupModel>& type);

    void Swap(const Ref<ProtoPowerup>& powerup); // empty: it becomes locked, and keeps its face
    TapTip Explain() const override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<IntModel> FriendlyIndex; // from 1
    Own<ColorModel> QualityColor{1.0f, 1.0f, 1.0f, 1.0f};
    Own<BoolModel> IsLocked, IsSpinning, IsFlipping, IsCollecting, ShowImmediate, IsSwappingLeft, IsSwappingRight;
    Own<PowerupCardModel> Old; // before the last swap
    Own<BoolModel> OldLockState;

private:
    void ShowPowerup(const Ref<ProtoPowerup>& powerup);

    const Ref<UIActionRegistry> _actionRegistry;
};

// What the content sees that says how strong a powerup is in its bundle.
class RolledPowerupContext final : public Object, public IRolledPowerupContext {
public:
    RolledPowerupContext(Ref<Sim::Proto::ProtoZidorRoom> room, Ref<PowerupsBundle> bundle, int32_t reelIndex)
        : _room(std::move(room)), _bundle(std::move(bundle)), _reelIndex(reelIndex) {}
    static void Describe(DescriptionOf<RolledPowerupContext>& type);

    Ref<Sim::Proto::ProtoZidorRoom> ZidorRoom() const override { return _room; }
    Ref<ProtoPowerup> Powerup() const override;
    int32_t ReelIndex() const override { return _reelIndex; }
    bool BundleContainsEarlierPowerup(const Ref<ProtoPowerup>& powerup) const override;
    bool BundleContainsLaterPowerup(const Ref<ProtoPowerup>& powerup) const override; // or at its own place

private:
    const Ref<Sim::Proto::ProtoZidorRoom> _room;
    const Ref<PowerupsBundle> _bundle;
    const int32_t _reelIndex;
};

// Of each powerup of the bundle.
std::vector<FixedPointNumber> ScoresOf(const Ref<Sim::Proto::ProtoZidorRoom>& room, const Ref<PowerupsBundle>& bundle);

} // namespace Brackwen::Client
