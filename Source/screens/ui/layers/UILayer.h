#pragma once
// A layer of the screen. It counts the panels that are shown on it. Panels that need the same kind of scrim share one.
//
//     layer->RegisterForScrim(ScrimTypeId::DarkScrim);      // when a panel opens
//     layer->UnregisterForScrim(ScrimTypeId::DarkScrim);    // when the panel begins to close
#include "screens/ui/layers/Scrims.h"

namespace Brackwen::Client {

class UILayer final : public Component {
public:
    static void Describe(DescriptionOf<UILayer>& type);

    const std::string& GetStringId() const { return Owner().Name; }

    int32_t ActiveContentCount = 0;
    void RegisterActiveContent() { ++ActiveContentCount; }
    void UnregisterActiveContent() { --ActiveContentCount; }

    void SetScrimProvider(BrackwenScrimProvider* provider);
    void RegisterForScrim(ScrimTypeId kind);
    void UnregisterForScrim(ScrimTypeId kind);

private:
    struct ScrimUsage {
        Handle<BrackwenScrim> scrim;
        int32_t requesters = 0;
    };
    void FetchScrim(ScrimTypeId kind);
    void OnScrimAnimateOutComplete(BrackwenScrim& scrim);

    Handle<BrackwenScrimProvider> _provider;
    Dictionary<ScrimTypeId, ScrimUsage> _scrims;
};

} // namespace Brackwen::Client
