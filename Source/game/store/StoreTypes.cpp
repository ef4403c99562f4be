#include "game/store/StoreTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SharedValueViewResolver.h"
#include "game/store/EconEQMetaData.h"
#include "game/store/IAPCommands.h"
#include "game/store/ShopCommands.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterStoreTypes() {
    Types::Register("BrackwenSim", {&TypeOf<ProtoEconModifiers>(), &TypeOf<ProtoIAPList>(), &TypeOf<ProtoShopItem>(),
                                    &TypeOf<ProtoShopStockProvider>(), &TypeOf<ProtoShopStorefront>(),
                                    &TypeOf<Store::ShopItem>(), &TypeOf<Store::ShopStockProviderContext>()});
    SimCommandHandlers::Register({&TypeOf<CloseEconEQInfoPopupCmd>(), &TypeOf<PurchaseShopItemCmd>(),
                                  &TypeOf<RestockShopStockCmd>(), &TypeOf<IAP::ReserveIAPCmd>(),
                                  &TypeOf<IAP::UnReserveIAPCmd>(), &TypeOf<IAP::FlushReserveIAPCmd>(),
                                  &TypeOf<IAP::VerifyReceiptCmd>(), &TypeOf<IAP::AcknowledgePurchaseCmd>(),
                                  &TypeOf<IAP::IAPRemoveVerifiedTransactionCmd>()});
}

void RegisterStoreViews(SharedValueViewResolver& views) {
    views.RegisterView<IAP::VerifyReceiptExternalView>(MetaSharedKeys::PurchaseReceiptVerification);
}

} // namespace Brackwen::Sim
