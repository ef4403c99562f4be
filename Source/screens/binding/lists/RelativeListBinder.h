#pragma once
// Shows each element of an ArrayModel with an object of its own, whose relative keys start at that element. A kind of
// list is written like this:
//
//     class RingListBinder final : public RelativeListBinder {
//     protected:
//         void Populate() override {
//             for (int32_t i = 0; i < DataContext()->Count(); ++i) LeadTo(i, *_places[i]);
//         }
//     };
//
// Populate() runs when the list is bound, and again whenever the ArrayModel reports a change. ArrayBinders.h has the
// lists that create their objects from templates.
#include "engine/scene/MethodCall.h"
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/ArrayModel.h"

namespace Brackwen::Client {

class RelativeListBinder : public SmartBinder<ArrayModel> {
public:
    static void Describe(DescriptionOf<RelativeListBinder>& type);

    std::vector<MethodCall> OnPopulateComplete; // called after Populate()

    void ClearAndPopulate();

protected:
    void Apply() override { ClearAndPopulate(); }
    virtual void Clear() {}
    virtual void Populate() {}

    DataKeyRoot KeyOf(int32_t element) const;
    // Makes the object show the element, with its RelativeBindingContainer. Does nothing if it has none.
    void LeadTo(int32_t element, const SceneObject& object) const;
};

} // namespace Brackwen::Client
