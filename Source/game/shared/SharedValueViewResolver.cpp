#include "game/shared/SharedValueViewResolver.h"

#include "game/shared/SessionData.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim {

const SharedValueViewResolver::Transforms& SharedValueViewResolver::GetTransforms(const ISharedKey& key) const {
    const Transforms* transforms = _registeredViewTransforms.Find(&key);
    if (!transforms) throw KeyNotFoundException(key.ToString());
    return *transforms;
}

void SharedValueViewResolver::RequireView(const ISharedKey& key, const Type& viewType) const {
    const Type& registered = *GetTransforms(key).viewType;
    if (!registered.IsA(viewType))
        throw InvalidOperationException(
            Format("Can't cast view of type {0} to type {1}", registered.Name(), viewType.Name()));
}

Ref<Object> SharedValueViewResolver::ResolveView(const ISharedKey& key) const {
    return ResolveView(key, SessionData::Load(*_persistencyStore, key.PersistenceID()));
}

Ref<Object> SharedValueViewResolver::ResolveView(const ISharedKey& key, const JsonValue& json) const {
    const Transforms& transforms = GetTransforms(key);
    return json.IsNull() ? transforms.createDefault() : transforms.createFromJson(json);
}

JsonValue SharedValueViewResolver::ToJson(const ISharedKey& key, const Ref<Object>& view) const {
    const Transforms& transforms = GetTransforms(key);
    if (!transforms.toJson) throw InvalidOperationException("View of '" + key.ToString() + "' is read-only");
    if (!view || &view->GetType() != transforms.viewType)
        throw InvalidOperationException("Can't change the type of a view for '" + key.ToString() + "'");
    return transforms.toJson(view);
}

void SharedValueViewResolver::SaveView(const ISharedKey& key, const Ref<Object>& view, PersistenceFlags flags) {
    SessionData::ReplaceDocument(*_persistencyStore, key.PersistenceID(), ToJson(key, view), flags);
}

bool SharedValueViewResolver::TrySaveView(const ISharedKey& key, const Ref<Object>& view, PersistenceFlags flags) {
    const Transforms* transforms = _registeredViewTransforms.Find(&key);
    if (!transforms || !transforms->toJson || !view || &view->GetType() != transforms->viewType) return false;
    SaveView(key, view, flags);
    return true;
}

} // namespace Brackwen::Sim
