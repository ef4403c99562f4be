#include "screens/binding/binders/TemplateLoaderBinder.h"

#include "core/injection/Container.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/scene/MethodCall.h"

namespace Brackwen::Client {

void TemplateLoaderBinder::Describe(DescriptionOf<TemplateLoaderBinder>& type) {
    type.Base<SmartBinder<TemplateModel>>();
    type.Constructor<>();
    type.Field("_keepLoadingEnabled", &TemplateLoaderBinder::_keepLoadingEnabled);
    type.Field("_loadImmediate", &TemplateLoaderBinder::_loadImmediate);
    type.Field("_identifierString", &TemplateLoaderBinder::_identifierString);
    type.Field("TemplateSignalReceiver", &TemplateLoaderBinder::TemplateSignalReceiver);
    type.Injects(&TemplateLoaderBinder::_actionRegistry).InjectsIfThere(&TemplateLoaderBinder::_assetLoader);
}

// Adds the action handlers before Start(), because a panel may send these actions as soon as it is shown.
void TemplateLoaderBinder::Created() {
    _actions.On(_actionRegistry, this,
                {{"play_prefab_intro_timeline", &TemplateLoaderBinder::OnPlayIntro},
                 {"play_prefab_outro_timeline", &TemplateLoaderBinder::OnPlayOutro},
                 {"stop_prefab_intro_timeline", &TemplateLoaderBinder::OnStopIntro}});
    SmartBinder::Created();
}

void TemplateLoaderBinder::Destroyed() {
    _actions.UnsubscribeAll();
    if (_loadedTemplate) GetWorld().Destroy(*_loadedTemplate);
    SmartBinder::Destroyed();
}

void TemplateLoaderBinder::OnDataContextSet() {
    const Ref<TemplateModel> model = DataContext();
    model->SetAssetLoader(_assetLoader, _loadImmediate);
    Apply();
    model->AssetUpdated.Add(WeakDelegate(this, &TemplateLoaderBinder::OnAssetUpdated));
}

void TemplateLoaderBinder::RemoveEventFromDataContext(ModelBase& oldModel) {
    SmartBinder::RemoveEventFromDataContext(oldModel);
    static_cast<TemplateModel&>(oldModel).AssetUpdated.Remove(
        WeakDelegate(this, &TemplateLoaderBinder::OnAssetUpdated));
}

void TemplateLoaderBinder::Apply() {
    if (_loadedTemplate) GetWorld().Destroy(*std::exchange(_loadedTemplate, {}));
    const Ref<SceneObject> asset = DataContext()->Asset();
    if (!asset) return;
    _loadedTemplate = asset->Instantiate(&Owner()).Get();
    Placement& place = _loadedTemplate->Place;
    place.position = {};
    place.turn = {};
    place.depth = 0;
    place.scale = {1, 1};
    if (Component* transition = FindTransition()) {
        if (TemplateSignalReceiver) BindSignalTracks();
        if (std::exchange(_playIntroOnTemplateInstantiated, false)) CallMethod(*transition, "PlayIntro");
    }
    if (IsBindingEnabled() && !_keepLoadingEnabled) SetRelativeBindings();
}

void TemplateLoaderBinder::SetRelativeBindings() const {
    auto* container = _loadedTemplate->Get<RelativeBindingContainer>();
    if (!container || !container->RelativeKeyPrefix().Empty()) return;
    DataKeyRoot key(DataKey.Segments);
    key.IsRelative = DataKey.IsRelative;
    container->SetRelativeKeyPrefix(key);
}

void TemplateLoaderBinder::BindSignalTracks() const {
    for (TimelinePlayer* player : _loadedTemplate->GetAllBelow<TimelinePlayer>())
        for (const TimelineTrack* track :
             player->Asset() ? player->Asset()->OutputTracks() : std::vector<TimelineTrack*>())
            if (track->target.empty() && track->motion.fields.empty() && !track->motion.calls.empty()) {
                player->Bind(track->name, TemplateSignalReceiver.Get());
                break;
            }
}

Component* TemplateLoaderBinder::FindTransition() const {
    if (!_loadedTemplate) return nullptr;
    for (const auto& component : _loadedTemplate->Components())
        if (component->GetType().Name() == "ElementTransitionTimeline") return component.Get();
    return nullptr;
}

bool TemplateLoaderBinder::MatchesIdentifier(const Value& identifier) const {
    return !_identifierString.empty() && identifier.Is<std::string>() &&
           identifier.As<std::string>() == _identifierString;
}

void TemplateLoaderBinder::OnPlayIntro(const Value& param) {
    if (!MatchesIdentifier(param)) return;
    if (Component* transition = FindTransition())
        CallMethod(*transition, "PlayIntro");
    else
        _playIntroOnTemplateInstantiated = true;
}

void TemplateLoaderBinder::OnStopIntro(const Value& param) {
    Component* transition = MatchesIdentifier(param) ? FindTransition() : nullptr;
    if (transition) CallMethod(*transition, "StopIntro");
}

void TemplateLoaderBinder::OnPlayOutro(const Value& param) {
    const auto* list = param.Is<ActionParams>() ? &param.As<ActionParams>() : nullptr;
    Component* transition = list && !list->empty() && MatchesIdentifier(list->front()) ? FindTransition() : nullptr;
    if (!transition) return;
    const bool hasIntroHandling =
        list->size() > 1 && !(*list)[1].IsEmpty() && (*list)[1].GetType().Kind() == TypeKind::Enumeration;
    CallMethod(*transition, "PlayOutro", {hasIntroHandling ? (*list)[1] : Value(std::string("NONE"))});
}

} // namespace Brackwen::Client
