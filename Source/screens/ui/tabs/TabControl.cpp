#include "screens/ui/tabs/TabControl.h"

namespace Brackwen::Client {

void TabControl::Describe(DescriptionOf<TabControl>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_imageComponent", &TabControl::_imageComponent);
    type.Field("_label", &TabControl::_label);
    type.Field("_canvas", &TabControl::_canvas);
    type.Field("_button", &TabControl::_button);
    type.Field("_canvasLayerActive", &TabControl::_canvasLayerActive);
    type.Field("_canvasLayerInactive", &TabControl::_canvasLayerInactive);
    type.Field("_imageActive", &TabControl::_imageActive);
    type.Field("_imageInactive", &TabControl::_imageInactive);
    type.Field("_xScaleActive", &TabControl::_xScaleActive);
    type.Field("_xScaleInactive", &TabControl::_xScaleInactive);
    type.Field("_textColorActive", &TabControl::_textColorActive);
    type.Field("_textColorInactive", &TabControl::_textColorInactive);
    type.Method("SetActive", &TabControl::SetActive);
    type.Method("SetInactive", &TabControl::SetInactive);
}

void TabControl::Show(int32_t layer, const Ref<Picture>& picture, bool isInteractable, const Color& text,
                      float scale) const {
    if (_canvas) _canvas->_sortingOrder = layer;
    if (_imageComponent) _imageComponent->SetPicture(picture);
    if (_label) _label->_color = text;
    if (!_button) return;
    _button->Interactable = isInteractable;
    _button->Owner().Place.scale.x = scale;
}

} // namespace Brackwen::Client
