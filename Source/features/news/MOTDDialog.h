#pragma once
// The dialog with the announcements. After it closes, it is some hours until it opens by itself again.
//
//     {"type": "MOTDDialog", "ClosesOn": ["close_motd"], "BackAction": "close_motd"}
//
// Its buttons send "Select" with the number of a message (without one, the first opens), "Filter" with a key that has
// the filter's name, "hide_motd_details", and "open_motd_banner" with a number.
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
