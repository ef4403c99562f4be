#pragma once
// What a preview of rewards shows for an item, in place of the item itself.
#include "content/ProtoObject.h"
#include "content/compiler/InterpolatedLocString.h"
#include "core/utilities/QzColor.h"

namespace Brackwen::Sim::Proto {

class ProtoPreviewProxy : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPreviewProxy>& type);

    std::string Icon;
    Ref<InterpolatedLocString> FriendlyName, FriendlyDescription;
    QzColor RealmColor;
    int32_t Quality = 0;
};

} // namespace Brackwen::Sim::Proto
