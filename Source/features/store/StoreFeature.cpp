#include "features/lobby/LobbyServices.h"
#include "features/rewards/GenericLootPreview.h"
#include "features/rewards/MilestoneGraphCell.h"
#include "features/store/PriceButtonView.h"
#include "features/store/StoreDataProvider.h"
#include "features/store/StoreDialogs.h"
#include "game/HardCodedProtoIDs.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;

class Store final : public Object, public IStore, public IResourceStores {
public:
    explicit Store(Container& services) : _services(RefTo(&services)) {}

    void Open(const std::string& category, UILayerId layer) override {
        const MetaServices services(*_services.Lock());
        if (services.Panels().IsPanelActive("StoreDialog"))
            return services.Actions->TryTriggerAction("show_store_category", category), void();
        const auto intent = New<StoreIntent>();
        const auto storefront = services.Content<ProtoShopStorefront>(Storefronts::Main);
        intent->StoreFrontRef = storefront;
        intent->StoreFrontTab = category.empty() ? storefront->StartingTab : storefront->GetCategory(category);
        services.Panels().ActivatePanel("StoreDialog", layer, {{&TypeOf<StoreDataProvider>(), intent}});
    }

    bool Sells(const ProtoResource& resource) const override { return TabOf(resource); }
    void Open(const ProtoResource& resource) override { Open(TabOf(resource), UILayerId::LocalPopupLayer3); }

private:
    static const char* TabOf(const ProtoResource& resource) { // null for what isn't sold
        switch (resource.ProtoID()) {
        case Resources::Chips: return "chips";
        case Resources::Diamonds: return "diamonds";
        default: return nullptr;
        }
    }

    const WeakRef<Container> _services;
};

// The way into the store, for the rest of the client.
Feature StoreFeature() {
    return {
        .Components = {&TypeOf<StorePurchaseConfirmationDialog>(), &TypeOf<StorePrizePurchaseConfirmationDialog>(),
                       &TypeOf<PriceButtonView>(), &TypeOf<GenericLootPreviewDialog>(),
                       &TypeOf<MilestoneGraphCellPanel>()},
        .Install = [](Container& services) { services.AddInstance<IStore, IResourceStores>(New<Store>(services)); }};
}

} // namespace Brackwen::Client
