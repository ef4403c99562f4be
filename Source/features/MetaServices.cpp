#include "features/MetaServices.h"

#include "content/compiler/InterpolatedLocString.h"
#include "game/resources/ResourceInventory.h"
#include "screens/ui/panels/PanelServices.h"
#include "screens/ui/root/UIManager.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

MetaServices::MetaServices(Container& services)
    : Player(services.Resolve<ISimulationProvider<MetaSimulation>>()->Sim()),
      Resolver(services.Resolve<IProtoResolver>()), Actions(services.Resolve<UIActionRegistry>()),
      Commands(services.Resolve<DeferredClient::CommandDispatcher>()),
      Sequencer(services.Resolve<DeferredClient::ISequencer>()), Clock(services.Resolve<IClock>()),
      Time(services.Resolve<ITimeProvider>()), Audio(services.Resolve<QzAudioManager>()),
      Reviews(services.TryResolve<IRateUsManager>()), _panels(services.Resolve<BrackwenStackPanelManager>()),
      _ui(services.TryResolve<UIManager>()), _telemetry(services.TryResolve<IUITelemetry>()) {}

Ref<IFailedPreconditionHandler> MetaServices::Messages() const { return _ui.Lock(); }

void MetaServices::ReportTap(const std::string& buttonId, const std::string& action) const {
    if (_telemetry) _telemetry->EmitUIInteractionEvent(buttonId, action);
}

Ref<LocalizedString> MetaServices::FindText(int32_t id) const {
    const auto text = Resolver->GetOrDefaultByID<InterpolatedLocString>(id);
    return text ? text->Evaluate() : LocalizedString::Empty();
}

int32_t MetaServices::AmountOf(int32_t resource) const {
    const auto owned = Player->Resources()->Find(resource);
    return owned ? owned->Current() : 0;
}

} // namespace Brackwen::Client
