#pragma once
// Binders that set the colour of the graphic on the same object, such as an image or a label.
//
//     {"type": "ImageTintBinder", "DataKey": "Offer.Ribbon"}
//     {"type": "LogicalImageTintBinder", "DataKey": "Player.Level", "Operation": "LessThan", "ComparisonValue": 5,
//      "TrueColor": "#808080", "FalseColor": "#ffffff"}
//
// If there is no graphic, the binders with a TrueColor and a FalseColor set the alpha of the nearest CanvasGroup above.
#include "screens/binding/binders/FlagBinder.h"
#include "screens/binding/models/ColorModel.h"

namespace Brackwen::Client {

class ImageTintBinder final : public SmartBinder<ColorModel> {
public:
    static void Describe(DescriptionOf<ImageTintBinder>& type);
    void Enabled() override;

protected:
    void Apply() override;
};

// Like ImageTintBinder, but for models whose channels range from 0 to 255.
class GraphicTintBinder final : public SmartBinder<ColorModel> {
public:
    static void Describe(DescriptionOf<GraphicTintBinder>& type);

protected:
    void Apply() override;
};

class ImageOpacityBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<ImageOpacityBinder>& type);

protected:
    void Apply() override;
};

// Greys out all objects below it that support this (GrayScale.h), or restores their colours.
class GrayScaleBinder final : public FlagBinder {
public:
    static void Describe(DescriptionOf<GrayScaleBinder>& type);
    std::string Identifier; // note for template authors; has no effect

protected:
    void Apply() override;
};

class LogicalImageTintBinder final : public Comparing<FlagBinder, int32_t> {
public:
    static void Describe(DescriptionOf<LogicalImageTintBinder>& type);
    Color TrueColor, FalseColor{0.5f, 0.5f, 0.5f, 1};

    void Enabled() override { Apply(); }

protected:
    void Apply() override;
};

// Compares the value with the value of another model.
class LogicalComparisonImageTintBinder final : public FlagBinder {
public:
    static void Describe(DescriptionOf<LogicalComparisonImageTintBinder>& type);
    ComparisonOperators Operation = ComparisonOperators::Equals;
    DataKeyRoot ComparisonValue;
    Color TrueColor{0, 0, 0, 0}, FalseColor{0, 0, 0, 0};

    void Enabled() override { Apply(); }

protected:
    std::vector<DataKeyRoot*> Keys() override { return {&DataKey, &ComparisonValue}; }
    bool EvaluateAsBool() const override;
    void Apply() override;
};

} // namespace Brackwen::Client
