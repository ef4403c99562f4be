#pragma once
// The dialog with the announcements. After the player has closed it, it doesn't open automatically for a few hours.
//
//     {"type": "MOTDDialog", "ClosesOn": ["close_motd"], "BackAction": "close_motd"}
//
// Its buttons trigger "Select" with a message's Index (by default, the first message opens), "Filter" with the filter's
// name as a DataKey, "hide_motd_details", and "open_motd_banner" with a banner's Index.
#include "features/ActionDialog.h"
#include "features/news/MOTDDataProvider.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class MOTDDialog final : public ActionDialog {
public:
    static void Describe(DescriptionOf<MOTDDialog>& type);
    void Show() override;
    void Hide() override;

protected:
    void ReleaseAll() override;

private:
    void Select(const Value& param);

    Ref<DeferredClient::CommandDispatcher> _commandDispatcher;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
