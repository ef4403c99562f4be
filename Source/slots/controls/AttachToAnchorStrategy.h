#pragma once
// Keeps objects at one of the nine anchor points of the screen. Controls that are built there get a place each, side by
// side, in the order in which they first ask for one.
//
//     "Corner": {"Type": "AttachToAnchorStrategy",
//                "MetaData": {"AnchorLocation": "LowerRight", "Offset": "-120,140", "OffsetPerObject": "0,160"}}
//     "wait Corner Attach"                      // attaches its tagged objects, all at its offset
//
//     co_await AttachToAnchor->BuildControl("SpinButton", BundleName, AssetPath, SpinButtonObject);
#include "slots/scene/Anchors.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AttachToAnchorStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AttachToAnchorStrategy>& type);

    // Builds a copy of a template, in front of everything that the machine shows. It is destroyed with the stage. If
    // the template can't be built, `built` stays null and the log says why.
    Routine BuildControl(std::string key, std::string bundle, std::string path, Ref<SceneObject>& built);
    Vec3 GetOffsetForObject(const std::string& key); // always the same for one key

    Routine Attach();
    Routine Remove(); // destroys what is attached

    std::vector<Handle<SceneObject>> AttachObjects;

private:
    std::string LocationName() const;
    void SetLocation(const std::string& name);

    AnchorLocation _location = AnchorLocation::UpperLeft;
    Vec3 Offset, Scale{1, 1, 1}, OffsetPerObject;
    std::vector<std::string> _keys; // in the order of their places
};

// "wait Corners RemoveAll" dispatches ATTACHMENT_REMOVE_ALL, then removes the objects of all strategies in the list.
class AttachToAnchorStrategyList final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AttachToAnchorStrategyList>& type);

private:
    Routine RemoveAll();
    std::vector<Handle<AttachToAnchorStrategy>> AttachedStrategyList;
};

} // namespace ZodaDerira2::Strategies
