#pragma once
// A slot in a bundle of powerups. Its flags animate how the slot's card is dealt, flipped, collected for the round, or
// swapped for a card from another bundle. Both cards are visible during a swap. The slot may be empty.
#include "features/room/RoomModels.h"
#include "game/zidor/ZidorRoom.h"
#include "screens/ui/taptips/TapTips.h"

namespace Brackwen::Client {

class RolledPowerupModel final : public PowerupCardModel, public IHasTapTip {
public:
    // Tap tips are disabled if `actionRegistry` is null.
    RolledPowerupModel(int32_t place, const Ref<ProtoPowerup>& powerup, bool isLocked, bool showImmediate,
                       const Ref<UIActionRegistry>& actionRegistry = {});
    static void Describe(DescriptionOf<RolledPowerupModel>& type);

    void Swap(const Ref<ProtoPowerup>& powerup); // null locks the slot without changing its card
    TapTip CreateTapTip() const override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<IntModel> FriendlyIndex; // starts at 1
    Own<ColorModel> QualityColor{1.0f, 1.0f, 1.0f, 1.0f};
    Own<BoolModel> IsLocked, IsSpinning, IsFlipping, IsCollecting, ShowImmediate, IsSwappingLeft, IsSwappingRight;
    Own<PowerupCardModel> Old; // the card before the last swap
    Own<BoolModel> OldLockState;

private:
    void ShowPowerup(const Ref<ProtoPowerup>& powerup);

    const Ref<UIActionRegistry> _actionRegistry;
};

// Data for the content's expressions that rate a powerup within its bundle.
class RolledPowerupContext final : public Object, public IRolledPowerupContext {
public:
    RolledPowerupContext(Ref<Sim::Proto::ProtoZidorRoom> room, Ref<PowerupsBundle> bundle, int32_t reelIndex)
        : _room(std::move(room)), _bundle(std::move(bundle)), _reelIndex(reelIndex) {}
    static void Describe(DescriptionOf<RolledPowerupContext>& type);

    Ref<Sim::Proto::ProtoZidorRoom> ZidorRoom() const override { return _room; }
    Ref<ProtoPowerup> Powerup() const override;
    int32_t ReelIndex() const override { return _reelIndex; }
    bool BundleContainsEarlierPowerup(const Ref<ProtoPowerup>& powerup) const override;
    bool BundleContainsLaterPowerup(const Ref<ProtoPowerup>& powerup) const override; // also checks the current slot

private:
    const Ref<Sim::Proto::ProtoZidorRoom> _room;
    const Ref<PowerupsBundle> _bundle;
    const int32_t _reelIndex;
};

// Returns the score of each powerup in the bundle.
std::vector<FixedPointNumber> ScoresOf(const Ref<Sim::Proto::ProtoZidorRoom>& room, const Ref<PowerupsBundle>& bundle);

} // namespace Brackwen::Client
