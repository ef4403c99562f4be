#include "screens/binding/models/ColorModel.h"

#include "screens/ui/ColorUtils.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(ColorModel, ModelBase)

ColorModel::ColorModel(const std::string& hexColor) : _value(UI::ColorUtils::GetColorFromHex(hexColor)) {}

void ColorModel::Set(const Engine::Color& newColor) {
    _value = newColor;
    OnPropertyChanged();
}
void ColorModel::Set(const std::string& hexColor) { Set(UI::ColorUtils::GetColorFromHex(hexColor)); }

} // namespace Brackwen::Client
