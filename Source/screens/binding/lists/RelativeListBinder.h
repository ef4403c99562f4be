#pragma once
// Base class of binders that show each element of an ArrayModel with a separate object. Relative keys below this object
// start at the element. To create a new kind of list, override Populate():
//
//     class RingListBinder final : public RelativeListBinder {
//     protected:
//         void Populate() override {
//             for (int32_t i = 0; i < DataContext()->Count(); ++i) BindElementTo(i, *_places[i]);
//         }
//     };
//
// Populate() runs when the list is bound and whenever the ArrayModel reports a change. ArrayBinders.h contains lists
// that create their objects from templates.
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
    // Binds the object to the element. Does nothing if the object has no RelativeBindingContainer.
    void BindElementTo(int32_t element, const SceneObject& object) const;
};

} // namespace Brackwen::Client
