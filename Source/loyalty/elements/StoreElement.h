#pragma once
// Shows one field of the record that its cell, lane or page is about. What it shows is a row of StoreElement.cpp.
//
//     {"name": "Title", "components": [{"type": "Label"}, {"type": "StoreElement", "_shows": "AwardTitleElement"}]}
//
//     BindElements(*cell, award.Get());       // each element below that shows something of awards
#include "loyalty/Names.h"

namespace Orvenna {

class StoreElement : public Component {
public:
    static void Describe(DescriptionOf<StoreElement>& type);
    std::string _shows;

    void Created() override;
    void Bind(const Object* record);
    // Once it is there, unless another is wanted by then. Until then the template's own is seen.
    void ShowPicture(const std::string& url);

private:
    struct Kind;
    Routine LoadPicture(std::string url);

    std::optional<std::string> _templatePicture;
    RoutineId _loading;
    static const Kind& FindKind(std::string_view name); // KeyNotFoundException
};

// Null stands for a record that didn't come.
void BindElements(SceneObject& root, const Object* record);

} // namespace Orvenna
