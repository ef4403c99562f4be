#pragma once
// An offer that consists of steps. Some steps are free, others have a price, and each step unlocks the next. When the
// player takes a step, its rewards fly to the HUD. The offer is opened like any other offer
// (TacticalOfferDataProvider.h).
//
// "ScrollToItem" keeps the list at the current step. After a paid step, a thank-you panel is shown first if the content
// has one. "play_close_thankyou_popup" closes this panel.
#include "features/offers/StoredMultiplierTable.h"
#include "features/offers/TacticalOfferDataProvider.h"
#include "game/offers/TacticalOfferManager.h"
#include "screens/ui/scroll/KestruneBinders.h"
#include "session/RollingOfferManager.h"

#include <deque>

namespace Brackwen::Client {

class RollingOfferDataProvider final : public TacticalOfferDataProvider {
public:
    static void Describe(DescriptionOf<RollingOfferDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    void OnAdd() override;

    Own<KestruneDataModel> ScrollToItem;
    Own<BoolModel> InteractiveEnabled{true}; // false while the list scrolls automatically
    Own<BoolModel> ScrollingEnabled{true};
    Own<BoolModel> IsClick{true}; // sent by the close button along with its action, so that its taps are reported

protected:
    void FillItems() override;
    void OnPurchaseItem(const Item& item) override;
    Task<> Reveal(Item item, ShopReceipt receipt) override;
    Task<> DeliverPaidItems() override;
    void OnNotBought() override;
    void OnPreview(const Item& item, const Ref<Sim::Proto::ProtoPrizeBox>& box) override;
    void OnClose(const Value& param) override;
    void OnEnded() override;

private:
    int32_t Steps() const { return _tacticalOfferData->ShopItems->Count(); }
    int32_t Progress() const { return Offer().RollingOfferProgress; }
    const StoredEconEqMultiplierTable* StoredMultipliers(int32_t step); // null if there are none
    Task<> ScrollThroughSteps();
    Task<> ScrollToCurrentItem(float seconds);
    Task<> ThankIfPaid(const Item& item);
    Task<> FlyOut(Item item, std::vector<GeneratedLoot> loot);
    void ContinueOrClose();
    void ReportAction(TelemetryType type, const char* action, const std::string& screen, JsonObject fields = {}) const;
    void ReportClick(const char* action) const;
    void ReportStep(int32_t step) const;
    bool IsPurchasedThisSeason(int32_t step) const;

    Ref<RollingOfferManager> _progress;                   // may be null
    std::deque<StoredEconEqMultiplierTable> _multipliers; // referenced by the shop's items
    int32_t _revealing = 0;                               // number of steps whose rewards are being shown
    bool _isRevealingPaid = false; // true while the rewards of a step bought with money are shown; blocks other steps
    bool _isEventEnded = false;
};

} // namespace Brackwen::Client
