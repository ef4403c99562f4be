#include "client/ui/binders/LabelBinder.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"

namespace Brackwen::Client {

QZ_COMPONENT(LabelBinder, SmartBinder<PrimitiveModel>)

void LabelBinder::Apply() {
    auto* label = Owner().Get<Label>();
    const std::string text = DataContext()->AsString();
    if (label && label->_text != text) label->_text = text;
}

} // namespace Brackwen::Client
