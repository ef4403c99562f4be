#pragma once
// Changes how a tab looks when it opens or closes. Events in the template call "SetActive" and "SetInactive".
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class TabControl final : public Component {
public:
    static void Describe(DescriptionOf<TabControl>& type);
    Handle<Image> _imageComponent;
    Handle<Label> _label;
    Handle<Canvas> _canvas;
    Handle<Button> _button;
    int32_t _canvasLayerActive = 0, _canvasLayerInactive = 0;
    Ref<Picture> _imageActive, _imageInactive;
    float _xScaleActive = 1, _xScaleInactive = 1;
    Color _textColorActive, _textColorInactive;

    void SetActive() { Show(_canvasLayerActive, _imageActive, false, _textColorActive, _xScaleActive); }
    void SetInactive() { Show(_canvasLayerInactive, _imageInactive, true, _textColorInactive, _xScaleInactive); }

private:
    void Show(int32_t layer, const Ref<Picture>& picture, bool isInteractable, const Color& text, float scale) const;
};

} // namespace Brackwen::Client
