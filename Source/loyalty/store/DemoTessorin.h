#pragma once
// A separate screen from which testers open the loyalty store, with a token that they enter. The last token is
// remembered.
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
    void Update() override; // passes on the phone's own back button, as the game does

private:
    void AccessTokenFieldEdited(const std::string& token);
    Routine ShowAwards();

    TessorinSettings _settings;
    StoreHost _host;
    RoutineId _open;
};

} // namespace Orvenna
