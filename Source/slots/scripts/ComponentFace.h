#pragma once
// The members that scripts can use on every object and component, and the faces (see Members.h) of bodies, animators
// and curves.
//
//     coin:GetComponent("Body"):AddForce(Vector3(0, 300, 0), 1)
//     coin.Transform:SetUpdateCallback(function(speed) … end, 5)           -- called with 5 every frame
#include "slots/scripts/ScriptMemory.h"
#include "slots/scripts/Userdata.h"

namespace ZodaDerira2 {

struct ComponentFace {
    static void Describe(DescriptionOf<ComponentFace>& type);
};
struct BodyFace {
    static void Describe(DescriptionOf<BodyFace>& type);
};
struct AnimatorFace {
    static void Describe(DescriptionOf<AnimatorFace>& type);
};
struct CurvesFace {
    static void Describe(DescriptionOf<CurvesFace>& type);
};

void DescribeCommonMembers(TypeDescription& type); // the members that objects and components share

} // namespace ZodaDerira2
