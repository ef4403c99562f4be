#pragma once
// Show a number as so many stars.
//
//     {"type": "StarBinder", "DataKey": "Casino.Stars", "Stars": ["A:StarControl", "B:StarControl", "C:StarControl"]}
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

// A star that is full or empty.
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

// Stars that are there or not: in a row that is centred they stay in its middle.
class CenteredStarBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<CenteredStarBinder>& type);
    std::vector<Handle<SceneObject>> Stars;

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
