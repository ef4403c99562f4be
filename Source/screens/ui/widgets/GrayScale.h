#pragma once
// Components that turn an element grey and back, for things that aren't available now.
//
//     {"type": "TextChangeGrayScale"}, {"type": "GrayScaleBinder", "DataKey": "Offer.IsLocked"}
//
//     BroadcastMethod(card, "SetGrayScale", {Value(true)});        // all that is on the card
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class ChangeGrayScaleBase : public Component {
public:
    static void Describe(DescriptionOf<ChangeGrayScaleBase>& type);
    bool grayscale = false, activeOnStart = false; // its state at the start, if activeOnStart is set

    void SetGrayScale(bool isGray);
    void Start() override;

protected:
    virtual void EnableGrayScale() = 0;
    virtual void DisableGrayScale() = 0;
};

// A label's colour.
class TextChangeGrayScale final : public ChangeGrayScaleBase {
public:
    static void Describe(DescriptionOf<TextChangeGrayScale>& type);

protected:
    void EnableGrayScale() override;
    void DisableGrayScale() override;

private:
    Color _before;
};

// A label's outline, gradient and shadow.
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

// Shows its own object, a grey cover, while the element is grey.
class SceneObjectChangeGrayScale final : public ChangeGrayScaleBase {
public:
    static void Describe(DescriptionOf<SceneObjectChangeGrayScale>& type);

protected:
    void EnableGrayScale() override { Owner().SetActive(true); }
    void DisableGrayScale() override { Owner().SetActive(false); }
};

// An image's gradient: each colour becomes a grey of the same brightness, or all become `grayColor`.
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

// All of an image, with its picture.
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

// An image's colour, which also tints its picture.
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
