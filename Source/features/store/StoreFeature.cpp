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

namespace {

class Store final : public Object, public IStore, public IResourceStores {
public:
    explicit Store(Container& services) : _services(RefTo(&services)) {}

    void Open(const std::string& category, UILayerId layer) override {
        const auto storefront = MetaServices(*_services.Lock()).Content<ProtoShopStorefront>(Storefronts::Main);
        Open(storefront, storefront->GetCategory(category), layer);
    }

    bool IsOpen() const override {
        return _services.Lock()->Resolve<IDataProvidingService>()->HasDataProvider(TypeOf<StoreDataProvider>());
    }
    bool Sells(const ProtoResource& resource) const override { return resource.CanOpenStore(); }
    void Open(const ProtoResource& resource) override {
        Open(resource.StoreFront, resource.StoreFrontTab, UILayerId::LocalPopupLayer3);
    }

private:
    using Tab = ProtoShopStorefront::Category;

    void Open(const ProtoRef<ProtoShopStorefront>& storefront, const Tab& tab, UILayerId layer) {
        const MetaServices services(*_services.Lock());
        if (services.Panels().IsPanelActive("StoreDialog")) {
            if (tab) services.Actions->TryTriggerAction("show_store_category", tab->CategoryId());
            return;
        }
        const auto intent = New<StoreIntent>();
        intent->StoreFrontRef = storefront;
        intent->StoreFrontTab = tab ? tab : storefront->StartingTab;
        services.Panels().ActivatePanel("StoreDialog", layer, {{&TypeOf<StoreDataProvider>(), intent}});
    }

    const WeakRef<Container> _services;
};

} // namespace

// Adds the store's components, and the services through which other features open the store.
Feature StoreFeature() {
    return {
        .Components = {&TypeOf<StorePurchaseConfirmationDialog>(), &TypeOf<StorePrizePurchaseConfirmationDialog>(),
                       &TypeOf<PriceButtonView>(), &TypeOf<GenericLootPreviewDialog>(),
                       &TypeOf<MilestoneGraphCellPanel>()},
        .Install = [](Container& services) { services.AddInstance<IStore, IResourceStores>(New<Store>(services)); }};
}

} // namespace Brackwen::Client
