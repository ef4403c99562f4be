#pragma once
// Binders that show a number as a row of stars.
//
//     {"type": "StarBinder", "DataKey": "Casino.Stars", "Stars": ["A:StarControl", "B:StarControl", "C:StarControl"]}
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

// A star that is either filled or empty.
class StarControl final : public Component {
public:
    static void Describe(DescriptionOf<StarControl>& type);
    Handle<SceneObject> _filledStar, _emptyStar;

    void SetFilled(bool isFilled) const;
};

class StarBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<StarBinder>& type);
    std::vector<Handle<StarControl>> Stars;

protected:
    void Apply() override;
};

// Hides surplus stars instead of showing them as empty, so that the others stay centred in their row.
class CenteredStarBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<CenteredStarBinder>& type);
    std::vector<Handle<SceneObject>> Stars;

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
