#pragma once
// A place in a bundle of powerups, and how its card moves: it is dealt, turned over, taken into the round, or swapped
// for the card of another bundle. During a swap both cards are visible. The place may be empty.
#include "features/room/RoomModels.h"
#include "game/zidor/ZidorRoom.h"
#include "screens/ui/taptips/TapTips.h"

namespace Brackwen::Client {

class RolledPowerupModel final : public PowerupCardModel, public IExplained {
public:
    // Without a registry it shows no tips.
    RolledPowerupModel(int32_t place, const Ref<ProtoPowerup>& powerup, bool isLocked, bool showImmediate,
                       const Ref<UIActionRegistry>& actionRegistry = {});
    static void Describe(DescriptionOf<RolledPowerupModel>& type);

    void Swap(const Ref<ProtoPowerup>& powerup); // null locks the place, and its card stays the same
    TapTip Explain() const override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<IntModel> FriendlyIndex; // from 1
    Own<ColorModel> QualityColor{1.0f, 1.0f, 1.0f, 1.0f};
    Own<BoolModel> IsLocked, IsSpinning, IsFlipping, IsCollecting, ShowImmediate, IsSwappingLeft, IsSwappingRight;
    Own<PowerupCardModel> Old; // the card before the last swap
    Own<BoolModel> OldLockState;

private:
    void ShowPowerup(const Ref<ProtoPowerup>& powerup);

    const Ref<UIActionRegistry> _actionRegistry;
};

// The data from which the content rates a powerup in its bundle.
class RolledPowerupContext final : public Object, public IRolledPowerupContext {
public:
    RolledPowerupContext(Ref<Sim::Proto::ProtoZidorRoom> room, Ref<PowerupsBundle> bundle, int32_t reelIndex)
        : _room(std::move(room)), _bundle(std::move(bundle)), _reelIndex(reelIndex) {}
    static void Describe(DescriptionOf<RolledPowerupContext>& type);

    Ref<Sim::Proto::ProtoZidorRoom> ZidorRoom() const override { return _room; }
    Ref<ProtoPowerup> Powerup() const override;
    int32_t ReelIndex() const override { return _reelIndex; }
    bool BundleContainsEarlierPowerup(const Ref<ProtoPowerup>& powerup) const override;
    bool BundleContainsLaterPowerup(const Ref<ProtoPowerup>& powerup) const override; // includes this place itself

private:
    const Ref<Sim::Proto::ProtoZidorRoom> _room;
    const Ref<PowerupsBundle> _bundle;
    const int32_t _reelIndex;
};

// Returns the score of each powerup in the bundle.
std::vector<FixedPointNumber> ScoresOf(const Ref<Sim::Proto::ProtoZidorRoom>& room, const Ref<PowerupsBundle>& bundle);

} // namespace Brackwen::Client
