#pragma once
// A client with nothing but its screen: the layers, the services behind them, and a clock that the test turns.
#include "client/ContentFixture.h"
#include "client/binding/BindingFixtures.h"
#include "client/binding/Models.h"
#include "client/shell/boot/ClientInstaller.h"
#include "client/ui/DataProvidingInstaller.h"
#include "client/ui/root/UIManager.h"
#include "engine/testing/Stage.h"

namespace Brackwen::Client {

// Templates by path: those of the game, and the test's own. Pictures by name.
class TemplateLoader final : public Object, public IAssetLoader {
public:
    TemplateLoader(Templates& game, Assets& files)
        : _game(game), _files(files), _own(game.Folder() + "../../Tests/client/ui/screens/") {}

    Ref<Object> Load(const Type& type, const std::string& path) override {
        if (path == Missing) return nullptr;
        if (&type == &TypeOf<Picture>()) return _files.TryPicture(path);
        const std::string name = path.substr(path.starts_with('/') ? 1 : 0);
        for (Templates* templates : {&_own, &_game})
            if (templates->Has(name)) return RefTo(const_cast<SceneObject*>(&templates->Get(name)));
        return nullptr;
    }
    void Load(const Type& type, const std::string& path, const Ref<Object>&, Callback callback) override {
        Waiting.push_back([this, &type, path, callback] { callback(Load(type, path)); });
    }
    void CancelCallbacks(const Ref<Object>&) override {}
    void UnloadUnusedResources() override { ++Unloads; }

    std::vector<std::function<void()>> Waiting; // loads in the background
    std::string Missing;
    int Unloads = 0;

private:
    Templates& _game;
    Assets& _files;
    Templates _own;
};

struct UIFixture : testing::Test {
    Stage stage;
    Ref<Container> container = New<Container>();
    Ref<TemplateLoader> loader = New<TemplateLoader>(stage.Screens, stage.Files);
    UIManager* ui = nullptr;

    UIFixture() {
        static const bool isRegistered = (RegisterClientUITypes(), RegisterShellTypes(), true);
        static_cast<void>(isRegistered);
        container->AddInstance<IAssetLoader>(loader);
        container->AddInstance<IProtoResolver>(Texts());
        InstallDataProviding(*container);
        stage.Game.Inject = [this](Component& component) { container->Inject(component); };
        stage.Shown = stage.Screens.Get("UI/Root").Instantiate(&stage.Game.Root());
        ui = stage.Shown->Get<UIManager>();
        InstallScreenEffects(*container, ui->Owner());
        ui->Init();
        stage.Frame();
    }

    static const Ref<Sim::Proto::ProtoDataRoot>& Texts() {
        static const Ref<Sim::Proto::ProtoDataRoot> sTexts = CompileContent(R"({"strings": {
            "session_exit_requested_title": "^Leave?^", "session_exit_requested_body": "^See you soon!^"}, "misc": {}})");
        return sTexts;
    }
    SceneObject& Layer(UILayerId id) { return stage.Find(LayerName(id)); }
    // The components of the objects on a layer, without the spare panels.
    template<class T> std::vector<T*> On(UILayerId id) { return Layer(id).GetAllBelow<T>(); }
    void PressBack() {
        stage.Device->Input.Press(Key::Back);
        stage.Frame();
    }
};

} // namespace Brackwen::Client
