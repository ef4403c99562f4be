#pragma once
// Overrides how SidebarCollectionStrategy shows and hides an object.
//
//     built->Add<SidebarCollectionOverrideComponent>().Hide = [this] { HideMyself(); };
#include "engine/ui/DescribeComponent.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class SidebarCollectionOverrideComponent final : public Component {
public:
    static void Describe(DescriptionOf<SidebarCollectionOverrideComponent>& type);
    std::function<void()> Show, Hide; // if empty, the object slides like all others
};

} // namespace ZodaDerira2
