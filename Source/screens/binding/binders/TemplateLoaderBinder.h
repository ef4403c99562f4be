#pragma once
// Shows the template that a model names, below its own object.
//
//     {"type": "TemplateLoaderBinder", "DataKey": ".Banner", "_identifierString": "shop_banner"}
//
// Relative keys in the template start at the binder's own key. If the template has an ElementTransitionTimeline, three
// named actions control it. "play_prefab_intro_timeline" and "stop_prefab_intro_timeline" take the identifier.
// "play_prefab_outro_timeline" takes a list: the identifier and, optionally, what happens to an intro that is still
// playing.
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/AssetModels.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class TemplateLoaderBinder final : public SmartBinder<TemplateModel> {
public:
    static void Describe(DescriptionOf<TemplateLoaderBinder>& type);

    bool _keepLoadingEnabled = false;         // if set, relative keys don't start at the binder's key
    bool _loadImmediate = false;              // blocks until the template has loaded
    std::string _identifierString;            // empty: the actions don't reach it
    Handle<Component> TemplateSignalReceiver; // gets the calls of the template's timelines that have no target

    void Created() override;
    void Destroyed() override;

protected:
    void OnDataContextSet() override;
    void Apply() override;
    void RemoveEventFromDataContext(ModelBase& left) override;

private:
    void OnAssetUpdated(AnyAssetModel&) { Apply(); }
    void OnPlayIntro(const Value& param);
    void OnPlayOutro(const Value& param);
    void OnStopIntro(const Value& param);
    bool IsMeant(const Value& identifier) const;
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
