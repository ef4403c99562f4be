#pragma once
// Determines whether players can request and donate stickers.
#include "content/Names.h"
#include "content/ProtoObject.h"

namespace Brackwen::Sim::Proto {

class StickersConfiguration : public ProtoComponent {
public:
    static void Describe(DescriptionOf<StickersConfiguration>& type);

    bool RequestAndDonateEnabled() const noexcept { return _requestStickersEnabled; }

private:
    bool _requestStickersEnabled = false;
};

} // namespace Brackwen::Sim::Proto
