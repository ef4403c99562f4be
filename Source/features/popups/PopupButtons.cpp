#include "features/popups/PopupButtons.h"

#include "features/ModelParam.h"
#include "game/HardCodedStrings.h"
#include "screens/binding/BinderServices.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

void FollowLink(Container& services, const Value& param, const char* closeAction) {
    const auto link = ModelParam<StringModel>(param);
    const auto links = services.TryResolve<IDeepLinks>();
    if (!link || !links) return;
    const std::string address = link->Value(); // a copy, because the model may be destroyed with the popup
    services.Resolve<UIActionRegistry>()->TryTriggerAction(closeAction);
    links->OpenLink(address, {});
}

void AskToPlayMore(const MetaServices& services) {
    services.Panels().ActivateGenericMessageBox(UILayerId::LocalPopupLayer6,
                                                services.Text(Strings::DiamondDropEventTitle),
                                                services.Text(Strings::EventPlayRequirementFailed), true);
}

} // namespace Brackwen::Client
