#pragma once
// The tap tip that explains a powerup in a bundle.
#include "features/room/RoomModels.h"
#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

struct PowerupDetailsTapTipIntent final : IntentRecord {
    Ref<ProtoPowerup> Powerup;
};

class PowerupDetailsTapTipDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<PowerupDetailsTapTipDataProvider>& type) {
        type.Base<BrackwenDataProviderBase>();
        type.Constructor<>();
        type.Field("TapTipData", &PowerupDetailsTapTipDataProvider::TapTipData);
    }
    void Initialize(const Ref<IIntent>& intent) override {
        if (const auto details = intent.As<PowerupDetailsTapTipIntent>()) TapTipData->Set(details->Powerup);
    }

    Own<PowerupCardModel> TapTipData;
};

} // namespace Brackwen::Client
