#include "features/city/BuildingTemplate.h"

#include "engine/ui/DescribeComponent.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

void BuildingTemplate::Describe(DescriptionOf<BuildingTemplate>& type) {
    using Self = BuildingTemplate;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ZoomedOutCameraNode, ZoomedInPartialCameraNode, ZoomedInFullCameraNode, ZoomedInFOV,
            Helicopter, _revealDirector, _jumbotronPanel)
    type.Method("TryEnterCasino", &BuildingTemplate::TryEnterCasino);
    type.Injects(&BuildingTemplate::_container);
}

void BuildingTemplate::Init(const Ref<Sim::Adventures::AdventurePoint>& casino) {
    _casino = casino;
    if (IsActive()) ShowBoard();
}

void BuildingTemplate::PlayRevealAnimation() {
    if (!_revealDirector) return;
    _revealDirector->Stop();
    _revealDirector->Play();
}

void BuildingTemplate::TryEnterCasino() {
    _container.Lock()->Resolve<UIActionRegistry>()->TriggerAction("drevask_strip_select_casino",
                                                                  _casino ? Value(_casino) : Value());
}

void BuildingTemplate::ShowBoard() {
    if (_casino && _jumbotronPanel) _jumbotronPanel->Show(_casino);
}

void BuildingTemplate::Disabled() {
    if (_jumbotronPanel) _jumbotronPanel->Clear();
}

} // namespace Brackwen::Client
