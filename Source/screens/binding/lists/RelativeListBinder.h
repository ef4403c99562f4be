#pragma once
// Shows the elements of an ArrayModel, each by an object of its own whose relative keys start at its element. A kind
// of list is written so:
//
//     class RingListBinder final : public RelativeListBinder {
//     protected:
//         void Populate() override {
//             for (int32_t i = 0; i < DataContext()->Count(); ++i) LeadTo(i, *_places[i]);
//         }
//     };
//
// It is filled anew when it is bound and whenever the number of elements changes. ArrayBinders.h has those that make
// their objects from templates.
#include "engine/scene/MethodCall.h"
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/ArrayModel.h"

namespace Brackwen::Client {

class RelativeListBinder : public SmartBinder<ArrayModel> {
public:
    static void Describe(DescriptionOf<RelativeListBinder>& type);

    std::vector<MethodCall> OnPopulateComplete; // after each filling

    void ClearAndPopulate();

protected:
    void Apply() override { ClearAndPopulate(); }
    virtual void Clear() {}
    virtual void Populate() {}

    DataKeyRoot KeyOf(int32_t element) const;
    // By the RelativeBindingContainer of the object. Does nothing if it has none.
    void LeadTo(int32_t element, const SceneObject& object) const;
};

} // namespace Brackwen::Client
