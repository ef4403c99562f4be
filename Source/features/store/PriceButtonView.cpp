#include "features/store/PriceButtonView.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

void PriceButtonView::Describe(DescriptionOf<PriceButtonView>& type) {
    using Self = PriceButtonView;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, lblPrices, objLoading)
    type.Injects(&Self::_uiActionReg).InjectsIfThere(&Self::_purchases);
}

void PriceButtonView::Enabled() {
    _actions.On(_uiActionReg, "load_product_complete", this, &PriceButtonView::UpdateVisibility);
    UpdateVisibility();
}

void PriceButtonView::UpdateVisibility() {
    const bool isLoading = _purchases && !_purchases->ProductsRequestComplete();
    if (objLoading) objLoading->SetActive(isLoading);
    for (const Handle<SceneObject>& price : lblPrices)
        if (price) price->SetActive(!isLoading);
}

} // namespace Brackwen::Client
