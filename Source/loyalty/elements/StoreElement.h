#pragma once
// Displays one field of the record that is bound to its cell, lane or page. StoreElement.cpp lists the fields.
//
//     {"name": "Title", "components": [{"type": "Label"}, {"type": "StoreElement", "_shows": "AwardTitleElement"}]}
//
//     BindElements(*cell, award.Get());       // updates all elements below that display fields of awards
#include "loyalty/Names.h"

namespace Orvenna {

class StoreElement : public Component {
public:
    static void Describe(DescriptionOf<StoreElement>& type);
    std::string _shows;

    void Created() override;
    void Bind(const Object* record);
    // Loads the image and then shows it, unless another image has been requested in the meantime. Until then, the
    // template's own image is shown.
    void ShowPicture(const std::string& url);

private:
    struct Kind;
    Routine LoadPicture(std::string url);

    std::optional<std::string> _templatePicture;
    RoutineId _loading;
    static const Kind& FindKind(std::string_view name); // throws a KeyNotFoundException for unknown names
};

// Binds the record to all StoreElements below `root`. Does nothing if the record is null.
void BindElements(SceneObject& root, const Object* record);

} // namespace Orvenna
