#pragma once
// Components that grey out elements, for example while they aren't available.
//
//     {"type": "TextChangeGrayScale"}, {"type": "GrayScaleBinder", "DataKey": "Offer.IsLocked"}
//
//     BroadcastMethod(card, "SetGrayScale", {Value(true)});        // greys out everything on the card
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class ChangeGrayScaleBase : public Component {
public:
    static void Describe(DescriptionOf<ChangeGrayScaleBase>& type);
    bool grayscale = false, activeOnStart = false; // `grayscale` is applied on start if activeOnStart is set

    void SetGrayScale(bool isGray);
    void Start() override;

protected:
    virtual void EnableGrayScale() = 0;
    virtual void DisableGrayScale() = 0;
};

// Greys out a label by changing its colour.
class TextChangeGrayScale final : public ChangeGrayScaleBase {
public:
    static void Describe(DescriptionOf<TextChangeGrayScale>& type);

protected:
    void EnableGrayScale() override;
    void DisableGrayScale() override;

private:
    Color _before;
};

// Greys out a label by changing its outline, gradient and shadow.
class TextHasMaterialChangeGrayScale final : public ChangeGrayScaleBase {
public:
    static void Describe(DescriptionOf<TextHasMaterialChangeGrayScale>& type);
    TextStyle fontGrayScaleStyle;

    void Created() override;

protected:
    void EnableGrayScale() override { Show(fontGrayScaleStyle); }
    void DisableGrayScale() override { Show(_before); }

private:
    void Show(const std::optional<TextStyle>& style);

    std::optional<TextStyle> _before;
};

// Shows its own object, such as a grey cover, while the element is greyed out.
class SceneObjectChangeGrayScale final : public ChangeGrayScaleBase {
public:
    static void Describe(DescriptionOf<SceneObjectChangeGrayScale>& type);

protected:
    void EnableGrayScale() override { Owner().SetActive(true); }
    void DisableGrayScale() override { Owner().SetActive(false); }
};

// Greys out an image's gradient. The brightness of each colour replaces all of its channels, including its opacity.
// With `isCustomGray`, all colours become `grayColor`.
class GradientChangeGrayScale final : public ChangeGrayScaleBase {
public:
    static void Describe(DescriptionOf<GradientChangeGrayScale>& type);
    Color grayColor{0.5f, 0.5f, 0.5f, 1};
    bool isCustomGray = false;

    void Created() override;

protected:
    void EnableGrayScale() override;
    void DisableGrayScale() override;

private:
    Color _top, _bottom;
};

// Greys out a whole image, including its picture.
class ImageChangeGrayScale final : public ChangeGrayScaleBase {
public:
    static void Describe(DescriptionOf<ImageChangeGrayScale>& type);

protected:
    void EnableGrayScale() override { Show(1); }
    void DisableGrayScale() override { Show(0); }

private:
    void Show(float gray) {
        if (auto* image = Owner().Get<Image>()) image->_gray = gray;
    }
};

// Greys out an image by changing its colour. The colour also tints the image's picture.
class ImageChangeColorGrayScale final : public ChangeGrayScaleBase {
public:
    static void Describe(DescriptionOf<ImageChangeColorGrayScale>& type);
    Color originalColor, grayStateColor{0.25f, 0.25f, 0.25f, 1};
    bool readOriginalColorFromImage = false;

    void Created() override;

protected:
    void EnableGrayScale() override { Show(grayStateColor); }
    void DisableGrayScale() override { Show(originalColor); }

private:
    void Show(const Color& color);
};

} // namespace Brackwen::Client
