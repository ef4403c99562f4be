#pragma once
// On an object that SidebarCollectionStrategy moves off the screen with the others: lets it do that in its own way.
//
//     built->Add<SidebarCollectionOverrideComponent>().Hide = [this] { HideMyself(); };
#include "engine/ui/DescribeComponent.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class SidebarCollectionOverrideComponent final : public Component {
public:
    static void Describe(DescriptionOf<SidebarCollectionOverrideComponent>& type);
    std::function<void()> Show, Hide; // without one it is moved like all others
};

} // namespace ZodaDerira2
