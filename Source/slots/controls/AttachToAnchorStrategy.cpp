#include "slots/controls/AttachToAnchorStrategy.h"

#include "slots/controls/BaseButton.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

void AttachToAnchorStrategy::Describe(DescriptionOf<AttachToAnchorStrategy>& type) {
    using Self = AttachToAnchorStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    type.Property("AnchorLocation", &Self::LocationName, &Self::SetLocation);
    QZ_EACH(QZ_RECORD_FIELD, AttachObjects, Offset, Scale, OffsetPerObject)
    QZ_EACH(QZ_STRATEGY_METHOD, Attach, Remove)
    DescribeMethod<&Self::GetOffsetForObject>(type, "getOffsetForObject");
}
QZ_STRATEGY(AttachToAnchorStrategyList, AViewStrategy, (AttachedStrategyList), (RemoveAll))

static constexpr float cControlDepth = -150; // in front of the reels and everything on them

std::string AttachToAnchorStrategy::LocationName() const {
    return TypeOf<AnchorLocation>().Enumerators()[static_cast<size_t>(_location)].name;
}

void AttachToAnchorStrategy::SetLocation(const std::string& name) {
    if (const auto location = TryParseAnchor(name))
        _location = *location;
    else
        QzLogger::LogError("Slots", "Anchor Location: [{0}] not found in Enum NinePointAnchor.Location", name);
}

Vec3 AttachToAnchorStrategy::GetOffsetForObject(const std::string& key) {
    if (_keys.empty())
        for (const auto& object : AttachObjects)
            if (object) _keys.push_back(object->Name);
    auto place = std::ranges::find(_keys, key);
    if (place == _keys.end()) place = _keys.insert(place, key);
    return Offset + OffsetPerObject * static_cast<float>(place - _keys.begin());
}

Routine AttachToAnchorStrategy::BuildControl(std::string key, std::string bundle, std::string path,
                                             Ref<SceneObject>& built) {
    const Vec3 offset = GetOffsetForObject(key);
    return BuildSceneObject(
        Game(), std::move(bundle), std::move(path), built,
        {.parent = Owner().Parent(), .anchor = _location, .offset = {offset.x, offset.y, cControlDepth}});
}

Routine AttachToAnchorStrategy::Attach() {
    for (const auto& object : AttachObjects) {
        if (!object || !Game().View) continue;
        if (_location != AnchorLocation::None) {
            object->SetParent(Game().View.Get());
            AnchorTo(*object, _location);
        }
        SetLocalPosition(*object, Offset);
        BaseButton::SetScaleOf(*object, {Scale.x, Scale.y});
        object->Place.depthScale = Scale.z;
    }
    co_await NextFrame();
}

Routine AttachToAnchorStrategy::Remove() {
    for (const auto& object : AttachObjects)
        if (object) GetWorld().Destroy(*object);
    co_await NextFrame();
}

Routine AttachToAnchorStrategyList::RemoveAll() {
    DispatchEvent(CoreEvents::ATTACHMENT_REMOVE_ALL);
    for (const auto& attached : std::vector(AttachedStrategyList))
        if (attached) co_await attached->Remove();
}

} // namespace ZodaDerira2::Strategies
