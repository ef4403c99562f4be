#pragma once
// Instantiates the template of a TemplateModel below the binder's object.
//
//     {"type": "TemplateLoaderBinder", "DataKey": ".Banner", "_identifierString": "shop_banner"}
//
// Relative keys in the template are appended to the binder's own key. If the template has an ElementTransitionTimeline,
// three named actions control it. The parameter of "play_prefab_intro_timeline" and "stop_prefab_intro_timeline" is the
// identifier. The parameter of "play_prefab_outro_timeline" is a list: the identifier and, optionally, how to handle an
// intro that is still playing.
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/AssetModels.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class TemplateLoaderBinder final : public SmartBinder<TemplateModel> {
public:
    static void Describe(DescriptionOf<TemplateLoaderBinder>& type);

    bool _keepLoadingEnabled = false;         // if set, relative keys aren't appended to the binder's key
    bool _loadImmediate = false;              // blocks until the template has loaded
    std::string _identifierString;            // if empty, the binder ignores the actions
    Handle<Component> TemplateSignalReceiver; // receives timeline calls in the template that have no target

    void Created() override;
    void Destroyed() override;

protected:
    void OnDataContextSet() override;
    void Apply() override;
    void RemoveEventFromDataContext(ModelBase& oldModel) override;

private:
    void OnAssetUpdated(AnyAssetModel&) { Apply(); }
    void OnPlayIntro(const Value& param);
    void OnPlayOutro(const Value& param);
    void OnStopIntro(const Value& param);
    bool MatchesIdentifier(const Value& identifier) const;
    Component* FindTransition() const;
    void BindSignalTracks() const;
    void SetRelativeBindings() const;

    Ref<IAssetLoader> _assetLoader;
    Ref<UIActionRegistry> _actionRegistry;
    Handle<SceneObject> _loadedTemplate;
    bool _playIntroOnTemplateInstantiated = false;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
