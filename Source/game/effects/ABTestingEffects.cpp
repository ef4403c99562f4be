#include "game/effects/ABTestingEffects.h"

#include "content/ProtoDescription.h"
#include "game/MetaSimulation.h"
#include "game/player/Player.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Brackwen::Sim::Proto {

void ActivateABTestingEffect::Describe(DescriptionOf<ActivateABTestingEffect>& type) {
    ProtoDescription b(type);
    b.Base<ProtoScheduledEventEffect>();
    QZ_KEY(_testID, "test_id");
    QZ_KEY(ABGroups, "ab");
}

Task<> ActivateABTestingEffect::Execute(IContext& context) {
    const auto sim = context.Sim();
    sim->AbMetaData()->Assign(_testID, ABGroups, sim->Player()->QzID());
    return CompletedTask();
}

void DeactivateABTestingEffect::Describe(DescriptionOf<DeactivateABTestingEffect>& type) {
    ProtoDescription b(type);
    b.Base<ProtoScheduledEventEffect>();
}

Task<> DeactivateABTestingEffect::Execute(IContext& context) {
    context.Sim()->AbMetaData()->ResetToDefault();
    return CompletedTask();
}

} // namespace Brackwen::Sim::Proto
