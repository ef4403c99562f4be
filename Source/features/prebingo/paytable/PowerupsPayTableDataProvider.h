#pragma once
// Data for the dialog that lists all powerups that can be rolled for a room. The dialog is opened from the roll screen.
#include "features/prebingo/paytable/PaytableModels.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/UIActionRegistry.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class PowerupsPayTableDataProvider final : public BrackwenDataProviderBase {
public:
    static constexpr DialogPlace cDialog{"PowerupsPaytableDialog", UILayerId::LocalPopupLayer6};
    static void Describe(DescriptionOf<PowerupsPayTableDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PayTableIntent

    Own<ArrayModel> Powerups;
};

} // namespace Brackwen::Client
