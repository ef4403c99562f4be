#pragma once
// An offer that the player takes step by step: some steps are free, others cost something, and each unlocks the next.
// The rewards fly out of the step. It is opened like any other offer (TacticalOfferDataProvider.h).
//
// "ScrollToItem" keeps the list at the current step. After a paid step the player is thanked first, if the content has
// a panel for that: "play_close_thankyou_popup" ends it.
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
    Own<BoolModel> InteractiveEnabled{true}; // false while the list moves by itself
    Own<BoolModel> ScrollingEnabled{true};
    Own<BoolModel> IsClick{true}; // the close button sends this with its action, so that its taps are counted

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
    Task<> ShowWayThrough();
    Task<> ScrollToCurrentItem(float seconds);
    Task<> Thank(const Item& item);
    Task<> FlyOut(Item item, std::vector<GeneratedLoot> loot);
    void Continue();
    void ReportAction(TelemetryType type, const char* action, const std::string& screen, JsonObject fields = {}) const;
    void ReportClick(const char* action) const;
    void ReportStep(int32_t step) const;
    bool IsPurchasedThisSeason(int32_t step) const;

    Ref<RollingOfferManager> _progress;                   // may be null
    std::deque<StoredEconEqMultiplierTable> _multipliers; // the shop's items point to them
    int32_t _revealing = 0;                               // steps whose rewards are being shown
    bool _isRevealingPaid = false; // while the rewards of a step bought with money are shown, no other can be taken
    bool _isEventEnded = false;
};

} // namespace Brackwen::Client
