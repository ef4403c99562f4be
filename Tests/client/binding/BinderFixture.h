#pragma once
// Elements on a screen, each with its binder, and the models that they show.
//
//     const auto coins = Model<IntModel>("Coins", 5);
//     SceneObject& counter = Child("Counter");
//     counter.Add<Label>();
//     Put<LabelBinder>(counter, "Coins");
//     stage.Frame();
#include "client/ui/UIFixture.h"

namespace Brackwen::Client {

struct BinderFixture : UIFixture {
    Ref<PlainProvider> data = New<PlainProvider>();
    SceneObject& home = Layer(UILayerId::HUDLayer);

    BinderFixture() { ui->DataProvidingService->AddDataProvider(data); }

    template<class T, class... Args> Ref<T> Model(const char* name, Args&&... args) {
        const Ref<T> model = New<T>(std::forward<Args>(args)...);
        data->AddModel(name, model);
        return model;
    }
    SceneObject& Child(const char* name, SceneObject* parent = nullptr) {
        const Ref<SceneObject> made = New<SceneObject>();
        made->Name = name;
        made->SetParent(parent ? parent : &home);
        return *made;
    }
    // Its fields are set before it wakes, as templates do it.
    template<class T> T& Put(SceneObject& object, const char* key, const std::function<void(T&)>& set = {}) {
        const Ref<T> made = New<T>();
        if constexpr (requires { made->DataKey; }) made->DataKey = DataKeyRoot::Parse(key);
        if (set) set(*made);
        object.Add(made);
        return *made;
    }
};

} // namespace Brackwen::Client
