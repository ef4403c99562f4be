#pragma once
// Extracts a model from the parameters of a control's action:
//
//     void Shop::OnBuy(const std::string&, const Value& param) {
//         if (const auto offer = ModelParam<OfferModel>(param)) Buy(*offer);
#include "screens/binding/ModelBase.h"

namespace Brackwen::Client {

// Returns the parameter at `index`, or null if it isn't a model of class T.
template<class T> Ref<T> ModelParam(const Value& actionParam, size_t index = 0) {
    if (!actionParam.Is<ActionParams>()) return nullptr;
    const auto& params = actionParam.As<ActionParams>();
    return index < params.size() && params[index].Is<Ref<ModelBase>>() ? params[index].As<Ref<ModelBase>>().As<T>()
                                                                       : nullptr;
}

} // namespace Brackwen::Client
