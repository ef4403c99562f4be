#pragma once
// Events for the start of a prize draw and the end of its animation. Screens and quests handle both events, but no
// program publishes them yet.
#include "content/Names.h"
#include "runtime/objects/Ref.h"

namespace Brackwen::Sim::Proto {
class ProtoGacha;
}

namespace Brackwen::Sim::Meta {

enum class GachaSubmissionType : int32_t { Normal, Free };

struct GachaRolledEvent {
    Ref<Proto::ProtoGacha> ProtoGacha;
};
struct GachaRolledEndEvent {
    GachaSubmissionType SubmissionType = GachaSubmissionType::Normal;
};

} // namespace Brackwen::Sim::Meta
