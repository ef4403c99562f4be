#include "features/links/ChipLinks.h"

#include "content/compiler/ProtoIDGen.h"
#include "core/logging/QzLogger.h"
#include "screens/BuiltInLocStrings.h"

namespace Brackwen::Client {

QZ_ENUMERATION(ChipLinkStatus, GrantReward, SelfClick, AlreadyClicked, TooManyClicks, ExceedMaxClicksForDay, Expired,
               InvalidPost, InternalError)

ChipLinks::ChipLinks(Container& services, const Ref<TeakSDKManager>& marketing) : _services(RefTo(&services)) {
    marketing->OnReward = [self = WeakTo(this)](ChipLinkStatus status) {
        if (const auto links = self.Lock()) links->OnReward(status);
    };
}

// Triggers an action that the popups listen for, so that players who are already in the game see the result
// immediately.
void ChipLinks::OnReward(ChipLinkStatus status) {
    _reward = status;
    _services.Lock()->Resolve<UIActionRegistry>()->TryTriggerAction("gift_link_answered");
}

void ChipLinks::Show() {
    if (!_reward) return;
    const std::string status = Format("{0}", *std::exchange(_reward, std::nullopt));
    const MetaServices game(*_services.Lock());
    const auto text = [&](const char* part) {
        return TextIn(*game.Resolver,
                      Sim::Proto::ProtoIDGen::FromPath(Format("strings.chiplink_{0}_{1}", status, part)));
    };
    const std::string title = text("title"), message = text("message");
    const auto done = [actions = game.Actions] { actions->TryTriggerAction("popup_done"); };
    if (title.empty() && message.empty()) {
        QzLogger::LogWarning("DeepLinkManager", "Localized title/message missing for RewardStatus: {0}", status);
        return done();
    }
    game.Panels().ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, title, message, false,
                                            StackInsertPosition::Active,
                                            {{.ButtonText = TextOf(BuiltInLocStrings::OK),
                                              .ButtonCallback = done,
                                              .IsDefaultAction = true,
                                              .IsPressedByBack = true}});
}

} // namespace Brackwen::Client
