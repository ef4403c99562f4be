#pragma once
// Sets the text of an object that has a label or one of the host's own text components.
//
//     if (const auto text = game.Service<TextFinder>().GetTextDisplay(*amount)) text->SetText("500");
//
// The host may provide its own resolvers (IGameApiContract::AdditionalTextResolvers). In that case, labels are only
// found if one of them is a LabelTextResolver. The first resolver that recognizes the object is used.
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

class ITextDisplay {
public:
    virtual ~ITextDisplay() = default;
    virtual void SetText(const std::string& text) = 0;
};

class ITextResolver {
public:
    virtual ~ITextResolver() = default;
    virtual Ref<ITextDisplay> GetTextDisplay(SceneObject& object) const = 0; // null if it doesn't recognize the object
};

class LabelTextResolver final : public Object, public ITextResolver {
public:
    Ref<ITextDisplay> GetTextDisplay(SceneObject& object) const override;
};

class TextFinder : public Object {
public:
    explicit TextFinder(SlotGame& game);
    Ref<ITextDisplay> GetTextDisplay(SceneObject& object) const; // null if no resolver recognizes the object

private:
    std::vector<Ref<ITextResolver>> _textResolvers;
};

} // namespace ZodaDerira2
