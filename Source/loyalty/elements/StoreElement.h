#pragma once
// Shows one field of the record that its cell, lane or page is about. StoreElement.cpp lists what it can show.
//
//     {"name": "Title", "components": [{"type": "Label"}, {"type": "StoreElement", "_shows": "AwardTitleElement"}]}
//
//     BindElements(*cell, award.Get());       // fills each element below that shows a field of awards
#include "loyalty/Names.h"

namespace Orvenna {

class StoreElement : public Component {
public:
    static void Describe(DescriptionOf<StoreElement>& type);
    std::string _shows;

    void Created() override;
    void Bind(const Object* record);
    // Shows the picture once it is loaded, unless another one was requested in the meantime. Until then, the template's
    // own picture is shown.
    void ShowPicture(const std::string& url);

private:
    struct Kind;
    Routine LoadPicture(std::string url);

    std::optional<std::string> _templatePicture;
    RoutineId _loading;
    static const Kind& FindKind(std::string_view name); // throws KeyNotFoundException
};

// A null record changes nothing.
void BindElements(SceneObject& root, const Object* record);

} // namespace Orvenna
