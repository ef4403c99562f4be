#pragma once
// Published when a prize draw begins, and when its show is over. Screens and quests listen for both.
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
