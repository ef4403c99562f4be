#pragma once
// A table row that consists only of a reference to other content: {"proto": "quests_daub.first"}.
#include "content/Names.h"
#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

template<class TProto> class ProtoTableRefEntry : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoTableRefEntry>& type) {
        ProtoDescription b(type);
        QZ_KEY(Proto, "proto").Required();
    }

    ProtoRef<TProto> Proto;
};

} // namespace Brackwen::Sim::Proto
