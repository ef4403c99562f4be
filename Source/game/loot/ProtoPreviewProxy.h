#pragma once
// Represents an entire random table in previews of possible rewards, such as "A sticker" in place of every sticker in
// the table.
//
//     "london": {"preview_proxy": "preview_proxies.sticker", "table_entries": […]}
#include "content/ProtoObject.h"
#include "content/compiler/InterpolatedLocString.h"
#include "core/utilities/QzColor.h"

namespace Brackwen::Sim::Proto {

class ProtoPreviewProxy : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPreviewProxy>& type);

    std::string Icon;
    Ref<InterpolatedLocString> FriendlyName, FriendlyDescription;
    QzColor RealmColor = QzColor::white;
    int32_t Quality = 0;
};

} // namespace Brackwen::Sim::Proto
