#pragma once
// The list of all powerups that the player can roll for a room. It opens from the screen with the rolls.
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
