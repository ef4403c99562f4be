#include "slots/symbols/SlotSymbolPool.h"

#include "slots/config/Counts.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SlotSymbolsPoolManagerStrategy, AViewStrategy, (StartingSymbolsPerPool, SlotSymbolsTemplate), (Init))
QZ_STRATEGY(SlotSymbolPooledStrategy, SlotSymbolStrategy, (SymbolsPoolMngr), ())

static Ref<SceneObject> CreateHiddenChild(SceneObject& parent, const std::string& name) {
    const Ref<SceneObject> made = New<SceneObject>();
    made->Name = name;
    made->SetActive(false);
    made->SetParent(&parent);
    return made;
}

void SlotSymbolsPoolManagerStrategy::Init() {
    const std::string name = SlotSymbolsTemplate->Name + "_Pools";
    SceneObject& container = *CreateHiddenChild(*SlotSymbolsTemplate->Parent(), name);
    DestroyWith(*this, container);
    for (const auto& look : SlotSymbolsTemplate->Children()) {
        Pool& pool = _pools[look->Name];
        if (!pool.object) pool.object = CreateHiddenChild(container, look->Name + "_Pool").Get();
        for (int32_t i = 0; i < std::max(ClampCount(StartingSymbolsPerPool), 1); ++i) AddCopy(pool, *look);
    }
}

void SlotSymbolsPoolManagerStrategy::AddCopy(Pool& pool, const SceneObject& look) {
    const Ref<SceneObject> copy = look.Instantiate(nullptr);
    copy->SetActive(false);
    copy->SetParent(pool.object.Get());
    InitializeArt(*copy);
    pool.ready.push_back(copy);
}

Ref<SceneObject> SlotSymbolsPoolManagerStrategy::GetFromPool(const std::string& symbolName) {
    Pool* pool = _pools.Find(symbolName);
    if (!pool) {
        QzLogger::LogError("Slots", "Trying to get a symbol from a non existing pool [{0}]", symbolName);
        return {};
    }
    const Ref<SceneObject> look = pool->ready.back();
    pool->ready.pop_back();
    if (pool->ready.empty()) AddCopy(*pool, *look);
    return look;
}

void SlotSymbolsPoolManagerStrategy::ReturnToPool(const Ref<SceneObject>& look) {
    Pool* pool = _pools.Find(look->Name);
    if (!pool) return QzLogger::LogError("Slots", "Trying to return a symbol to a non existing pool [{0}]", look->Name);
    look->SetParent(pool->object.Get());
    pool->ready.push_back(look);
}

void SlotSymbolPooledStrategy::Init(AViewStrategy* parent) {
    SetParentAndNames(parent);
    TakeOverObject();
    for (const auto& look : SlotSymbolObject->Children()) // looks left by a stage without a pool
        if (look != _shown && SymbolsPoolMngr->Has(look->Name)) look->SetActive(false);
    InitSubStrategies();
}

void SlotSymbolPooledStrategy::SetSymbolVisibility(const std::string& name, bool isVisible) {
    if (_shown) {
        _shown->SetActive(false);
        SymbolsPoolMngr->ReturnToPool(std::exchange(_shown, nullptr));
    }
    if (!isVisible) return;
    _shown = SymbolsPoolMngr->GetFromPool(name);
    if (!_shown) return;
    _shown->SetParent(SlotSymbolObject.Get());
    if (auto* place = SlotSymbolObject->Get<SymbolOfArt>()) place->Looks = {_shown.Get()}; // null before Init
    _shown->SetActive(true);
}

} // namespace ZodaDerira2::Strategies
