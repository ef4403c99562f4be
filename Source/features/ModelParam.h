#pragma once
// The models that a control sends along with a named action:
//
//     void Shop::OnBuy(const std::string&, const Value& param) {
//         if (const auto offer = ModelParam<OfferModel>(param)) Buy(*offer);
#include "screens/binding/ModelBase.h"

namespace Brackwen::Client {

// Returns null if the parameter at `place` isn't a model of that class.
template<class T> Ref<T> ModelParam(const Value& actionParam, size_t place = 0) {
    if (!actionParam.Is<ActionParams>()) return nullptr;
    const auto& params = actionParam.As<ActionParams>();
    return place < params.size() && params[place].Is<Ref<ModelBase>>() ? params[place].As<Ref<ModelBase>>().As<T>()
                                                                       : nullptr;
}

} // namespace Brackwen::Client
