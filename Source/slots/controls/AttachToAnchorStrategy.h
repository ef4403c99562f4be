#pragma once
// Attaches objects to one of the screen's nine anchor points. Controls created by BuildControl() are lined up by
// OffsetPerObject, in the order in which they were first built.
//
//     "Corner": {"Type": "AttachToAnchorStrategy",
//                "MetaData": {"AnchorLocation": "LowerRight", "Offset": "-120,140", "OffsetPerObject": "0,160"}}
//     "wait Corner Attach"                      // attaches its AttachObjects, all at the same Offset
//
//     co_await AttachToAnchor->BuildControl("SpinButton", BundleName, AssetPath, SpinButtonObject);
#include "slots/scene/Anchors.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AttachToAnchorStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AttachToAnchorStrategy>& type);

    // Creates a copy of a template in front of all other objects of the machine. The copy is destroyed with the stage.
    // If the template can't be loaded, `built` stays null and the reason is logged.
    Routine BuildControl(std::string key, std::string bundle, std::string path, Ref<SceneObject>& built);
    Vec3 GetOffsetForObject(const std::string& key); // always returns the same offset for a key

    Routine Attach();
    Routine Remove(); // destroys the AttachObjects

    std::vector<Handle<SceneObject>> AttachObjects;

private:
    std::string LocationName() const;
    void SetLocation(const std::string& name);

    AnchorLocation _location = AnchorLocation::UpperLeft;
    Vec3 Offset, Scale{1, 1, 1}, OffsetPerObject;
    std::vector<std::string> _keys; // the index of a key determines its object's offset
};

// A list of AttachToAnchorStrategies. "wait Corners RemoveAll" dispatches ATTACHMENT_REMOVE_ALL, then removes the
// objects of all strategies in the list.
class AttachToAnchorStrategyList final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AttachToAnchorStrategyList>& type);

private:
    Routine RemoveAll();
    std::vector<Handle<AttachToAnchorStrategy>> AttachedStrategyList;
};

} // namespace ZodaDerira2::Strategies
