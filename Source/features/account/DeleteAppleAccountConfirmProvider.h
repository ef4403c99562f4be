#pragma once
// Asks the player for confirmation before opening the web page for deleting the account.
//
//     panels->Open<DeleteAppleAccountConfirmProvider>();
//
// "Goto" with "DeleteAppleAccountLink" opens that page. The dialog stays open.
#include "features/MetaDataProvider.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class DeleteAppleAccountConfirmProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"DeleteAppleAccountConfirmDialog", UILayerId::GlobalPopupLayer};
    static void Describe(DescriptionOf<DeleteAppleAccountConfirmProvider>& type);
    void Initialize(const Ref<IIntent>&) override;
    void OnAdd() override;
    void OnRemove() override;

    Own<StringModel> Title, AreYouSure, DeleteAccountDesc, YesButtonTile, NoButtonTile, DeleteAppleAccountLink;

private:
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
