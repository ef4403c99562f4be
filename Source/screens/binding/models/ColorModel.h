#pragma once
// A colour. Each Set notifies listeners, even if the colour is unchanged.
//
//     Own<ColorModel> Ribbon{"#ff8800"};
//     Ribbon->Set(0.2f, 0.4f, 1, 1);
#include "engine/math/Vectors.h"
#include "screens/binding/ModelBase.h"

namespace Brackwen::Client {

class ColorModel final : public ModelBase {
public:
    explicit ColorModel(const std::string& hexColor);
    explicit ColorModel(const Engine::Color& color = {}) : _value(color) {}
    ColorModel(float r, float g, float b, float a) : _value{r, g, b, a} {}
    static void Describe(DescriptionOf<ColorModel>& type);

    const Engine::Color& Value() const noexcept { return _value; }
    const Engine::Color& AsColor() const noexcept { return _value; }
    void Set(const Engine::Color& newColor);
    void Set(const std::string& hexColor); // black if `hexColor` is invalid
    void Set(float r, float g, float b, float a) { Set(Engine::Color{r, g, b, a}); }

private:
    Engine::Color _value;
};

} // namespace Brackwen::Client
