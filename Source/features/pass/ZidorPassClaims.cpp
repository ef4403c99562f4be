// The part of ZidorPassMainScreenProvider that claims rewards and shows them.
#include "core/logging/QzLogger.h"
#include "features/ModelParam.h"
#include "features/pass/ZidorPassMainScreenProvider.h"
#include "features/rewards/GenericLootPreview.h"
#include "features/rewards/PrizeBoxOpening.h"
#include "features/rewards/RewardFlights.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/loot/PrizeBoxes.h"
#include "game/pass/ZidorPassCommands.h"
#include "runtime/text/Strings.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/effects/LootVomitProvider.h"

namespace Brackwen::Client {

namespace Resources = HardCodedProtoIDs::Resources;
using DeferredClient::ForgetTask;

namespace {

// While a PendingClaim exists, the screen stays open, and the player can't claim anything else.
class PendingClaim {
public:
    explicit PendingClaim(int32_t& count) : _count(count) { ++_count; }
    PendingClaim(const PendingClaim&) = delete;
    ~PendingClaim() { --_count; }

private:
    int32_t& _count;
};

} // namespace

static constexpr const char* cGiftSound = "Play_ui_zidor_pass_claim_normal_reward";

static Ref<LootVomitData> FlightFromMileStone(const GeneratedLoot& gift) {
    const Ref<LootVomitData> flight = LootVomitProvider::GenerateLootVomitData(gift);
    if (gift.Proto.ProtoID() == Resources::Chips) flight->Type = LootVomitType::ChipsSplashSmall;
    return flight;
}

void ZidorPassMainScreenProvider::ListenToClaims() {
    using Self = ZidorPassMainScreenProvider;
    const auto onReward = [&](const char* action, bool isGolden, void (Self::*handler)(const Reward&)) {
        _actions.On(Services().Actions, action, this, [isGolden, handler](Self& self, const Value& param) {
            const auto number = ModelParam<IntModel>(param);
            const auto cell = number ? self.CellAt(number->Value() - 1) : nullptr;
            const Reward reward = cell ? cell->RewardOf(isGolden) : ModelParam<ZidorPassMileStoneRewardModel>(param);
            if (reward) (self.*handler)(reward);
        });
    };
    onReward("claim_normal_pass_reward", false, &Self::Claim);
    onReward("claim_gold_pass_reward", true, &Self::Claim);
    onReward("preview_zidor_pass_loot_normal", false, &Self::Preview);
    onReward("preview_zidor_pass_loot_golden", true, &Self::Preview);
    _actions.On(Services().Actions, "claim_bonus_bank_reward", this, [](Self& self) {
        if (!self.IsProcessing() && self.BonusBankModel->HasRewardClaimable->Value()) ForgetTask(self.ClaimBonusBank());
    });
}

void ZidorPassMainScreenProvider::Claim(const Reward& reward) {
    if (IsProcessing() || !reward->ReadyToClaim->Value()) return;
    if (reward->IsGolden && !_zidorPassManager->IsPurchasedGoldenPass())
        return ForgetTask(OpenGoldenPassOffer("pass_plus_column_button"));
    ForgetTask(ClaimMileStone(reward));
}

Task<> ZidorPassMainScreenProvider::ClaimMileStone(Reward reward) {
    const PendingClaim pending(_pendingClaims);
    const auto claim = New<ClaimZidorPassMileStoneRewardCmd>();
    claim->EventID = _zidorPassManager->EventId();
    claim->TierIndex = reward->MileStone;
    claim->IsGolden = reward->IsGolden;
    auto loot = co_await DispatchForLoot(Services(), claim);
    co_await ShowGifts(std::move(loot), reward->LootVomitModel, {&FlightFromMileStone, cGiftSound});
}

// Returns the group of the bank's timeline to play for `loot`.
static const char* TimelineOf(const std::vector<GeneratedLoot>& loot) {
    namespace Resources = Sim::Proto::HardCodedProtoIDs::Resources;
    const auto has = [&](int32_t resource) {
        return std::ranges::any_of(loot, [&](const GeneratedLoot& gift) { return gift.Proto.ProtoID() == resource; });
    };
    if (has(Resources::Chips)) return has(Resources::Diamonds) ? "ChipsAndDiamonds" : "Chips";
    return has(Resources::Diamonds) ? "Diamonds" : "OtherResources";
}

Task<> ZidorPassMainScreenProvider::ClaimBonusBank() {
    const PendingClaim pending(_pendingClaims);
    const auto claim = New<ClaimBonusBankRewardCmd>();
    claim->EventID = _zidorPassManager->EventId();
    claim->TierBonusBankIndex = _zidorPassManager->CurrentBonusTier().Index;
    auto loot = co_await DispatchForLoot(Services(), claim);
    if (loot.empty()) co_return;
    const std::string_view timeline = TimelineOf(loot);
    BonusBankModel->IsOpening->Set(true);
    BonusBankModel->GroupRewardTimelineName->Set(std::string(timeline));
    co_await Services().Sequencer->ScaledDelay(270);
    BonusBankModel->GroupRewardTimelineName->Set("");
    co_await ShowGifts(std::move(loot), BonusBankModel->BonusBankLootVomitModel,
                       {&LootVomitProvider::GenerateLootVomitDataBonusBank,
                        timeline == "ChipsAndDiamonds" ? "Play_ui_bonus_bank_claiming_mixed_prizes"
                                                       : "Play_ui_bonus_bank_claiming_1prize"});
    BonusBankModel->IsOpening->Set(false);
    Services().Audio->PostEvent("Play_ui_bonus_bank_safe_close");
}

// Prize boxes are opened after all other gifts have flown to the HUD.
Task<> ZidorPassMainScreenProvider::ShowGifts(std::vector<GeneratedLoot> loot, Ref<LootVomitModel> origin,
                                              ResourceFlight resources) {
    const MetaServices services = Services();
    PrizeBoxes boxes;
    for (const GeneratedLoot& gift : loot) {
        if (const auto box = gift.ProtoAs<Sim::Proto::ProtoPrizeBox>()) {
            if (const int32_t count = gift.WholeAmount(); count > 0)
                boxes[box] += count;
            else
                QzLogger::LogError("", "Zero prizebox ??");
            continue;
        }
        services.Audio->PostEvent(gift.Type == LootType::Resource ? resources.Sound : cGiftSound);
        const Ref<LootVomitData> flight = FlightToHUD(gift, services.Actions, resources.Describe(gift));
        if (!flight->TargetId.empty()) origin->Set(flight);
        co_await services.Sequencer->ScaledDelay(100);
        origin->Clear();
    }
    if (boxes.IsEmpty()) co_return;
    for (const auto& [box, count] : boxes) {
        origin->Set(LootVomitProvider::GenerateGenericLootVomitData("zidor_pass_prizebox", box->Icon, count,
                                                                    LootVomitType::CurveDownThenUp, 1, 1));
        co_await services.Sequencer->ScaledDelay(400);
        services.Audio->PostEvent("Play_ui_zidor_pass_claim_prizebox_reward");
        co_await services.Sequencer->ScaledDelay(500);
        origin->Clear();
    }
    co_await OpenPrizeBoxes(services, boxes, -1, "");
}

// Returns null for a single gift other than a prize box, because the gift's image says enough.
Ref<GenericLootPreviewIntent>
ZidorPassMainScreenProvider::PreviewOf(const ZidorPassMileStoneRewardModel& reward) const {
    if (!reward.Proto) return nullptr;
    const MetaServices& services = Services();
    const auto gifts = Sim::PreviewLoot(*reward.Proto->Loot, New<LootMetaSimContext>(services.Player));
    if (gifts.size() > 1) {
        const auto preview = New<GenericLootPreviewIntent>();
        preview->Loots = gifts;
        return preview;
    }
    if (gifts.empty() || gifts.front().lootType != LootType::PrizeBox) return nullptr;
    return CreatePrizeBoxPreview(services, *services.Content<Sim::Proto::ProtoPrizeBox>(gifts.front().ProtoID), "");
}

void ZidorPassMainScreenProvider::Preview(const Reward& reward) {
    if (IsProcessing()) return;
    const auto preview = PreviewOf(*reward);
    if (!preview) return;
    const std::string count = reward->RewardCount->Value();
    preview->Title = IsBlank(count) ? Services().Text(HardCodedProtoIDs::Strings::Rewards) : count;
    preview->HeaderSprite = reward->Proto->Icon;
    preview->IsLocked = reward->IsGolden && !_zidorPassManager->IsPurchasedGoldenPass();
    preview->ClaimAble = reward->ReadyToClaim->Value() && !preview->IsLocked;
    preview->CloseAfterClaim = true;
    preview->ClaimAction = [weak = WeakTo(this), reward] {
        if (const auto screen = weak.Lock()) screen->Claim(reward);
    };
    ShowLootPreview(Services(), preview);
}

} // namespace Brackwen::Client
