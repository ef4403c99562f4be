// Measures data binding when 50 of 1,000 bound labels change per frame, compared with setting the 50 texts directly.
#include "core/injection/Container.h"
#include "engine/testing/Stage.h"
#include "engine/ui/Label.h"
#include "screens/binding/DataProvidingService.h"
#include "screens/binding/Models.h"
#include "screens/binding/binders/LabelBinders.h"

#include <benchmark/benchmark.h>

using namespace Brackwen::Client;
using namespace Qz;

namespace {

constexpr int32_t cLabels = 1000, cChanges = 50;

class Numbers final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<Numbers>& type);
    void Initialize(const Ref<IIntent>&) override {}
    Ref<ArrayModel> All = ArrayModel::Filled<IntModel>(cLabels);
};
QZ_SCREEN_DATA(Numbers, BrackwenDataProviderBase, All)

struct BoundLabels : Engine::Stage {
    BoundLabels() {
        service->AddDataProvider(numbers);
        container->AddInstance<IDataProvidingService>(service);
        Game.Inject = [this](Engine::Component& component) { container->Inject(component); };
        for (int32_t i = 0; i < cLabels; ++i) {
            const Ref<Engine::SceneObject> object = New<Engine::SceneObject>();
            object->SetParent(&Game.Root());
            labels.push_back(&object->Add<Engine::Label>());
            const Ref<LabelBinder> binder = New<LabelBinder>();
            binder->DataKey = DataKeyRoot::Parse("All[" + std::to_string(i) + "]");
            object->Add(binder);
        }
        Frame();
    }

    Ref<Core::Container> container = New<Core::Container>();
    Ref<DataProvidingService> service = New<DataProvidingService>();
    Ref<Numbers> numbers = New<Numbers>();
    std::vector<Engine::Label*> labels;
};

void ChangeFiftyOfThousandBoundLabels(benchmark::State& state) {
    BoundLabels screen;
    int32_t value = 0;
    for (auto _ : state) {
        ++value;
        for (int32_t i = 0; i < cLabels; i += cLabels / cChanges) screen.numbers->All->At<IntModel>(i)->Set(value);
        screen.service->Update();
    }
    if (screen.labels[0]->_text != std::to_string(value)) state.SkipWithError("The labels don't show the new values.");
}
void SetFiftyTextsDirectly(benchmark::State& state) {
    BoundLabels screen;
    int32_t value = 0;
    for (auto _ : state) {
        ++value;
        for (size_t i = 0; i < screen.labels.size(); i += cLabels / cChanges)
            screen.labels[i]->_text = std::to_string(value);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(ChangeFiftyOfThousandBoundLabels);
BENCHMARK(SetFiftyTextsDirectly);

} // namespace
