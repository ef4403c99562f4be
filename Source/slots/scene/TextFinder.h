#pragma once
// Writes into the text of an object, whether a label shows it or a component of the program's own.
//
//     if (const auto text = game.Service<TextFinder>().GetTextDisplay(*amount)) text->SetText("500");
//
// The program may provide resolvers of its own (IGameApiContract::AdditionalTextResolvers). Then labels are only found
// if one of these is a LabelTextResolver. The first resolver that knows the object is used.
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
    virtual Ref<ITextDisplay> GetTextDisplay(SceneObject& object) const = 0; // null if it doesn't know the object
};

class LabelTextResolver final : public Object, public ITextResolver {
public:
    Ref<ITextDisplay> GetTextDisplay(SceneObject& object) const override;
};

class TextFinder : public Object {
public:
    explicit TextFinder(SlotGame& game);
    Ref<ITextDisplay> GetTextDisplay(SceneObject& object) const; // null if no resolver knows it

private:
    std::vector<Ref<ITextResolver>> _textResolvers;
};

} // namespace ZodaDerira2
