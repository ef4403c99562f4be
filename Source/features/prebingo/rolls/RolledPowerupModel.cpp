#include "features/prebingo/rolls/RolledPowerupModel.h"

#include "features/prebingo/rolls/PowerupDetailsTapTip.h"
#include "game/quests/Stickers.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "screens/ui/ColorUtils.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(RolledPowerupModel, PowerupCardModel, FriendlyIndex, QualityColor, IsLocked, IsSpinning, IsFlipping,
               IsCollecting, ShowImmediate, IsSwappingLeft, IsSwappingRight, Old, OldLockState)

void RolledPowerupContext::Describe(DescriptionOf<RolledPowerupContext>& type) {
    type.Base<Object>().Implements<IRolledPowerupContext>();
}

RolledPowerupModel::RolledPowerupModel(int32_t place, const Ref<ProtoPowerup>& powerup, bool isLocked,
                                       bool showImmediate, const Ref<UIActionRegistry>& actionRegistry)
    : FriendlyIndex(place + 1), IsLocked(isLocked), ShowImmediate(showImmediate), _actionRegistry(actionRegistry) {
    ShowPowerup(powerup);
}

void RolledPowerupModel::ShowPowerup(const Ref<ProtoPowerup>& powerup) {
    Set(powerup);
    if (const auto quality = powerup ? powerup->Rarity.Proto() : nullptr)
        QualityColor->Set(UI::ColorUtils::ToColor(quality->Color));
}

void RolledPowerupModel::Swap(const Ref<ProtoPowerup>& powerup) {
    Old->Set(Proto);
    OldLockState->Set(IsLocked->Value());
    ShowPowerup(powerup);
    ShowImmediate->Set(true);
    IsFlipping->Set(false);
    IsLocked->Set(!powerup);
}

TapTip RolledPowerupModel::CreateTapTip() const {
    const auto intent = New<PowerupDetailsTapTipIntent>();
    intent->Powerup = Proto;
    return {{&TypeOf<PowerupDetailsTapTipDataProvider>(), intent}, "TapTips/PowerupDetailsTapTip"};
}

bool RolledPowerupModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    const bool isPress = actionName == "show_powerup_details";
    if (!isPress && actionName != "tap_tip_released")
        return PowerupCardModel::TryDefaultActionHandling(actionName, params);
    if (_actionRegistry && Proto)
        PassOnTapTip(*_actionRegistry, isPress ? "tap_tip" : "release_tap_tip", *this, params);
    return true;
}

Ref<ProtoPowerup> RolledPowerupContext::Powerup() const {
    return _bundle->Powerups[static_cast<size_t>(_reelIndex)].Proto();
}

static bool Contains(std::span<const ProtoRef<ProtoPowerup>> powerups, const Ref<ProtoPowerup>& wanted) {
    return std::ranges::any_of(powerups, [&](const auto& powerup) { return powerup.Proto() == wanted; });
}

bool RolledPowerupContext::BundleContainsEarlierPowerup(const Ref<ProtoPowerup>& powerup) const {
    return Contains(std::span(_bundle->Powerups).first(static_cast<size_t>(_reelIndex)), powerup);
}

bool RolledPowerupContext::BundleContainsLaterPowerup(const Ref<ProtoPowerup>& powerup) const {
    return Contains(std::span(_bundle->Powerups).subspan(static_cast<size_t>(_reelIndex)), powerup);
}

std::vector<FixedPointNumber> ScoresOf(const Ref<Sim::Proto::ProtoZidorRoom>& room, const Ref<PowerupsBundle>& bundle) {
    std::vector<FixedPointNumber> scores;
    for (const auto& powerup : bundle->Powerups)
        scores.push_back(
            powerup->ScoreExp->Evaluate(New<RolledPowerupContext>(room, bundle, static_cast<int32_t>(scores.size()))));
    return scores;
}

} // namespace Brackwen::Client
