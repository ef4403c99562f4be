#pragma once
// What the tests of data binding share.
#include "Outcomes.h"
#include "client/binding/DataProvidingService.h"
#include "client/binding/ModelBase.h"
#include "client/frame/ClientFixtures.h"
#include "client/ui/actions/ActionParams.h"
#include "client/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

using Qz::DeferredClient::Testing::Log;
using Qz::DeferredClient::Testing::LogWatch;

// Writes down what it hears of models, in the order in which it hears it.
class Listener final : public Object {
public:
    void Watch(ModelBase& model) { model.PropertyChanged.Add(WeakDelegate(this, &Listener::OnChanged)); }
    void OnChanged(ModelBase&, const std::string& name) { heard.push_back(name.empty() ? "value" : name); }
    void OnAction(const std::string& name, const Value& param) {
        heard.push_back(name + ":" + (param.Is<IntParam>() ? std::to_string(param.As<IntParam>().Value) : ""));
    }
    Log Take() { return std::exchange(heard, {}); }

    Log heard;
};

// A model to give names to.
class PlainModel : public ModelBase {
public:
    static void Describe(DescriptionOf<PlainModel>& type) { type.Base<ModelBase>(); }
    using ModelBase::OnPropertyChanged;
};

class PlainProvider : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<PlainProvider>& type) { type.Base<BrackwenDataProviderBase>(); }
    void Initialize(const Ref<IIntent>&) override {}
};

} // namespace Brackwen::Client
