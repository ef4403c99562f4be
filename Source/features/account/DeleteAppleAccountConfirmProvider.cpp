#include "features/account/DeleteAppleAccountConfirmProvider.h"

#include "features/WebLinks.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/player/Player.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/telemetry/BrackwenTelemetry.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;

void DeleteAppleAccountConfirmProvider::Describe(DescriptionOf<DeleteAppleAccountConfirmProvider>& type) {
    using Self = DeleteAppleAccountConfirmProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, Title, AreYouSure, DeleteAccountDesc, YesButtonTile, NoButtonTile, DeleteAppleAccountLink)
}

void DeleteAppleAccountConfirmProvider::Initialize(const Ref<IIntent>&) {
    const MetaServices& services = Services();
    Title->Set(services.Text(Strings::DeleteAccountTitle));
    AreYouSure->Set(services.Text(Strings::AreYouSure));
    DeleteAccountDesc->Set(services.Text(Strings::DeleteAccountDesc));
    YesButtonTile->Set(services.Text(Strings::Yes));
    NoButtonTile->Set(services.Text(Strings::No));
    DeleteAppleAccountLink->Set(services.Content<ProtoMiscellaneous>(Misc)->AppleAccountDeletionLink);
}

void DeleteAppleAccountConfirmProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    const auto report = [](const MetaServices& services, const char* pressed) {
        BrackwenTelemetry::Emit(services.Player->TelemetryReceiver(), TelemetryType::DeleteAccount,
                                {{"qzid", services.Player->Player()->QzID()}, {"user_press", pressed}});
    };
    const Ref<UIActionRegistry>& actions = Services().Actions;
    using Self = DeleteAppleAccountConfirmProvider;
    _actions.On(actions, "close_apple_delete_account_confirm_popup", this,
                [report](Self& self) { report(self.Services(), "X"); });
    _actions.On(actions, "click_no_button_apple_delete_account_confirm_popup", this,
                [report](Self& self) { report(self.Services(), "No"); });
    ListenForLinks(_actions, *_container.Lock(), this);
    _actions.On(actions, "Goto", this, [report](Self& self) { report(self.Services(), "Yes"); });
}

void DeleteAppleAccountConfirmProvider::OnRemove() {
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

} // namespace Brackwen::Client
