#pragma once
// A screen for testers that opens the loyalty store with a manually entered access token. The last token is remembered.
//
//     Ref<SceneObject> screen = templates.Get("UI/Loyalty/Demo").Instantiate(&world.Root());
//     screen->Get<DemoTessorin>()->Use(settings, host);
#include "engine/ui/InputField.h"
#include "loyalty/store/Tessorin.h"

namespace Orvenna {

class DemoTessorin : public Component {
public:
    static void Describe(DescriptionOf<DemoTessorin>& type);
    Handle<InputField> _accessTokenField;
    Ref<SceneObject> _storeTemplate;

    void Use(TessorinSettings settings, StoreHost host);
    void Created() override;
    void Update() override; // forwards the device's back button to the store, as the game does

private:
    void AccessTokenFieldEdited(const std::string& token);
    Routine ShowAwards();

    TessorinSettings _settings;
    StoreHost _host;
    RoutineId _open;
};

} // namespace Orvenna
