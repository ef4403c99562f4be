#pragma once
// Where dialogs come from: a fresh one for each time that one is shown. BrackwenStackedPanelProvider makes them from
// templates.
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

class IStackedPanelProvider {
public:
    using Fetched = std::function<void(BrackwenStackedPanel* panel)>; // null if there is none of that name

    virtual ~IStackedPanelProvider() = default;
    // Calls back before it returns if it is ready or to be loaded immediately, else in a later frame.
    virtual void FetchPanel(const std::string& panelId, Fetched fetched, bool loadPanelImmediate) = 0;
    virtual void ReleasePanel(BrackwenStackedPanel& panel) = 0;
    virtual bool IsPanelReady(const std::string& panelId) const = 0;
};

} // namespace Brackwen::Client
